#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "Testing.h"
#include "engine/Files.h"
#include "engine/Texture.h"

namespace {

Texture::Pixels Decode(const std::string& file) {
  const std::unique_ptr<Texture> picture = Texture::Decode(file);
  return picture ? picture->Read() : Texture::Pixels();
}

// Debian 12 and 13 draw letters, edges and shades differently, by up to 33. A button without its text makes 112.
bool LookAlike(const std::string& one, const std::string& other) {
  const Texture::Pixels a = Decode(one), b = Decode(other);
  return std::equal(a.begin(), a.end(), b.begin(), b.end(), [](int x, int y) { return std::abs(x - y) < 60; });
}

}  // namespace

// What journeys take pictures of looks as somebody has approved it. tests/looks has a small copy of each picture, or an
// empty file where chance decides what is seen.
TEST_CASE("Screens look as they were approved") {
  const std::string pictures = Files::Built() + "/../pictures/", changed = pictures + "changed/",
                    looks = Files::Assets() + "/../tests/looks/";
  std::filesystem::remove_all(changed);
  std::string names, page;
  for (const std::string& name : Files::List(pictures + "small")) {
    const std::string approved = Files::Read(looks + name).value_or("none"),
                      taken = *Files::Read(pictures + "small/" + name);
    if (approved.empty() || LookAlike(approved, taken)) continue;
    names += " " + name;
    Files::Write(changed + name, taken);
    page += "<p>" + name + "<br><img width=49% src='" + looks + name + "'> <img width=49% src='../" + name + "'>\n";
  }
  if (!names.empty()) Files::Write(changed + "index.html", page);
  INFO("Before and now, side by side: build/release/pictures/changed/index.html");
  INFO("If all of it is meant: cp build/release/pictures/changed/*.png tests/looks");
  CHECK(names == "");
}
