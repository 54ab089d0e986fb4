/*
 * Loads one furniture table per room and answers lookups by room, category and variant. The
 * lookups return pointers into the stored rows, or null when nothing fits; loading a room again
 * replaces its rows and ends the life of those pointers.
 */
#include "vaza/decoration/DecorData.h"

#include <algorithm>
#include <string>
#include <utility>

#include "engine/RunState.h"
#include "foundation/DataTable.h"
#include "foundation/DataTexts.h"
#include "vaza/rooms/ClientRoomData.h"

DecorData& DecorData::Instance() { return OneARun<DecorData>(); }

void DecorData::Init() {
  for (int room = 0; room < ClientRoomData::DEFAULT_DECOR_ROOM_COUNT; ++room) {
    std::vector<DecorDataRow> rows;
    // A table that fails to load leaves the room's entry as it was, and the other rooms still get
    // theirs.
    if (DataTable::Load("DecorScene/data/decor_data_" + std::to_string(room), rows)) Data[room] = std::move(rows);
  }
}

const std::vector<DecorDataRow>& DecorData::Rows(int room) const {
  // Outlives the call, so that a reference can be returned for a room without an entry.
  static const std::vector<DecorDataRow> none;
  const auto rows = Data.find(room);
  return rows == Data.end() ? none : rows->second;
}

namespace {

template <class Fits>
const DecorDataRow* FindIn(const std::vector<DecorDataRow>& rows, const Fits& fits) {
  const auto row = std::find_if(rows.begin(), rows.end(), fits);
  return row == rows.end() ? nullptr : &*row;
}

}  // namespace

const DecorDataRow* DecorData::Find(int room, int category, int variant) const {
  return FindIn(Rows(room), [=](const auto& row) { return row.CategoryIdx == category && row.VariantIdx == variant; });
}
const DecorDataRow* DecorData::First(int room, int category) const {
  return FindIn(Rows(room), [=](const auto& row) { return row.CategoryIdx == category; });
}
// Skips variant 0, which is not sold; null if the category has nothing else.
const DecorDataRow* DecorData::FirstForSale(int room, int category) const {
  return FindIn(Rows(room), [=](const auto& row) { return row.CategoryIdx == category && row.VariantIdx != 0; });
}

int DecorData::CategoryIndexOf(int room, std::string_view category) const {
  const DecorDataRow* row = FindIn(
      Rows(room), [=](const auto& row) { return Utilities::ToLower(row.Category) == Utilities::ToLower(category); });
  return row ? row->CategoryIdx : -1;
}

// Relies on rows sorted by category. Categories 0, 0, 1, 3 give 4, although index 2 has no row.
int DecorData::CategoryCount(int room) const { return Rows(room).empty() ? 0 : Rows(room).back().CategoryIdx + 1; }
