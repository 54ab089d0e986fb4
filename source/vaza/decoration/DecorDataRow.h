#pragma once

#include <string>
#include <vector>

class Fields;

// One look of one piece of furniture. Variant 0 is a first look that every player has.
struct DecorDataRow {
  int CategoryIdx = 0;
  int VariantIdx = 0;
  std::string Category;  // "Coffee_Table"
  std::string Class;     // carried
  int UnlockStar = 0;
  float Price = 0;
  std::vector<std::string> Requirements;
  int RoomIdx = 0;
  // --- Where its pieces, their outlines and shadows stand, as "x,y"
  std::vector<std::string> Position;
  bool DifferentSprite = false;
  std::vector<int> SortingOrder;
  std::string IconPosition;
  std::vector<std::string> LinePosition;
  std::string IconDirection;
  std::vector<std::string> ShadowPosition;
  std::string ShopPanelPosition;
  bool ScaleAnimation = false;

  // --- Names of its pictures, by piece: "coffee_table_2", or "coffee_table_2_0" where each piece has its own
  std::string Prefix() const;
  std::string PieceSprite(int piece) const;
  std::string ShadowSprite(int piece) const;
  std::string LineSprite(int line) const;
  std::string IconSprite() const;
  // Walls and floors fill the whole picture: what is done to furniture would be too much for them.
  bool IsWallOrFloor() const;

  void Describe(Fields& f);
};
