/*
 * Makes the texts that both ends need: SHA-256 of a secret, the first 16 digits of that hash to
 * find it by, and a hash over word, place and full hash, joined by single spaces.
 */
#include "cloud/SecretProof.h"

#include "engine/Vault.h"

namespace {
constexpr std::size_t toldDigits = 16;  // of 64: enough to find it, and nothing to guess the rest by
}

std::string SecretProof::HashOf(const std::string& secret) { return Vault::Sha256(secret); }

std::string SecretProof::BeginningOf(const std::string& hash) { return hash.substr(0, toldDigits); }

bool SecretProof::IsBeginning(const std::string& text) {
  return text.size() == toldDigits && text.find_first_not_of("0123456789abcdef") == text.npos;
}

std::string SecretProof::Of(const std::string& word, const std::string& place, const std::string& hash) {
  return Vault::Sha256(word + " " + place + " " + hash);
}
