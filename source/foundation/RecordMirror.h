#pragma once

#include <string_view>

#include "foundation/CloudValue.h"

struct PlayerData;

// What the cloud was last told of the player's private and public part, member by member. SaveManager begins it with
// each record that becomes the live one, before it adds what that one lacks; each save asks what differs since then
// (FrameWrites.h). So whoever changes a member needn't think of the cloud. Only what each write or deed brings itself
// is left out: the name of the last write, and the date of the last deed.
namespace RecordMirror {

// The cloud knows all that the record has now, or is just told.
void Begin(PlayerData& player);
// The record was just filled from these texts of the cloud's, which may lack members.
void Begin(PlayerData& player, std::string_view privateJson, std::string_view publicJson);

// What the player did; else it's the game's own doing. Nobody gives up work unasked, such as a level or furniture.
enum class Deed { None, Small, Work };
struct Changes {
  CloudValues values;
  Deed deed = Deed::None;
};
// What has changed since. It counts as told.
Changes Take();
// The player did something that shows in no balance: the next save makes this record the newest of all devices.
void NoteDeed(Deed deed = Deed::Small);
// This member has just changed in a way that is less of a deed than usual: furniture was won and not bought, say.
void NoteChange(const void* member, Deed deed);
// The game has just completed the record: what the next save finds is its own doing.
void NoteRepair();

}  // namespace RecordMirror
