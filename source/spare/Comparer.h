#pragma once

#include <string>

#include "foundation/kit/ItemID.h"

class Fields;

// A comparison that is written on a component of the board: a number, the count of an item or a
// Reference on each side.
struct Comparer {
  enum class ComparisonOperator { Less, Greater, Equal, EqualLess, EqualGreater };

  struct Value {
    enum class ComparisonSource { Number, Item, Reference };

    ComparisonSource source = ComparisonSource::Number;
    int value = 1;
    std::string reference;
    ItemID compareItemID = ItemID::coin;

    // As it is now.
    int GetValue() const;
    void Describe(Fields& f);
  };

  ComparisonOperator comparionOperator = ComparisonOperator::Less;
  Value valueA;
  Value valueB;

  bool GetResult() const;
  void Describe(Fields& f);
};
