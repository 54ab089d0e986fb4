#include "foundation/KnownWrites.h"

#include <algorithm>

#include "engine/DateTime.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Vault.h"

// Whatever else is senseless: the name is the first member, and the cloud goes by it.
KnownWrites::Write KnownWrites::Write::From(const JsonText& json) {
  Write write;
  Json::Read(json.json, write);
  return write;
}

void KnownWrites::Write::Describe(Fields& f) { f("a", name)("b", mayFollow)("c", saved)("d", works); }

// However long there is no connection, twenty names are enough. The first is what the cloud is known to have, and the
// second was on its way when the connection broke. Of those after it hardly any has arrived, so the oldest goes.
KnownWrites::Write KnownWrites::Next(const DateTime& saved, const Works& works) {
  constexpr std::size_t most = 20;
  if (names.size() >= most) names.erase(names.begin() + 2);
  Write write{Vault::RandomId(), names, std::max<std::int64_t>(saved.UnixMilliseconds(), 0), works};
  names.push_back(write.name);
  return write;
}

// Before the first name there are none on both sides.
bool KnownWrites::Has(const std::string& name) const {
  return name.empty() ? names.empty() : std::ranges::count(names, name) > 0;
}

void KnownWrites::SetLast(const std::string& name) {
  const auto last = std::ranges::find(names, name);
  if (last != names.end())
    names.erase(names.begin(), last);
  else if (name.empty())
    names.clear();
  else
    names = {name};
}

void KnownWrites::Describe(Fields& f) { f("names", names); }
