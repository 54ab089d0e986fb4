#pragma once

#include <cstdint>
#include <string_view>

// Always the same number from 0 up to 1 for the same question, on every machine. All that simulated people
// are and do follows from it, so nothing of it has to be stored.
double Chance(std::string_view question, std::int64_t about = 0, std::int64_t further = 0);
