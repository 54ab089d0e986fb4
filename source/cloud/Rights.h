#pragma once

#include <string>
#include <string_view>

#include "cloud/Tree.h"

// Who may do what in the tree. The caller's id comes from the token.
namespace Rights {

// All throw a Refusal for who may not.
void CheckRead(const std::string& caller, const std::string& path);
// Runs `write` and looks at the mails that it left: a new mail to another player must name its sender.
void CheckedWrite(const std::string& caller, Tree& tree, const Tree::Values& values, std::int64_t now);

}  // namespace Rights
