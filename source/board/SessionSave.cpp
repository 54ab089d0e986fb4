/*
 * Writes the running session as XML into the preferences and builds a session from it again. ToXml
 * stores the plain numbers and the colour mask itself, and lets the rule, slots, goals and
 * extensions each write their own element. FromXml starts from a clone of the level's design,
 * replaces what was saved, and calls Bake without colouring before it restores what Bake would
 * reset or has yet to create. Elements are matched to templates by name, so the names written must
 * be those that Content::GetTemplate finds.
 */
#include <sstream>
#include <stdexcept>

#include "board/SessionInfo.h"
#include "board/Slot.h"
#include "board/levels/ILevelExtension.h"
#include "board/levels/LevelAssistant.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "foundation/kit/Content.h"
#include "session/FieldAssistant.h"
#include "session/rules/LevelRule.h"

// A running level is kept as one XML text, written anew after each move:
//   <session level_number="1" score="20" moves_count="7" color_mask="0:2,1:4" boosterSelected="False" deepIndex="0">
//     <rule/> <slots/> <goals/> <reactions/> <extensions/>
//   </session>
// Whatever lies in these is named by its template and writes itself.

// --- Writing

void SessionInfo::Save(bool force) const {
  // `force` writes even where the settings forbid saving.
  if (settings.allowsToSave || force) Preferences::SetText(sessionSaveKey, ToXml());
}

void SessionInfo::RemoveSavedSession() { Preferences::Delete(sessionSaveKey); }

std::string SessionInfo::ToXml() const {
  std::string mask;
  for (const auto& [designColor, realColor] : colorMask)
    mask += (mask.empty() ? "" : ",") + std::to_string(static_cast<int>(designColor)) + ":" +
            std::to_string(static_cast<int>(realColor));

  const XmlDocument document("session");
  XmlElement root = document.Root();
  root.Set("level_number", design.number);
  root.Set("score", score);
  root.Set("moves_count", design.movesCount);
  root.Set("color_mask", mask);
  root.Set("boosterSelected", boosterSelected);
  root.Set("deepIndex", deepIndex);

  // FromXml demands the elements rule, slots, goals and extensions, so each is added even when it
  // has nothing in it.
  rule->Serialize(root.Add("rule"));
  XmlElement slots = root.Add("slots");
  // Design slots with no slot on the field are not written, and so are missing from the design
  // after loading.
  for (const SlotSettings& setting : design.slots)
    if (const Slot* slot = Slot::HasSlot(setting.position)) slot->Serialize(slots.Add("slot"));
  XmlElement goalList = root.Add("goals");
  for (ILevelGoal* goal : goals) goal->Serialize(goalList.Add(goal->object->name));
  root.Add("reactions");  // those of the rule begin anew with each move
  XmlElement extensions = root.Add("extensions");
  for (ILevelExtension* extension : ILiveContent::GetAll<ILevelExtension>())
    extension->Serialize(extensions.Add(extension->object->name));
  return document.Write();
}

// --- Reading

