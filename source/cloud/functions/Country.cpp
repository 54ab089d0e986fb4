// What players may know of the place they play in.

#include "cloud/FunctionResult.h"
#include "cloud/Tree.h"

namespace {

// This cloud serves one country, which its seeds name.
const Function country("GetPlayerCountry", [](const Function::Call& call) -> Function::Result {
  return {.data = call.tree.Read("server/country")};
});

}  // namespace
