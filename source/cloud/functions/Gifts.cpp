// Presents: those in a player's mailbox, and those that a link brings.

#include "cloud/Claim.h"
#include "cloud/FunctionResult.h"
#include "cloud/Refusal.h"

namespace {

// Where a mail was, another device may still note that it was read: that is no present.
nlohmann::json CheckMail(const Claim::Call& call) {
  if (!call.tree.Has(call.mark + "/e")) throw Refusal{409, "this was taken already"};
  return {};
}

// A present is taken by removing its mail: one of the player's own, or the copy of one for all players.
const Claim mails("users/$uid/social/g/*", Claim::Removes, &CheckMail);
const Claim mailsForAll("users/$uid/social/c/*", Claim::Removes, &CheckMail);

// The makers write gifts/ID: {"items": ["5 gem", ...], "description": TEXT}. Each player takes each once.
constexpr const char* taken = "giftsTaken/";

nlohmann::json Find(const Tree& tree, const std::string& id) {
  const nlohmann::json gift = id.empty() || id.find('/') != id.npos ? nlohmann::json() : tree.Read("gifts/" + id);
  if (!gift.is_object()) throw Refusal{404, "there is no such gift"};
  return gift;
}

// Tells what is in it, as often as somebody asks; the claim of "giftsTaken/ID/PLAYER" takes it, and tells it again.
const Function look("ClaimGift", [](const Function::Call& call) -> Function::Result {
  const std::string id = call.Text("giftId");
  const nlohmann::json gift = Find(call.tree, id);
  if (call.tree.Has(taken + id + "/" + call.caller)) throw Refusal{409, "this was taken already"};
  return {.data = gift};
});
const Claim links("giftsTaken/*/$uid", Claim::SetsTrue,
                  [](const Claim::Call& call) { return Find(call.tree, call.names[0]); });

}  // namespace
