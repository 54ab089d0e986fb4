/*
 * Loads the wanted icons from a JSON file and hands them out by name as SVG documents. The
 * constructor reads the whole file and has the parser report its values one by one to BodyPicker,
 * which puts matching bodies straight into the map. A wanted name that the file lacks goes
 * unnoticed until Find is called for it.
 */
#include "IconSet.h"

#include <fstream>
#include <nlohmann/json.hpp>
#include <stdexcept>

namespace {

using Json = nlohmann::json;

// Picks {"icons": {NAME: {"body": SVG}}} out of the file without keeping all the rest.
class BodyPicker : public nlohmann::json_sax<Json> {
 public:
  BodyPicker(const std::set<std::string>& wanted, std::map<std::string, std::string>& icons)
      : wanted(wanted), icons(icons) {}

  // One place for each open object; arrays add none.
  bool start_object(size_t) override {
    path.emplace_back();
    return true;
  }
  bool end_object() override {
    path.pop_back();
    return true;
  }
  bool key(std::string& name) override {
    // Each key takes the place of the one before it in the same object, so the path ends with the
    // current name.
    path.back() = name;
    return true;
  }
  bool string(std::string& text) override {
    // For {"icons": {"home": {"body": "..."}}} the path is icons, home, body when the text
    // arrives.
    if (path.size() == 3 && path[0] == "icons" && path[2] == "body" && wanted.contains(path[1])) {
      icons[path[1]] = R"(<svg xmlns="http://www.w3.org/2000/svg" viewBox="0 0 32 32" )"
                       R"(width="32" height="32">)" +
                       text + "</svg>";
    }
    return true;
  }
  bool parse_error(size_t, const std::string&, const Json::exception& error) override {
    throw std::runtime_error(error.what());
  }

  bool null() override { return true; }
  bool boolean(bool) override { return true; }
  bool number_integer(int64_t) override { return true; }
  bool number_unsigned(uint64_t) override { return true; }
  bool number_float(double, const std::string&) override { return true; }
  bool binary(Json::binary_t&) override { return true; }
  bool start_array(size_t) override { return true; }
  bool end_array() override { return true; }

 private:
  // Both refer to what the caller owns, so a picker must not outlive its constructor's arguments.
  const std::set<std::string>& wanted;
  std::map<std::string, std::string>& icons;
  std::vector<std::string> path;  // the names that lead to the current value
};

}  // namespace

IconSet::IconSet(const std::filesystem::path& file, const std::set<std::string>& wanted) {
  // Without wanted icons the file need not even exist.
  if (wanted.empty()) return;
  std::ifstream stream(file, std::ios::binary);
  if (!stream) {
    throw std::runtime_error("Cannot read the icon set " + file.string());
  }
  std::string text(std::filesystem::file_size(file), '\0');
  stream.read(text.data(), static_cast<std::streamsize>(text.size()));
  BodyPicker picker(wanted, icons);
  Json::sax_parse(text, &picker);
}

const std::string& IconSet::Find(const std::string& name) const {
  const auto icon = icons.find(name);
  if (icon == icons.end()) {
    throw std::runtime_error("the icon set has no \"" + name + "\"");
  }
  return icon->second;
}
