/*
 * Looks up pieces and pictures of the catalogue, and builds two indexes from the rows that this
 * game can use: the values known for each attribute, and the pieces that have each value. The
 * indexes don't follow later changes of the rows; they must be collected again.
 */
#include "freedecor/FreeDecorData.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Sprite.h"

template struct Registered<FreeDecorData>;

const std::vector<int> FreeDecorData::freeItemCategoryList{1, 4, 5};

const FreeDecorDataRow* FreeDecorData::Find(const std::string& id) const {
  const auto row = allData.find(id);
  return row == allData.end() ? nullptr : &row->second;
}

const Sprite* FreeDecorData::Picture(const std::string& name) const {
  const auto picture = decorSpriteDictionary.find(name);
  return picture == decorSpriteDictionary.end() ? nullptr : picture->second;
}

void FreeDecorData::CollectAttributeFromDecorData() {
  // Both start empty, or a second run would enter the pieces twice.
  attributeData.clear();
  subAttributeWithID.clear();
  for (const auto& [id, row] : verifiedData)
    for (const auto& [name, values] : row.attributeDictionary)
      for (const std::string& value : values) {
        subAttributeWithID[value].push_back(id);
        std::vector<std::string>& known = attributeData[name];
        // Many pieces share a value, but it is listed once for each attribute name, where it first
        // came up.
        if (std::ranges::find(known, value) == known.end()) known.push_back(value);
      }
}

std::string FreeDecorData::GetSubAttributeKeyByValue(const std::string& value) const {
  // If two attributes share a value, the first in order answers.
  for (const auto& [name, values] : attributeData)
    if (std::ranges::find(values, value) != values.end()) return name;
  return "";
}
