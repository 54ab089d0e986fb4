#pragma once

#include <string>
#include <string_view>
#include <utility>

#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Resources.h"

// The game's data comes in tables: JSON lists of rows. A bad table is logged and changes nothing.
namespace DataTable {

// True when `table` holds what the text says.
template <class Table>
bool Parse(std::string_view name, std::string_view json, Table& table) {
  Table read;
  const std::string error = Json::Read(json, read);
  if (error.empty())
    table = std::move(read);
  else
    Log::Error("[DataTable] " + std::string(name) + ": " + error);
  return error.empty();
}

// One that the game came with, by its resource path.
template <class Table>
bool Load(std::string_view path, Table& table) {
  if (const auto json = Resources::Text(path)) return Parse(path, *json, table);
  Log::Error("[DataTable] There is no " + std::string(path));
  return false;
}

}  // namespace DataTable
