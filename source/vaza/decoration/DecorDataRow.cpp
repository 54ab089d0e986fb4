/*
 * Reads one row of a furniture table and derives the names of its pictures from category, variant
 * and piece number. The names start with Prefix, so a change there renames every picture that is
 * looked up.
 */
#include "vaza/decoration/DecorDataRow.h"

#include "engine/Fields.h"
#include "foundation/DataTexts.h"

void DecorDataRow::Describe(Fields& f) {
  f("_CategoryIdx", CategoryIdx)("_VariantIdx", VariantIdx)("_Category", Category)("_Class", Class);
  f("_UnlockStar", UnlockStar)("_Price", Price)("_Requirements", Requirements)("_RoomIdx", RoomIdx);
  f("_Position", Position)("_DifferentSprite", DifferentSprite)("_SortingOrder", SortingOrder);
  f("_IconPosition", IconPosition)("_LinePosition", LinePosition)("_IconDirection", IconDirection);
  f("_ShadowPosition", ShadowPosition)("_ShopPanelPosition", ShopPanelPosition)("_ScaleAnimation", ScaleAnimation);
}

// "Coffee Table" and "Coffee_Table" both become "coffee_table".
std::string DecorDataRow::Prefix() const { return Utilities::Replace(Utilities::ToLower(Category), " ", "_"); }

std::string DecorDataRow::PieceSprite(int piece) const {
  return Prefix() + "_" + std::to_string(VariantIdx) + (DifferentSprite ? "_" + std::to_string(piece) : "");
}
std::string DecorDataRow::ShadowSprite(int piece) const { return PieceSprite(piece) + "_shadow"; }
std::string DecorDataRow::LineSprite(int line) const {
  // A single outline serves all pieces and carries no number: "coffee_table_line", but
  // "coffee_table_1_line" for the second of several.
  const bool hasOwn = DifferentSprite && LinePosition.size() > 1;
  return Prefix() + (hasOwn ? "_" + std::to_string(line) : "") + "_line";
}
std::string DecorDataRow::IconSprite() const { return Prefix() + "_icon"; }

bool DecorDataRow::IsWallOrFloor() const {
  // The added underscore lets a category named just "Wall" match, while "Drywall" does not.
  const std::string name = "_" + Prefix();
  return name.ends_with("_wall") || name.ends_with("_floor");
}
