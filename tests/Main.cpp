#define DOCTEST_CONFIG_IMPLEMENT
#include <doctest/doctest.h>

#include <cstdlib>
#include <filesystem>

// What tests save must never meet what a player saved on this machine. They read English, whatever its language.
int main(int count, char** arguments) {
  setenv("LANG", "en", 1);
  std::string folder = std::filesystem::temp_directory_path() / "lorvane-tests-XXXXXX";
  setenv("XDG_DATA_HOME", mkdtemp(folder.data()), 1);
  const int result = doctest::Context(count, arguments).run();
  std::filesystem::remove_all(folder);
  return result;
}
