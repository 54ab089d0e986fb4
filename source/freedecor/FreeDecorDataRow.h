#pragma once

#include <string>
#include <vector>

#include "engine/OrderedMap.h"

class Fields;

// One piece of free decoration, as its package describes it.
struct FreeDecorDataRow {
  int CategoryIdx = 0;
  int VariantIdx = 0;
  std::string Category;   // also the key of its shown name
  std::string DecorName;  // shown for a piece without a category
  std::string Class;      // "Shop" or "Exclusive"; a contest's own pieces also name the contest
  int MaxItem = 0;
  float BuyPrice = 0;
  float SellPrice = 0;
  std::string Currency;
  std::vector<std::string> Requirements;

  // --- In the room. Places are in world units.
  std::string ReflectionPosition;              // of its shadow, from its middle
  std::vector<std::string> Colliders;          // areas that it keeps to: "floor"
  std::vector<std::string> ColliderDirection;  // how: "top:out,bottom:in"
  std::vector<std::string> Color;
  std::vector<std::string> Additional;  // "sprite_alpha:0.5"

  // --- What it is like: "color:blue,white"
  std::vector<std::string> Attribute;
  OrderedMap<std::string, std::vector<std::string>> attributeDictionary;
  void SetAttributeDictionary();

  std::string Id() const { return std::to_string(CategoryIdx) + "-" + std::to_string(VariantIdx); }
  // "Seat 3"
  std::string ShownName() const;
  bool IsForSale() const { return Class.find("Shop") != Class.npos; }

  void Describe(Fields& f);
};
