/*
 * Converts single settings to and from XML and looks them up by name. Colour, direction and
 * booster are stored as their enum numbers, so the order of those enums is part of the file
 * format.
 */
#include "board/levels/LevelParameter.h"

#include <algorithm>
#include <cmath>

int LevelParameter::Int() const {
  constexpr float most = 1e9f;  // more doesn't fit
  // Casting a float beyond the range of int is undefined, hence the limit; NaN would pass through
  // clamp and is caught first. 2.5 becomes 2 and 3.5 becomes 4.
  return std::isnan(Float) ? 0 : static_cast<int>(std::nearbyint(std::clamp(Float, -most, most)));
}

LevelParameter LevelParameter::Deserialize(XmlElement element) {
  LevelParameter read;
  read.name = element.Get<std::string>("name");
  read.Float = element.Get<float>("value");
  read.Coordinate = int2::Parse(element.Get<std::string>("coord"));
  read.ItemColor = static_cast<::ItemColor>(element.Get<int>("color"));
  read.Direction = static_cast<::Direction>(element.Get<int>("direction"));
  // The booster may be missing and then stays Random.
  read.Booster = static_cast<::Booster>(element.Get("booster", static_cast<int>(read.Booster)));
  read.Text = element.Text();
  return read;
}

void LevelParameter::Serialize(XmlElement element) const {
  element.Set("name", name);
  element.Set("value", Float);
  element.Set("coord", Coordinate.ToString());
  element.Set("color", static_cast<int>(ItemColor));
  element.Set("direction", static_cast<int>(Direction));
  element.Set("booster", static_cast<int>(Booster));
  element.SetText(Text);
}

LevelParameter& LevelParameters::operator[](std::string_view name) {
  for (LevelParameter& parameter : parameters)
    if (parameter.name == name) return parameter;
  // The deque keeps references to its elements valid when one is added at the end, so callers may
  // hold several settings at once. Use HasParameter to ask without adding.
  parameters.emplace_back().name = name;
  return parameters.back();
}

bool LevelParameters::HasParameter(std::string_view name) const {
  return std::any_of(parameters.begin(), parameters.end(),
                     [name](const LevelParameter& parameter) { return parameter.name == name; });
}
