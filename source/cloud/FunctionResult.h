#pragma once

#include <nlohmann/json.hpp>
#include <string>

#include "cloud/Function.h"

// What a function answers.
struct Function::Result {
  std::string message = "success";
  nlohmann::json data = nullptr;
};
