// How LevelData reads level files.

#include <algorithm>
#include <cmath>
#include <optional>
#include <stdexcept>

#include "backend/config/ABTestManager.h"
#include "board/ISlotContent.h"
#include "board/goals/ILevelGoal.h"
#include "board/levels/ILevelExtension.h"
#include "board/levels/LevelData.h"
#include "engine/Files.h"
#include "engine/Log.h"
#include "engine/Resources.h"
#include "engine/Setup.h"
#include "foundation/kit/Content.h"
#include "session/levelend/CompleteBonus.h"
#include "session/rules/LevelRule.h"
#include "shell/Constants.h"
#include "shell/Core.h"

namespace {

// Challenge levels replay the normal ones from this one on.
constexpr int firstReplayed = 200;

// After the last one they come round again, each time moved on by one more.
int ReplayedLevel(int challenge, int levelCount) {
  int level = challenge + firstReplayed;
  // With 1000 levels, challenge 799 is level 999 and still in the first round. Challenge 800 makes
  // 1000, which is one round and a rest of 0: that starts at 200 and moves on by one to 201. The
  // count divides here, so it must not be 0.
  const int rounds = level / levelCount;
  if (rounds == 0) return level;
  level = level % levelCount + firstReplayed;
  for (int i = 0; i < rounds; ++i)
    if (++level >= levelCount) level -= levelCount - firstReplayed;
  return level;
}

// Some players get other versions of some levels.
std::string VariantOf(int number) {
  const Core* core = Core::Instance();
  // Without the test manager everybody gets the plain level. A switch is asked for with 0 as its
  // default, and only 1 turns it on.
  if (!core || !core->abTestManager) return "";
  const auto isOn = [core](const char* key) { return core->abTestManager->GetValue(key, 0) == 1; };
  // These are file numbers, which count from 1, and both ends belong to the range: the level with
  // index 49 is the last early one.
  const bool isEarly = number <= 50 && isOn(Constants::AB_LEVELING_1_TO_50);
  const bool isMiddle = number >= 200 && number <= 300 && isOn(Constants::AB_LEVELING_200_TO_300);
  return isEarly || isMiddle ? "_B" : "";
}

// Those in the folder of levels to be tried come before the game's own.
std::optional<std::string> LevelText(const std::string& name) {
  // A level that the folder lacks falls through to the resources, so the folder need hold only the
  // levels under trial.
  if (const std::string folder = Setup::Text("levels"); !folder.empty())
    if (auto text = Files::Read(folder + "/" + name + ".xml")) return text;
  return Resources::Text("M3/Leveling/" + name);
}

std::string ReadLevelFile(int number) {
  const std::string plain = std::to_string(number), name = plain + VariantOf(number);
  // A variant is looked for in both places before the plain level in either. So for a player with
  // the variant, a plain file in the trial folder doesn't replace a variant from the resources.
  if (auto text = LevelText(name)) return *text;
  Log::Warning("[LevelData] Level A/B Test with file name = " + name + " does not exist, Load normal level!");
  if (auto text = LevelText(plain)) return *text;
  throw std::runtime_error("There is no level file " + plain);
}

// --- Parts of a level file

template <class T>
T* TemplateNamed(std::string_view name) {
  // What a missing template means is left to the caller: ReadSlot throws, an unknown goal is
  // logged, and an unknown rule, bonus or extension just leaves its reference empty.
  return Content::GetTemplate<T>([name](T* one) { return one->object->name == name; });
}

XmlElement Part(XmlElement session, const char* name) {
  const XmlElement part = session.Child(name);
  // Throwing here lets callers go on with the result without checking it. An element that is there
  // but empty passes.
  if (!part) throw std::invalid_argument(std::string("There is no element ") + name);
  return part;
}

// "true" in any letter case.
bool IsTrue(std::string text) {
  // tolower is undefined for negative values, which a plain char can have, hence the unsigned one.
  std::transform(text.begin(), text.end(), text.begin(), [](unsigned char c) { return std::tolower(c); });
  if (text != "true" && text != "false") throw std::invalid_argument("Neither true nor false: " + text);
  return text == "true";
}

// A template because slot contents and goals keep their settings in a deque, and extensions in a
// vector. Every child counts as a setting, whatever the element is called.
template <class List>
void ReadParameters(XmlElement owner, List& parameters) {
  for (const XmlElement parameter : owner.Children()) parameters.push_back(LevelParameter::Deserialize(parameter));
}

SlotSettings ReadSlot(XmlElement element) {
  SlotSettings slot;
  slot.position = int2::Parse(element.Get<std::string>("position"));
  for (const XmlElement stored : element.Children()) {
    const auto name = stored.Get<std::string>("name");
    const auto* original = TemplateNamed<ISlotContent>(name);
    // The type is worked out from the template and not read from the file, so a content without a
    // template can't be taken over and the whole level is refused.
    if (!original) throw std::invalid_argument("Board/Templates.txt names no slot content " + name);
    SlotContent& content = slot.content.emplace_back();
    content.name = original->object->name;
    content.type = SlotContent::GetContentType(original);
    ReadParameters(stored, content.parameters);
  }
  return slot;
}

}  // namespace

