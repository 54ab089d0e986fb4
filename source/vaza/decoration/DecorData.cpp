#include "vaza/decoration/DecorData.h"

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
    if (DataTable::Load("DecorScene/data/decor_data_" + std::to_string(room), rows)) Data[room] = std::move(rows);
  }
}

int DecorData::CategoryIndexOf(int room, std::string_view category) const {
  if (const auto rows = Data.find(room); rows != Data.end())
    for (const DecorDataRow& row : rows->second)
      if (Utilities::ToLower(row.Category) == Utilities::ToLower(category)) return row.CategoryIdx;
  return -1;
}

int DecorData::CategoryCount(int room) const {
  const auto rows = Data.find(room);
  return rows == Data.end() || rows->second.empty() ? 0 : rows->second.back().CategoryIdx + 1;
}
