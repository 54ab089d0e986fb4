#pragma once

#include <deque>
#include <string>
#include <string_view>

#include "board/Direction.h"
#include "board/ItemColor.h"
#include "board/bombs/Booster.h"
#include "engine/Xml.h"
#include "foundation/kit/int2.h"

// One named setting of a level file. Who reads it knows which of its values counts.
struct LevelParameter {
  std::string name;
  float Float = 0;
  ::ItemColor ItemColor = ::ItemColor::Unknown;
  ::Direction Direction = ::Direction::Right;
  ::Booster Booster = ::Booster::Random;
  int2 Coordinate;
  std::string Text;

  // The number as a whole one, halves to the even neighbour, or as a switch that is on at 1.
  int Int() const;
  void SetInt(int value) { Float = static_cast<float>(value); }
  bool Bool() const { return Float == 1; }
  void SetBool(bool on) { Float = on ? 1 : 0; }

  static LevelParameter Deserialize(XmlElement element);
  void Serialize(XmlElement element) const;
};

// Settings by name. One that is asked for and not there is added with its first values, so level
// files list only what differs.
struct LevelParameters {
  std::deque<LevelParameter> parameters;

  LevelParameter& operator[](std::string_view name);
  bool HasParameter(std::string_view name) const;
};
