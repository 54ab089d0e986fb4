/*
 * Locks texts into files with libsodium's secretbox and opens them again, and offers random ids,
 * hashes and base64 on the same library. A file is the mark, then a nonce, then the sealed text,
 * so Load takes apart by position what Store joined. Both ask VaultKey for the key at each call
 * and keep no copy between calls. The library writes into strings that are sized beforehand, which
 * is why many functions trim the result afterwards.
 */
#include "engine/Vault.h"

#include <sodium.h>

#include <new>

#include "engine/Files.h"
#include "engine/VaultKey.h"

namespace Vault {
namespace {

constexpr std::string_view mark = VaultKey::containerMark;
constexpr std::size_t nonceSize = crypto_secretbox_NONCEBYTES;
// 16 MiB. IsPassword probes for the same amount that HashPassword asks for, so the two must change
// together.
constexpr std::size_t memoryOfHash = 16 << 20;

unsigned char* Bytes(std::string& text) { return reinterpret_cast<unsigned char*>(text.data()); }
const unsigned char* Bytes(std::string_view text) { return reinterpret_cast<const unsigned char*>(text.data()); }

std::string RandomBytes(std::size_t count) {
  std::string bytes(count, '\0');
  randombytes_buf(bytes.data(), count);
  return bytes;
}

// sodium_bin2hex also writes a closing zero: 16 bytes need room for 33 characters, and the last is
// dropped again.
std::string Hex(std::string_view bytes) {
  std::string text(bytes.size() * 2 + 1, '\0');
  sodium_bin2hex(text.data(), text.size(), Bytes(bytes), bytes.size());
  text.pop_back();
  return text;
}

// sodium_init gives 1 when the library was set up already, so only a negative result is a failure.
const bool isReady = sodium_init() >= 0;

}  // namespace

bool Store(const std::string& path, std::string_view text) {
  const std::string key = VaultKey::Get();
  if (!isReady || key.empty()) return false;
  // A new nonce for each file: using one twice with the same key would give away how the two texts
  // relate.
  const std::string nonce = RandomBytes(nonceSize);
  std::string sealed(text.size() + crypto_secretbox_MACBYTES, '\0');
  crypto_secretbox_easy(Bytes(sealed), Bytes(text), text.size(), Bytes(std::string_view(nonce)),
                        Bytes(std::string_view(key)));
  return Files::Write(path, std::string(mark) + nonce + sealed);
}

Result Load(const std::string& path, std::string& text) {
  const std::optional<std::string> file = Files::Read(path);
  if (!file) return Result::Missing;
  if (!file->starts_with(mark)) return Result::NotAContainer;
  const std::string_view content = std::string_view(*file).substr(mark.size());
  // Keeps the subtraction below from wrapping round. With a nonce of 24 bytes and a tag of 16,
  // exactly 40 bytes are an empty text.
  if (content.size() < nonceSize + crypto_secretbox_MACBYTES) return Result::Broken;
  const std::string_view sealed = content.substr(nonceSize);
  const std::string key = VaultKey::Get();
  if (key.empty()) return Result::Broken;
  std::string opened(sealed.size() - crypto_secretbox_MACBYTES, '\0');
  // The content begins with the nonce, so its start serves as one. A wrong key or a changed byte
  // fails here, before the caller's text is touched.
  if (crypto_secretbox_open_easy(Bytes(opened), Bytes(sealed), sealed.size(), Bytes(content),
                                 Bytes(std::string_view(key))) != 0)
    return Result::Broken;
  text = std::move(opened);
  return Result::Ok;
}

std::string RandomId() { return Hex(RandomBytes(16)); }

std::string Sha256(std::string_view data) {
  std::string hash(crypto_hash_sha256_BYTES, '\0');
  crypto_hash_sha256(Bytes(hash), Bytes(data), data.size());
  return Hex(hash);
}

// Takes some hundredths of a second.
std::string HashPassword(std::string_view password) {
  std::string hash(crypto_pwhash_STRBYTES, '\0');
  if (crypto_pwhash_str(hash.data(), password.data(), password.size(), 2, memoryOfHash) != 0) throw std::bad_alloc();
  // The hash is padded with zeros; going through c_str() cuts them off. Salt and cost stand in the
  // text itself, so checking needs nothing else.
  return hash.c_str();
}

bool IsPassword(std::string_view password, const std::string& hash) {
  if (crypto_pwhash_str_verify(hash.c_str(), password.data(), password.size()) == 0) return true;
  // The library takes a want of memory for a wrong password.
  void* room = sodium_malloc(memoryOfHash);
  // If this much can't be had now, the failure above says nothing about the password, so it isn't
  // reported as a wrong one.
  if (!room) throw std::bad_alloc();
  sodium_free(room);
  return false;
}

std::string ToBase64(std::string_view data) {
  std::string text(sodium_base64_encoded_len(data.size(), sodium_base64_VARIANT_ORIGINAL), '\0');
  sodium_bin2base64(text.data(), text.size(), Bytes(data), data.size(), sodium_base64_VARIANT_ORIGINAL);
  text.pop_back();
  return text;
}

std::optional<std::string> FromBase64(std::string_view text) {
  std::string data(text.size(), '\0');
  std::size_t size = 0;
  // Line breaks are skipped; any other stray character makes it fail. The text's own length is
  // room enough, as four characters give at most three bytes.
  if (sodium_base642bin(Bytes(data), data.size(), text.data(), text.size(), "\r\n", &size, nullptr,
                        sodium_base64_VARIANT_ORIGINAL) != 0)
    return {};
  data.resize(size);
  return data;
}

}  // namespace Vault