std::shared_ptr<LevelDesign> LevelData::LoadLevel(int level, bool challengingMode) const {
  const int levelCount = levelDetails.levelCount;
  // From here on the index counts from 0 and the file from 1: level 0 is read from file 1.
  const int index = challengingMode ? ReplayedLevel(level, levelCount) : level;
  const XmlDocument document = XmlDocument::Parse(ReadLevelFile(index + 1));
  auto design = ParseDesign(document.Root());
  if (challengingMode) {
    // Whole division gives the round: challenges below the level count lose 10% of their moves,
    // the next round 15%, and all later ones 20%. Of 30 moves, 27 are left in the first round and
    // 24 from the third on.
    const float fewer = std::clamp(0.1f + 0.05f * static_cast<float>(level / levelCount), 0.1f, 0.2f);
    design->movesCount -= static_cast<int>(std::nearbyint(fewer * static_cast<float>(design->movesCount)));
  }
  return design;
}

std::shared_ptr<LevelDesign> LevelData::ParseDesign(XmlElement session) {
  auto design = std::make_shared<LevelDesign>();
  design->number = session.Get<int>("level_number");
  design->path = session.Get("path", std::string());
  design->fieldSize = {session.Get<int>("width"), session.Get<int>("height")};
  design->bonus = TemplateNamed<CompleteBonus>(session.Get("bonus", std::string("BombBonus")));
  design->firstStarScore = session.Get<int>("first_star_score");
  design->secondStarScore = session.Get<int>("second_star_score");
  design->thirdStarScore = session.Get<int>("third_star_score");
  design->movesCount = session.Get<int>("moves_count");
  design->colorCount = session.Get<int>("color_count");
  design->deep = IsTrue(session.Get<std::string>("deepIndex"));

  design->type = TemplateNamed<LevelRule>(Part(session, "rule").Get<std::string>("name"));
  // The goals, slots and extensions elements must be there even when a level has none of them,
  // since Part refuses a file that lacks one.
  for (const XmlElement element : Part(session, "goals").Children()) {
    LevelGoalInfo& goal = design->goals.emplace_back();
    const auto name = element.Get<std::string>("name");
    goal.goal = TemplateNamed<ILevelGoal>(name);
    // The entry stays in the list with an empty reference, so whoever walks the goals has to check
    // for it.
    if (!goal.goal) Log::Error("[LevelData] Board/Templates.txt names no goal " + name);
    ReadParameters(element, goal.parameters);
  }
  for (const XmlElement element : Part(session, "slots").Children()) design->slots.push_back(ReadSlot(element));
  for (const XmlElement element : Part(session, "extensions").Children()) {
    LevelExtensionInfo& extension = design->extensions.emplace_back();
    extension.extension = TemplateNamed<ILevelExtension>(element.Get<std::string>("name"));
    ReadParameters(element, extension.levelParameters);
  }
  return design;
}
