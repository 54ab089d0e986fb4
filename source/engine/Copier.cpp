/*
 * Copies in two passes. CopyList assigns each member as it is and notes those that can hold
 * references; Redirect then walks the noted values, down through lists, maps, optionals and
 * records, and turns references to the paired copies. The second pass has to wait for all pairs,
 * since a reference may lead to an object that is copied later.
 */
#include "engine/Copier.h"

#include "engine/Fields.h"

void Copier::CopyList(const Describe& from, const Describe& to) {
  Members source, target;
  from(source);
  to(target);
  // Members are matched by their place, not by name, so both sides have to describe them in the
  // same order.
  for (std::size_t i = 0; i < source.all.size() && i < target.all.size(); ++i) {
    const auto [name, type, value] = target.all[i];
    type->Assign(value, source.all[i].value);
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
      // A target without a pair lies outside of what was copied, and the reference goes on leading
      // there.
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
        // Keeps the old value alive while the new one is filled from it.
        const std::shared_ptr<void> original = shared;
        optional.Element().Assign(optional.Fill(value), original.get());
        // Noted before its members are walked, so a shared value that leads back to itself finds
        // this copy and the walk ends.
        copy = shared;
        inside = copy.get();
      }
      Redirect(optional.Element(), inside);
      break;
    }
    case Type::Kind::Record: {
      Members record;
      static_cast<const RecordType&>(type).Describe(value, record);
      for (const Members::Member& member : record.all) Redirect(*member.type, member.value);
      break;
    }
    default: break;
  }
}
