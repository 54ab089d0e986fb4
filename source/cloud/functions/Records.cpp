// A player's record on several devices: a write tells its name and those that it may follow (KnownWrites.h).

#include <algorithm>
#include <nlohmann/json.hpp>

#include "cloud/Function.h"
#include "cloud/FunctionResult.h"
#include "cloud/OnWrite.h"
#include "cloud/Refusal.h"
#include "cloud/Store.h"

namespace {

nlohmann::json Member(const nlohmann::json& write, const char* key) {
  return write.is_object() ? write.value(key, nlohmann::json()) : nlohmann::json();
}

// Older games write without a name. They refuse nobody, and nobody them.
const OnWrite records("users/*/private/gj", [](const OnWrite::Call& call) {
  const nlohmann::json last = Member(call.before, "a"), mayFollow = Member(call.value, "b");
  if (call.value.is_null() || !last.is_string() || last == "") return;
  if (std::find(mayFollow.begin(), mayFollow.end(), last) == mayFollow.end())
    throw Refusal{412, "another device has gone on with this record"};
});

// A log-out waits for it: the device forgets the game then, and no power cut shall take it here.
const Function sync("SyncRecord", [](const Function::Call& call) -> Function::Result {
  call.store.Sync();
  return {};
});

}  // namespace
