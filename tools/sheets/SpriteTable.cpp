/*
 * Turns the text table into recipes. Add joins lines into entries, and the first word of an entry
 * decides whether it sets the current group, defines tones or describes a sprite. Order matters: a
 * sprite starts from the group entry before it, and can be another name only for a sprite further
 * up. Problems are thrown as plain messages, to which Add puts the file and line.
 */
#include "SpriteTable.h"

#include <fstream>
#include <sstream>
#include <stdexcept>

namespace {

// Fails both at the end of the entry and on a word that does not parse, such as "margin x" where a
// number is due.
template <typename Value>
void Read(std::istream& words, Value& value, const std::string& option) {
  if (!(words >> value)) {
    throw std::runtime_error("\"" + option + "\" lacks a value");
  }
}

// Reads what follows the colon of a sprite or the name of a group.
void ReadRecipeOption(std::istream& words, const std::string& option, Recipe& recipe) {
  if (option == "box") {
    Read(words, recipe.boxWidth, option);
    Read(words, recipe.boxHeight, option);
  } else if (option == "margin") {
    Read(words, recipe.margin, option);
  } else if (option == "wide") {
    Read(words, recipe.wide, option);
  } else if (option == "scale") {
    Read(words, recipe.scale, option);
  } else if (option == "pixels") {
    Read(words, recipe.pixels, option);
  } else if (option == "slice") {
    for (double& border : recipe.slice) {
      Read(words, border, option);
    }
  } else if (option == "package") {
    Read(words, recipe.package, option);
  } else if (option == "solid") {
    recipe.solid = true;
  } else {
    throw std::runtime_error("unknown word \"" + option + "\"");
  }
}

void ReadLayerOption(std::istream& words, const std::string& option, Layer& layer) {
  if (option == "size") {
    Read(words, layer.width, option);
  } else if (option == "high") {
    Read(words, layer.height, option);
  } else if (option == "at") {
    Read(words, layer.x, option);
    Read(words, layer.y, option);
  } else if (option == "turn") {
    Read(words, layer.turn, option);
  } else if (option == "opacity") {
    Read(words, layer.opacity, option);
  } else if (option == "within") {
    Read(words, layer.within, option);
  } else if (option == "rim") {
    Read(words, layer.rim, option);
  } else if (option == "mirrored") {
    layer.mirrored = true;
  } else if (option == "tones") {
    // The names refer into the new pair, so reading fills it in place. Repeating the option adds
    // pairs, where most others overwrite.
    auto& [from, to] = layer.tones.emplace_back();
    Read(words, from, option);
    Read(words, to, option);
  } else if (option == "hue") {
    Read(words, layer.fromHue, option);
    Read(words, layer.toHue, option);
  } else if (option == "fill") {
    Read(words, layer.fill, option);
  } else if (option == "effect") {
    Read(words, layer.effect, option);
  } else {
    throw std::runtime_error("unknown word \"" + option + "\"");
  }
}

}  // namespace

std::set<std::string> SpriteTable::Icons() const {
  std::set<std::string> names;
  for (const Recipe& recipe : recipes) {
    for (const Layer& layer : recipe.layers) {
      // The set drops repeats, and the mark is cut off: "@sword" gives "sword".
      if (layer.source.starts_with('@')) {
        names.insert(layer.source.substr(1));
      }
    }
  }
  return names;
}

void SpriteTable::Add(const std::filesystem::path& file) {
  std::ifstream stream(file);
  if (!stream) {
    throw std::runtime_error("Cannot read " + file.string());
  }
  std::string line, entry;
  int number = 0, entryNumber = 0;
  // An entry is complete only once the next one starts or the file ends, hence the calls in the
  // loop and after it. The line reported is the one where the entry began, not the last one read.
  const auto finishEntry = [&] {
    try {
      ReadEntry(entry);
    } catch (const std::exception& error) {
      throw std::runtime_error(file.string() + ":" + std::to_string(entryNumber) + ": " + error.what());
    }
  };
  while (std::getline(stream, line)) {
    ++number;
    // Skipped before anything else, so a comment between continued lines does not end their entry.
    if (line.starts_with('#')) {
      continue;
    }
    if (line.starts_with(' ')) {  // goes on from the line before
      // The leading space stays and keeps the joined words apart.
      entry += line;
      continue;
    }
    // The first time there is no entry yet, and ReadEntry returns at once on empty text, as it
    // does for blank lines.
    finishEntry();
    entry = line;
    entryNumber = number;
  }
  finishEntry();
}

void SpriteTable::ReadEntry(const std::string& entry) {
  std::istringstream words(entry);
  std::string word;
  if (!(words >> word)) {
    return;
  }
  if (word == "group") {
    // Starts from the defaults, so no option of the previous group carries over.
    group = {};
    Read(words, group.group, word);
    while (words >> word) {
      ReadRecipeOption(words, word, group);
    }
  } else if (word == "tones") {
    std::string name;
    Read(words, name, word);
    for (Colour& tone : tones[name]) {
      // Passes the name of the tones as the option, so that a missing colour is reported under it.
      Read(words, word, name);
      tone = ParseColour(word);
    }
  } else {
    std::string text;
    std::getline(words, text);
    ReadSprite(word, text);
  }
}

void SpriteTable::ReadSprite(const std::string& name, const std::string& text) {
  std::istringstream words(text);
  std::string other, word;
  Recipe recipe = group;
  // A lone word that names an earlier sprite makes an alias; with anything after it, the word is
  // the source of the first layer instead.
  if (words >> other && places.contains(other) && !(words >> word)) {
    // Copies the whole recipe, its group and text included, in place of the current group's
    // settings.
    recipe = Find(other);  // another name for the same sprite
  } else {
    recipe.text = text;
    ReadPicture(text, recipe);
  }
  // Set after both branches, as an alias has just copied the other sprite's name.
  recipe.name = name;
  // The index is the place that the recipe takes in the push_back below, so nothing may be added
  // in between. An existing name is left untouched by emplace.
  if (!places.emplace(name, recipes.size()).second) {
    throw std::runtime_error("a second sprite \"" + name + "\"");
  }
  recipes.push_back(std::move(recipe));
}

void SpriteTable::ReadPicture(const std::string& text, Recipe& recipe) {
  std::istringstream words(text);
  // Acts as if the text began with a plus, so a layer exists before any option needs the last one.
  // "a/b size 40 + @c : margin 2" gives a layer 40 wide, a second one and a margin for the recipe.
  std::string word = "+";
  do {
    if (word == "+") {
      Read(words, recipe.layers.emplace_back().source, word);
    } else if (word == ":") {
      // Takes all remaining words, so no layer can follow the colon.
      while (words >> word) {
        ReadRecipeOption(words, word, recipe);
      }
    } else {
      ReadLayerOption(words, word, recipe.layers.back());
    }
  } while (words >> word);
}

const Recipe& SpriteTable::Find(const std::string& name) const {
  const auto place = places.find(name);
  if (place == places.end()) {
    throw std::runtime_error("there is no picture \"" + name + "\"");
  }
  // The reference points into the vector: a later Add may move the recipes and leave it dangling.
  return recipes[place->second];
}

const Tones& SpriteTable::FindTones(const std::string& name) const {
  const auto found = tones.find(name);
  if (found == tones.end()) {
    throw std::runtime_error("there are no tones \"" + name + "\"");
  }
  return found->second;
}
