#pragma once

#include <string>

// Whoever runs a cloud gives a player a new password in the place of a forgotten one. The cloud may run meanwhile.
namespace NewPassword {

// Asks for it in the terminal. Returns what the program ends with.
int Ask(const std::string& place, const std::string& name);

}  // namespace NewPassword
