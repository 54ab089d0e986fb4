/*
 * Turns an address inside the live player record into a cloud path and JSON text. The constructor
 * tries the private, public and social parts in that order and stops at the first match. The JSON
 * is written at once, so later changes to the member don't show in it.
 */
#include "foundation/CloudValue.h"

#include <stdexcept>

#include "engine/Json.h"
#include "foundation/SaveManager.h"

namespace {

template <class Part>
bool Find(Part& part, const std::string& folder, const void* member, std::size_t size, CloudValue& found) {
  // A part and its first member can share an address, so the size tells the whole from the member.
  if (member == &part && size == sizeof part) {
    found = {folder, Json::Write(part)};
    return true;
  }
  Members members;
  part.Describe(members);
  for (const Members::Member& each : members.all)
    if (each.value == member) {
      found = {folder + std::string(each.name), Json::Write(*each.type, member)};
      return true;
    }
  return false;
}

}  // namespace

CloudValue::CloudValue(const void* member, std::size_t size) {
  PlayerData& player = SaveManager::playerData();
  if (!Find(player.privateData, "private/", member, size, *this) &&
      !Find(player.publicData, "public/", member, size, *this) &&
      !Find(player.socialData, "social/", member, size, *this))
    throw std::logic_error("[CloudValue] The cloud keeps no such member of the player's record");
}
