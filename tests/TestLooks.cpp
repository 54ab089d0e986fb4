#include <algorithm>
#include <cstdlib>
#include <filesystem>

#include "Testing.h"
#include "engine/Files.h"
#include "engine/Texture.h"

namespace {

// Where the two differ most, in pixels of the picture from which the small one was made; nothing if they look alike.
std::string Difference(const std::string& approved, const std::string& taken) {
  const std::unique_ptr<Texture> before = Texture::Decode(approved), now = Texture::Decode(taken);
  const Texture::Pixels a = before ? before->Read() : Texture::Pixels(), b = now->Read();
  if (a.size() != b.size()) return "new";
  std::vector<int> by(a.size());
  std::ranges::transform(a, b, by.begin(), [](int x, int y) { return std::abs(x - y); });
  const auto most = std::ranges::max_element(by);
  // Debian 12 and 13 draw letters, edges and shades differently, by up to 33. A button without its text makes 112.
  if (*most < 60) return "";
  const int pixel = static_cast<int>(most - by.begin()) / 4, scale = 25;  // as in Pilot::TakePicture
  return "at " + std::to_string(pixel % now->Width() * scale) + " " + std::to_string(pixel / now->Width() * scale);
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
    const std::string difference = approved.empty() ? "" : Difference(approved, taken);
    if (difference.empty()) continue;
    names += name + " (" + difference + ") ";
    Files::Write(changed + name, taken);
    page += "<p>" + name + "<br><img width=49% src='" + looks + name + "'> <img width=49% src='../" + name + "'>\n";
  }
  if (!names.empty()) Files::Write(changed + "index.html", page);
  INFO("Before and now, side by side: build/release/pictures/changed/index.html");
  INFO("If all of it is meant: cp build/release/pictures/changed/*.png tests/looks");
  CHECK(names == "");
}
