// Packs files into a zip archive:
//
//     pack ARCHIVE FILE...
//
// The same files give the same archive, whenever they were written: players fetch what has another hash.
#include <zip.h>

#include <iostream>
#include <string>

namespace {

bool Add(zip_t* archive, const char* file) {
  constexpr zip_uint16_t noon = 12 << 11, firstOf2020 = 40 << 9 | 1 << 5 | 1;
  zip_source_t* source = zip_source_file(archive, file, 0, -1);
  const zip_int64_t index = source ? zip_file_add(archive, file, source, ZIP_FL_ENC_UTF_8) : -1;
  return index >= 0 && zip_file_set_dostime(archive, index, noon, firstOf2020, 0) == 0;
}

}  // namespace

int main(int count, char** arguments) {
  if (count < 2) {
    std::cerr << "Usage: pack ARCHIVE FILE...\n";
    return 2;
  }
  zip_t* archive = zip_open(arguments[1], ZIP_CREATE | ZIP_TRUNCATE, nullptr);
  bool isGood = archive != nullptr;
  for (int i = 2; isGood && i < count; ++i) {
    isGood = Add(archive, arguments[i]);
  }
  if (isGood && zip_close(archive) == 0) {
    return 0;
  }
  std::cerr << "Cannot pack " << arguments[1] << (archive ? std::string(": ") + zip_strerror(archive) : "") << '\n';
  return 1;
}
