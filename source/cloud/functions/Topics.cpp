// Topics of messages that players want to hear of. They are noted; nothing is sent yet.

#include "cloud/FunctionResult.h"
#include "cloud/Refusal.h"
#include "cloud/Tree.h"

namespace {

std::string PathOf(const Function::Call& call) {
  const std::string name = call.Text("topic");
  if (name.empty() || name.size() > 200 || name.find('/') != name.npos) throw Refusal{400, "that is no topic"};
  return "topics/" + name + "/" + call.caller;
}

const Function subscribe("SubscribeTopic", [](const Function::Call& call) -> Function::Result {
  call.Write({{PathOf(call), true}});
  return {};
});

const Function unsubscribe("UnsubscribeTopic", [](const Function::Call& call) -> Function::Result {
  call.Write({{PathOf(call), nullptr}});
  return {};
});

}  // namespace
