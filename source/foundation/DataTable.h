#pragma once

#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Resources.h"
#include "foundation/Requirements.h"

// The game's data comes in tables: JSON lists of rows. A bad table is logged and changes nothing.
namespace DataTable {

// Why a requirement in it can't be read; empty when all can.
template <class Row>
std::string FaultOf(const Row& row) {
  if constexpr (requires { row.Requirement; }) return Utilities::FaultOf(row.Requirement);
  if constexpr (requires { row.Requirements; }) return Utilities::FaultOf(row.Requirements);
  return {};
}
template <class Row>
std::string FaultOf(const std::vector<Row>& rows) {
  for (const Row& row : rows)
    if (std::string fault = FaultOf(row); !fault.empty()) return fault;
  return {};
}

// True when `table` holds what the text says.
template <class Table>
bool Read(std::string_view name, std::string_view json, Table& table) {
  Table read;
  const std::string error = Json::Read(json, read);
  if (error.empty())
    table = std::move(read);
  else
    Log::Error("[DataTable] " + std::string(name) + ": " + error);
  return error.empty();
}

// One from outside, as packages have. Home asks for its requirements whenever it opens: a single one that can't be read
// would keep it shut for good.
template <class Table>
bool Parse(std::string_view name, std::string_view json, Table& table) {
  Table read;
  if (!Read(name, json, read)) return false;
  const std::string fault = FaultOf(read);
  if (fault.empty())
    table = std::move(read);
  else
    Log::Error("[DataTable] " + std::string(name) + ": " + fault);
  return fault.empty();
}

// One that the game came with, by its resource path.
template <class Table>
bool Load(std::string_view path, Table& table) {
  if (const auto json = Resources::Text(path)) return Read(path, *json, table);
  Log::Error("[DataTable] There is no " + std::string(path));
  return false;
}

}  // namespace DataTable
