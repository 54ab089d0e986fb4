// What players tell of themselves: everybody may read the public part of their records.

#include <nlohmann/json.hpp>

#include "cloud/Form.h"
#include "cloud/Limits.h"
#include "cloud/OnWrite.h"
#include "cloud/Refusal.h"

namespace {

const OnWrite profiles("users/*/public", [](const OnWrite::Call& call) {
  if (CountValues(call.value) > Limits::profile || call.value.dump().size() > Limits::profileBytes)
    throw Refusal{413, "this is too much for what others read"};
  // It stands in others' lists.
  if (const std::string name = Form::Text(call.value, "a"); Form::Name(name) != name)
    call.Write({{call.path + "/a", Form::Name(name)}});
});

}  // namespace
