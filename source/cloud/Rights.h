#pragma once

#include <string>

#include "cloud/Tree.h"

// Who may do what in the tree. The player's id comes from the token.
namespace Rights {

// Both throw a Refusal for who may not.
void CheckRead(const std::string& player, const std::string& path);
// Runs `write` and judges what it left: the step that it belongs to ends with the Refusal.
void CheckedWrite(const std::string& player, Tree& tree, const Tree::Values& values, std::int64_t now);

}  // namespace Rights
