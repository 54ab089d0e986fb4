#pragma once

#include <span>
#include <string>

#include "cloud/Form.h"
#include "cloud/Tree.h"

// Who may do what in the tree. The player's id comes from the token.
namespace Rights {

// Those called Check throw a Refusal for whoever may not.
void CheckRead(const std::string& player, const Tree& tree, const std::string& path);
// For who listens. A team's talk, and who is there, is told to members only, but nobody is refused: a game registers
// all at once, and who was sent away meanwhile would hear nothing at all.
void CheckListen(const std::string& player, const std::string& path);
bool Hears(const std::string& player, const Tree& tree, const std::string& path);
// Whether there is any right to write there, before anything is read for it.
void CheckPlaces(const std::string& player, const Tree::Values& values);
// Writes, and judges what that left: the step that it belongs to ends with the Refusal. What other games couldn't read
// is refused if no game writes it, and else cut to size.
void CheckedWrite(const std::string& player, Tree& tree, const Tree::Values& values, std::int64_t now);

// Nodes of one form, where "*" is any name and "$uid" the player, and their fields that players write. Without
// fields all of it is theirs. What stands in no row is written by the cloud alone.
struct Change;
struct Right {
  const char* nodes;
  Form fields = {};
  bool (*isGiven)(const Change& change) = nullptr;  // always, if there is none
  bool isRemovable = false;                         // also with fields that others wrote
  // Then it stays as it is, and nobody is refused: games write it together with what isn't over.
  bool (*isOver)(const Change&) = nullptr;
};
std::span<const Right> All();

}  // namespace Rights