namespace {

// The parts of a saved level that have a template. Others are left out: the game may have changed.
std::vector<SlotSettings> ReadSlots(XmlElement slots) {
  std::vector<SlotSettings> read;
  for (const XmlElement element : slots.Children()) {
    // The reference holds until the next emplace_back, which comes only with the next element,
    // when this slot is finished.
    SlotSettings& slot = read.emplace_back();
    slot.position = int2::Parse(element.Get<std::string>("position"));
    for (const XmlElement stored : element.Children()) {
      auto* original = Content::GetTemplate<ISlotContent>(stored.Name());
      if (!original) continue;
      SlotContent& content = slot.content.emplace_back();
      content.name = stored.Name();
      content.type = SlotContent::GetContentType(original);
      // The template only does the reading; the values go into `content`, from which the real chip
      // or block is set up later.
      original->Deserialize(stored, content);
    }
  }
  return read;
}

// Goals or extensions.
template <class Info, class Kind>
std::vector<Info> ReadAll(XmlElement list, Ref<Kind> Info::*original) {
  std::vector<Info> read;
  for (const XmlElement stored : list.Children())
    if (Kind* found = Content::GetTemplate<Kind>(stored.Name())) {
      Info& info = read.emplace_back();
      // The member pointer says which field takes the template, so one function serves both
      // LevelGoalInfo::goal and LevelExtensionInfo::extension.
      info.*original = found;
      found->Deserialize(stored, info);
    }
  return read;
}

// For the pair "0:2" stoi stops at the colon and gives 0, and the text behind the colon gives 2.
// An empty text gives an empty mask; a pair that doesn't start with a number throws, and FromXml
// gives up the save.
OrderedMap<ItemColor, ItemColor> ReadMask(const std::string& text) {
  OrderedMap<ItemColor, ItemColor> mask;
  std::istringstream pairs(text);
  for (std::string pair; std::getline(pairs, pair, ',');)
    mask[static_cast<ItemColor>(std::stoi(pair))] = static_cast<ItemColor>(std::stoi(pair.substr(pair.find(':') + 1)));
  return mask;
}

// A missing part throws instead of counting as empty, so a damaged save is dropped as a whole.
XmlElement Part(XmlElement session, const char* name) {
  const XmlElement part = session.Child(name);
  if (!part) throw std::invalid_argument(std::string("There is no element ") + name);
  return part;
}

}  // namespace

std::shared_ptr<SessionInfo> SessionInfo::FromXml(std::string_view text) {
  try {
    const XmlDocument document = XmlDocument::Parse(text);
    const XmlElement root = document.Root();
    const int number = root.Get<int>("level_number");
    const std::shared_ptr<LevelDesign> original = LevelAssistant::main->GetDesign(number);
    if (!original) throw std::invalid_argument("There is no level " + std::to_string(number));

    // The default constructor neither chooses a mask nor bakes anything, which leaves both to the
    // saved values.
    auto session = std::make_shared<SessionInfo>();
    session->design = original->Clone();
    session->design.movesCount = root.Get<int>("moves_count");
    session->design.slots = ReadSlots(Part(root, "slots"));
    session->design.goals = ReadAll(Part(root, "goals"), &LevelGoalInfo::goal);
    session->design.extensions = ReadAll(Part(root, "extensions"), &LevelExtensionInfo::extension);
    session->colorMask = ReadMask(root.Get<std::string>("color_mask"));
    // Weights aren't saved, so each starts at 1. Every colour of the mask needs an entry, because
    // new chips are drawn by going through colorWeight.
    for (const auto& [designColor, realColor] : session->colorMask) session->colorWeight[designColor] = 1;
    // Creates the goals and extension-independent state from the design, so slots and goals must
    // be in place before. The stored colours are real ones already, hence false.
    session->Bake(false);
    session->score = root.Get<int>("score");
    // Derived from the score, so that the next point doesn't announce stars that were reached
    // before the save.
    session->starCount = session->GetStarCount();
    // Bake has just put a deep level at its starting row, so the saved row must be read after it.
    session->deepIndex = root.Get<int>("deepIndex");
    session->boosterSelected = root.Get<bool>("boosterSelected");
    // The rule exists only since Bake emitted it.
    session->rule->Deserialize(Part(root, "rule"));
    return session;
  } catch (const std::exception& error) {
    // Whatever throws while parsing or building ends here, and the caller gets null instead of a
    // session that is half read.
    Log::Error(std::string("[SessionInfo] The saved level can't be read: ") + error.what());
    if (FieldAssistant::main) FieldAssistant::main->RemoveField();
    return nullptr;
  }
}

std::shared_ptr<SessionInfo> SessionInfo::Load() {
  const std::string text = Preferences::GetText(sessionSaveKey);
  if (text.empty()) return nullptr;
  std::shared_ptr<SessionInfo> session = FromXml(text);
  // The selected level becomes a copy of the restored design, with the saved moves and slots;
  // after a failed read the old selection stays.
  if (session) LevelDesign::selected = std::make_shared<LevelDesign>(session->design);
  return session;
}
