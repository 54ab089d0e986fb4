/*
 * Compares two whole numbers that are looked up at the moment of asking. GetResult gets both sides
 * from Value::GetValue, which takes a fixed number, an item count of the current profile or a
 * named Reference, and then applies the chosen operator. With the default fields it asks whether 1
 * < 1, which is false.
 */
#include "spare/Comparer.h"

#include "engine/Fields.h"
#include "spare/CurrentUser.h"
#include "spare/Reference.h"

int Comparer::Value::GetValue() const {
  switch (source) {
    case ComparisonSource::Number: return value;
    // Without a current profile an item counts as 0.
    case ComparisonSource::Item: return CurrentUser::main() ? CurrentUser::main()->Item(compareItemID) : 0;
    case ComparisonSource::Reference: return Reference::Get(reference);
  }
  return 0;
}

void Comparer::Value::Describe(Fields& f) {
  f("source", source)("value", value)("reference", reference)("compareItemID", compareItemID);
}

bool Comparer::GetResult() const {
  const int a = valueA.GetValue(), b = valueB.GetValue();
  switch (comparionOperator) {
    case ComparisonOperator::Less: return a < b;
    case ComparisonOperator::Greater: return a > b;
    case ComparisonOperator::Equal: return a == b;
    case ComparisonOperator::EqualLess: return a <= b;
    case ComparisonOperator::EqualGreater: return a >= b;
  }
  // Reached only when the stored operator is none of the five.
  return false;
}

void Comparer::Describe(Fields& f) { f("comparionOperator", comparionOperator)("valueA", valueA)("valueB", valueB); }
