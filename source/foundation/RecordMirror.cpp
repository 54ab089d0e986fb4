/*
 * Finds which members of the player's record differ from what was last told, by keeping one hash
 * for each member instead of a copy. Begin stores the hashes in the order of ForEachMember, and
 * Take walks the live record in the same order, so hash and member belong together by position
 * alone. A record therefore needs its Begin before the first Take. What the Note functions leave
 * in the shared state between two calls of Take weighs only the deed, not the list of values.
 */
#include "foundation/RecordMirror.h"

#include <algorithm>
#include <cstdint>
#include <functional>
#include <map>
#include <utility>
#include <vector>

#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/JsonText.h"
#include "foundation/SaveManager.h"

namespace {

using RecordMirror::Deed;

// A number for the whole value of a member: much quicker than its JSON.
class Fingerprint final : public Fields {
 public:
  static std::uint64_t Of(const Type& type, const void* value) {
    Fingerprint print;
    print.Add(type, value);
    return print.sum;
  }

 private:
  void Field(const char* /*name*/, const Type& type, void* member) override { Add(type, member); }
  // Each step depends on the sum so far, so the order counts: 1 then 2 gives another number than 2
  // then 1.
  void Add(std::uint64_t number) {
    sum = (sum ^ number) * 0x9E3779B97F4A7C15;
    sum ^= sum >> 29;
  }
  void Add(std::string_view text) { Add(std::hash<std::string_view>()(text)); }

  void Add(const Type& type, const void* value) {
    switch (type.kind) {
      case Type::Kind::Bool: return Add(std::uint64_t{*static_cast<const bool*>(value)});
      case Type::Kind::Int:
        // Only a plain int may be read through an int pointer; other types of this kind go on to
        // the text form at the end.
        if (&type == &TypeOf<int>()) return Add(static_cast<std::uint64_t>(*static_cast<const int*>(value)));
        break;
      case Type::Kind::Enum: return Add(static_cast<std::uint64_t>(static_cast<const EnumType&>(type).Number(value)));
      case Type::Kind::Text: return Add(std::string_view(*static_cast<const std::string*>(value)));
      case Type::Kind::Date: return Add(static_cast<std::uint64_t>(static_cast<const DateTime*>(value)->ticks));
      case Type::Kind::List: return AddList(static_cast<const ListType&>(type), value);
      case Type::Kind::Map: return AddMap(static_cast<const MapType&>(type), value);
      case Type::Kind::Optional: {
        const auto& optional = static_cast<const OptionalType&>(type);
        const void* inside = optional.Inside(value);
        // Whether there is a value goes in first, so an empty optional differs from one that holds
        // 0.
        Add(std::uint64_t{inside != nullptr});
        if (inside) Add(optional.Element(), inside);
        return;
      }
      // Describe takes a mutable record because others fill it that way; here the members are only
      // read.
      case Type::Kind::Record: return static_cast<const RecordType&>(type).Describe(const_cast<void*>(value), *this);
      default: break;
    }
    Add(std::string_view(static_cast<const ScalarType&>(type).Write(value)));
  }

  void AddList(const ListType& type, const void* list) {
    // The count goes first to keep nested lists apart: [[1],[2]] adds 2,1,1,1,2 but [[1,2],[]]
    // adds 2,2,1,2,0.
    Add(std::uint64_t{type.Count(list)});
    const Type& element = type.Element();
    type.ForEach(const_cast<void*>(list), [&](std::size_t, void* each) { Add(element, each); });
  }
  void AddMap(const MapType& type, const void* map) {
    const Type& element = type.Element();
    type.ForEach(map, [&](const std::string& key, void* each) {
      Add(std::string_view(key));
      Add(element, each);
    });
    Add(std::uint64_t{0});
  }

