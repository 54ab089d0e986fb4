#pragma once

#include <filesystem>
#include <map>
#include <set>
#include <string>

// Some icons of an icon set in the Iconify format: one large JSON file for thousands of icons.
class IconSet {
 public:
  IconSet(const std::filesystem::path& file, const std::set<std::string>& wanted);

  // The icon as an SVG document.
  const std::string& Find(const std::string& name) const;

 private:
  std::map<std::string, std::string> icons;
};
