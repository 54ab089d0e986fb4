#pragma once

#include <optional>
#include <string>
#include <string_view>

// Keeps texts encrypted, with a key of this installation that only its owner can read.
namespace Vault {

enum class Result { Ok, Missing, NotAContainer, Broken };

bool Store(const std::string& path, std::string_view text);
Result Load(const std::string& path, std::string& text);

// Safe chance, hashes and text forms of bytes.
std::string RandomId();  // 32 hexadecimal digits
std::string Sha256(std::string_view data);
// Made slow on purpose, with chance in it: the same password has many hashes. Both throw a std::bad_alloc without the
// memory for that.
std::string HashPassword(std::string_view password);
bool IsPassword(std::string_view password, const std::string& hash);
std::string ToBase64(std::string_view data);
std::optional<std::string> FromBase64(std::string_view text);

}  // namespace Vault