  std::uint64_t sum = 0x2545F4914F6CDD1D;
};

// Visits each member of both parts, always in the same order.
using Visit = std::function<void(std::string_view folder, const Members::Member& member)>;
void ForEachMember(PlayerData& player, const Visit& visit) {
  const auto visitPart = [&](std::string_view folder, auto& part) {
    Members members;
    part.Describe(members);
    // A member skipped here has no hash either, so the positions still match in Begin and Take.
    for (const Members::Member& member : members.all)
      if (member.value != &player.privateData.lastWrite && member.value != &player.privateData.lastSavedDate)
        visit(folder, member);
  };
  visitPart("private/", player.privateData);
  visitPart("public/", player.publicData);
}

struct Told {
  // One for each visited member, in the order of the visit.
  std::vector<std::uint64_t> prints;
  // True from the start: what the first Take after a Begin finds is no deed of the player unless
  // one was noted.
  bool isRepaired = true;
  Deed noted = Deed::None;
  // Keyed by the address within the live record, which is also what Take looks up.
  std::map<const void*, Deed> changed;  // members
};
RunState<Told> told;

// What only players do shows in one of these sooner or later: nearly all of it pays or costs. The game changes the
// others by itself, too: it draws tasks, counts days, refills lives.
Deed DeedOf(const void* member) {
  // A noted change wins in both directions, even when it says None for a member listed below.
  if (const auto change = told->changed.find(member); change != told->changed.end()) return change->second;
  const PlayerData& player = SaveManager::playerData();
  const PrivateData& data = player.privateData;
  const void* const works[]{&player.publicData.currentLevelPlayed, &data.currentChallengingLevel, &data.decorItemBought,
                            &data.freeDecorSaveDatas};
  const void* const deeds[]{&player.publicData.playerName,
                            &player.publicData.profileFaceName,
                            &data.totalCoins,
                            &data.totalGems,
                            &data.totalPoints,
                            &data.totalSeasonalCurrency,
                            &data.totalStars,
                            &data.currentAmulet,
                            &data.purchasedIAPs,
                            &data.decorItemLevel};
  if (std::ranges::count(works, member) > 0) return Deed::Work;
  return std::ranges::count(deeds, member) > 0 ? Deed::Small : Deed::None;
}

}  // namespace

void RecordMirror::Begin(PlayerData& player) {
  *told = {};
  // The state was just replaced as a whole, so notes about the former record are gone too.
  ForEachMember(player, [](std::string_view, const Members::Member& member) {
    told->prints.push_back(Fingerprint::Of(*member.type, member.value));
  });
}

void RecordMirror::Begin(PlayerData& player, std::string_view privateJson, std::string_view publicJson) {
  Begin(player);
  std::map<std::string, JsonText> privateCopy, publicCopy;
  Json::Read(privateJson, privateCopy);
  Json::Read(publicJson, publicCopy);
  auto print = told->prints.begin();
  ForEachMember(player, [&](std::string_view folder, const Members::Member& member) {
    const auto& copy = folder == "private/" ? privateCopy : publicCopy;
    // A member whose value would be written as null doesn't count as lacking, for there is nothing
    // to tell.
    const bool isLacking =
        !copy.contains(std::string(member.name)) && Json::Write(*member.type, member.value) != "null";
    *print++ += isLacking;
  });
}

RecordMirror::Changes RecordMirror::Take() {
  Changes changes;
  auto print = told->prints.begin();
  ForEachMember(SaveManager::playerData(), [&](std::string_view folder, const Members::Member& member) {
    const std::uint64_t now = Fingerprint::Of(*member.type, member.value);
    // The new hash is stored while the old one is compared, which is why a second Take finds
    // nothing.
    if (std::exchange(*print++, now) == now) return;
    changes.values.emplace_back(std::string(folder).append(member.name), Json::Write(*member.type, member.value));
    changes.deed = std::max(changes.deed, DeedOf(member.value));
  });
  // This comes before the noted deed is added: a repair turns a change of coins from Small to
  // None, but a deed noted as Work still gives Work. The changed values are reported either way.
  if (std::exchange(told->isRepaired, false)) changes.deed = Deed::None;
  changes.deed = std::max(changes.deed, std::exchange(told->noted, Deed::None));
  // Notes last for one Take, even if their member turned out to be unchanged.
  told->changed.clear();
  return changes;
}

// The greatest deed since the last Take stays, whatever the order of the calls.
void RecordMirror::NoteDeed(Deed deed) { told->noted = std::max(told->noted, deed); }
void RecordMirror::NoteChange(const void* member, Deed deed) { told->changed[member] = deed; }
void RecordMirror::NoteRepair() { told->isRepaired = true; }
