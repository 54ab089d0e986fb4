#include "engine/Copier.h"

#include "engine/Fields.h"

namespace {

struct Collector final : Fields {
  void Field(const char*, const Type& type, void* member) override { members.emplace_back(&type, member); }
  std::vector<std::pair<const Type*, void*>> members;
};

}  // namespace

void Copier::CopyList(const Describe& from, const Describe& to) {
  Collector source, target;
  from(source);
  to(target);
  for (std::size_t i = 0; i < source.members.size() && i < target.members.size(); ++i) {
    const auto [type, value] = target.members[i];
    type->Assign(value, source.members[i].second);
    if (type->HasReferences()) toRedirect.push_back({type, value});
  }
}

void Copier::Redirect() {
  const auto members = std::move(toRedirect);
  for (const Member& member : members) Redirect(*member.type, member.value);
}

void Copier::Redirect(const Type& type, void* value) {
  if (!type.HasReferences()) return;
  switch (type.kind) {
    case Type::Kind::Reference: {
      const auto& reference = static_cast<const ReferenceType&>(type);
      const auto copy = copies.find(reference.Target(value));
      if (copy != copies.end()) reference.SetTarget(value, copy->second);
      break;
    }
    case Type::Kind::List: {
      const auto& list = static_cast<const ListType&>(type);
      list.ForEach(value, [&](std::size_t, void* element) { Redirect(list.Element(), element); });
      break;
    }
    case Type::Kind::Map: {
      const auto& map = static_cast<const MapType&>(type);
      map.ForEach(value, [&](const std::string&, void* element) { Redirect(map.Element(), element); });
      break;
    }
    case Type::Kind::Optional: {
      const auto& optional = static_cast<const OptionalType&>(type);
      void* inside = optional.Inside(value);
      if (!inside) break;
      if (optional.IsShared()) {
        auto& shared = *static_cast<std::shared_ptr<void>*>(value);
        auto& copy = sharedCopies[inside];
        if (copy) {
          shared = copy;
          break;
        }
        const std::shared_ptr<void> original = shared;
        optional.Element().Assign(optional.Fill(value), original.get());
        copy = shared;
        inside = copy.get();
      }
      Redirect(optional.Element(), inside);
      break;
    }
    case Type::Kind::Record: {
      Collector record;
      static_cast<const RecordType&>(type).Describe(value, record);
      for (const auto& [memberType, member] : record.members) Redirect(*memberType, member);
      break;
    }
    default: break;
  }
}
