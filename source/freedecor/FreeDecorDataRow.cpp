/*
 * Binds a row's fields to their names in the package, splits the attribute texts into lists by
 * key, and builds the name that players see. The dictionary is derived from Attribute, so
 * SetAttributeDictionary has to run after the row was parsed.
 */
#include "freedecor/FreeDecorDataRow.h"

#include "engine/Fields.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/language/RightToLeft.h"

void FreeDecorDataRow::Describe(Fields& f) {
  f("_CategoryIdx", CategoryIdx)("_VariantIdx", VariantIdx)("_Category", Category)("_DecorName", DecorName);
  f("_Class", Class)("_MaxItem", MaxItem)("_BuyPrice", BuyPrice)("_SellPrice", SellPrice)("_Currency", Currency);
  f("_Requirements", Requirements)("_ReflectionPosition", ReflectionPosition)("_Colliders", Colliders);
  f("_ColliderDirection", ColliderDirection)("_Color", Color)("_Additional", Additional)("_Attribute", Attribute);
}

void FreeDecorDataRow::SetAttributeDictionary() {
  attributeDictionary.clear();
  for (const std::string& text : Attribute) {
    const std::size_t colon = text.find(':');
    if (colon == text.npos) continue;
    std::vector<std::string>& values = attributeDictionary[text.substr(0, colon)];
    // Once a key has values, a later text with the same key is ignored: after "color:blue,white",
    // a second "color:red" changes nothing.
    if (values.empty()) values = Utilities::Split(std::string_view(text).substr(colon + 1), ",");
  }
}

std::string FreeDecorDataRow::ShownName() const {
  if (Category.empty()) return DecorName;
  return Utilities::InReadingOrder({outside->translate(Category, Category), " ", std::to_string(VariantIdx)});
}
