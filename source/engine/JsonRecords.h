#pragma once

#include "engine/Json.h"
#include "engine/JsonText.h"
#include "engine/Log.h"
#include "engine/OrderedMap.h"

// Records that other players have written. One that can't be read is left out, and the others count.
namespace Json {

// As Read: an empty text when it was a map at all. Records go by their ids, so a list is none.
template <class T>
std::string ReadEach(std::string_view json, OrderedMap<std::string, T>& records) {
  if (json.starts_with('[') && json != "[]") return "it is a list";
  OrderedMap<std::string, JsonText> texts;
  if (const std::string fault = Read(json, texts); !fault.empty()) return fault;
  records.clear();
  for (const auto& [id, text] : texts) {
    T record;
    if (const std::string fault = Read(text.json, record); fault.empty())
      records[id] = std::move(record);
    else
      Log::Warning("[Json] The record " + id + " is left out: " + fault);
  }
  return {};
}

template <class T>
class RecordsType final : public types::Plain<OrderedMap<std::string, T>, ScalarType> {
 public:
  RecordsType() : types::Plain<OrderedMap<std::string, T>, ScalarType>(Type::Kind::Json) {}
  std::string Write(const void* value) const override { return Json::Write(this->Value(value)); }
  bool Read(void* value, std::string_view json) const override { return ReadEach(json, this->Value(value)).empty(); }
};

// Form of such a member:
//   f("g", userMails, Json::eachRecord<Mail>());
template <class T>
const Type& eachRecord() {
  static const RecordsType<T> type;
  return type;
}

}  // namespace Json
