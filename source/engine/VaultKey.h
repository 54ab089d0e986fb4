#pragma once

#include <string>
#include <string_view>

// The key of this installation. Without it, what the vault holds can't be read any more: so it lies
// there twice, each time with its checksum, and isn't replaced while something is locked with it.
namespace VaultKey {

constexpr std::string_view containerMark = "LVAULT1\n";  // how a locked file begins

// Made when it is first needed. Empty when it is lost or can't be kept.
std::string Get();
// True when neither file holds it while something is still locked. Whoever brings back "vault.key", or
// its copy beside it, can open everything again.
bool IsLost();

}  // namespace VaultKey
