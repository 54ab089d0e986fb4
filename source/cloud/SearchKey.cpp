/*
 * Decodes a name into wide characters, folds each and encodes the result again. Both conversions
 * and the case functions follow the thread's locale, so a Unicode object has to live around them.
 */
#include "cloud/SearchKey.h"

#include <clocale>
#include <cstdlib>
#include <cwctype>
#include <string_view>

namespace {

// As its capital is written, in small letters.
std::wstring Plain(wchar_t letter) {
  constexpr std::wstring_view accented = L"άέήίΐϊόύΰϋώ", plain = L"αεηιιιουυυω";
  if (letter == L'ß') return L"ss";
  // Up and then down, so that both small sigmas, σ and ς, become one.
  const wchar_t small = std::towlower(std::towupper(letter));
  const std::size_t place = accented.find(small);
  return {place == accented.npos ? small : plain[place]};
}

// The program's own language knows only the letters of English.
class Unicode {
 public:
  Unicode() : before(uselocale(Letters())) {}
  ~Unicode() { uselocale(before); }
  Unicode(const Unicode&) = delete;

 private:
  static locale_t Letters() {
    static const locale_t letters = newlocale(LC_CTYPE_MASK, "C.UTF-8", nullptr);
    return letters;
  }
  const locale_t before;
};

}  // namespace

std::string SearchKey(const std::string& name) {
  const Unicode unicode;
  std::wstring letters(name.size(), 0), key;
  const std::size_t count = std::mbstowcs(letters.data(), name.c_str(), letters.size());
  // A failed conversion gives the largest size_t, and the name stays as it is.
  if (count > letters.size()) return name;  // no text
  for (std::size_t i = 0; i < count; ++i) key += Plain(letters[i]);
  // UTF-8 needs at most four bytes for a character.
  std::string bytes(key.size() * 4, 0);
  bytes.resize(std::wcstombs(bytes.data(), key.c_str(), bytes.size()));
  return bytes;
}
