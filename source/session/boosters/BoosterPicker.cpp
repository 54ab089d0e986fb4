/*
 * Lets the player choose head-start boosters and hands the choice to LevelData. Begin makes an
 * item for each head-start row; after that, taps and a timer that ticks once a second change
 * selectedBoosters, and UpdateView redraws the items from it. Boosters that are free for a time
 * are picked by UpdateCooldown and can't be dropped by a tap. TakeAlong copies the choice into the
 * level, so it has to come after the last change.
 */
#include "session/boosters/BoosterPicker.h"

#include <algorithm>

#include "board/levels/LevelData.h"
#include "economy/boosters/AmuletsManager.h"
#include "economy/boosters/ItemCounter.h"
#include "economy/boosters/WBuyBoosters.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/ObjectUtilities.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"
#include "vaza/dialogues/DialogueManager.h"

template struct Registered<BoosterPicker>;

namespace {

bool IsUnlocked(const BoosterDataRow& row) { return Utilities::CheckRequirements(CurrentRoom(), row.Requirements); }

int Owned(const BoosterDataRow& row) { return Amulets().GetCurrentAmuletOwned(row.Idx); }

// A time in which the player has as many as they like.
struct FreeTime {
  const char* sign;
  DateTime PrivateData::* end;
};
// Looked up with at(), which throws for an unknown name, so each row of type "HeadStartBooster"
// needs an entry here.
const std::map<std::string_view, FreeTime> freeTimes{
    {"Double_Drill", {"infinite_drill", &PrivateData::infiniteDrillEndDate}},
    {"Double_Bomb", {"infinite_bomb", &PrivateData::infiniteBombEndDate}},
    {"Double_Battery", {"infinite_battery", &PrivateData::infiniteBatteryEndDate}}};

// Positive while the free time runs, zero or negative once it is over.
double SecondsFree(const BoosterDataRow& row) {
  return SaveManager::privateData().*freeTimes.at(row.Name).end - outside->now();
}

}  // namespace

void BoosterPicker::Describe(Fields& f) { f("boosterItemTemplate", boosterItemTemplate); }

void BoosterPicker::Begin(std::vector<BoosterDataRow> picked) {
  selectedBoosters = std::move(picked);
  // Show reads the owned counts afresh, so redrawing is all that a change of the items needs.
  ItemCounter::itemsChanged->Add(this, &BoosterPicker::UpdateView);
  for (const BoosterDataRow& row : BoosterData::Rows())
    if (row.Type == "HeadStartBooster") AddItem(row);
  // Has to run before the check below, because it sets isInfinite on the new items. It also draws
  // them for the first time.
  UpdateCooldown();
  const auto isFree = [](const Item& item) { return item.isInfinite; };
  if (std::ranges::any_of(items, isFree)) cooldown = Repeat(this, 1, 1, [this] { UpdateCooldown(); }).RealTime();
}

void BoosterPicker::AddItem(const BoosterDataRow& row) {
  SceneObject* item = CopyRow(*boosterItemTemplate);
  item->name = "Booster " + Utilities::Replace(row.Name, "_", " ");
  item->Find("Booster Image")->Get<Image>()->sprite = Core::Instance()->IconSprite(row.Sprite);
  item->Find("InfiniteIcon")->Get<Image>()->sprite = Core::Instance()->IconSprite(freeTimes.at(row.Name).sign);
  item->SetActive(true);
  // The size before the push is the index of the new item. The handler keeps that index and not a
  // pointer, since the vector may move its items as it grows.
  item->Get<Button>()->clicked.Add(this, [this, index = items.size()] { BoosterClick(index); });
  // Only a pointer to the row is kept, so the table behind Rows() has to outlive the items.
  items.push_back({&row, item});
}

std::string BoosterPicker::Invitation(const std::string& question) const {
  // Without items this is false as well, so the question appears only if Begin has run before.
  const bool canPick = std::ranges::any_of(items, [this](const Item& item) { return !IsLocked(*item.row); });
  return canPick ? question : outside->translate("they_join_later", "Boosters join you in later levels.");
}

// --- The view

void BoosterPicker::UpdateView() {
  for (const Item& item : items) Show(item);
}

// The lock, the picked sign, the "None Owned" sign and the count exclude each other. An unlocked
// item that isn't picked shows the count if 3 are owned and "None Owned" at 0; once picked, it
// shows neither.
void BoosterPicker::Show(const Item& item) const {
  const bool isLocked = IsLocked(*item.row), isPicked = IsPicked(*item.row);
  const int owned = Owned(*item.row);
  const auto show = [&item](const char* part, bool shown) { item.object->Find(part)->SetActive(shown); };
  SceneObject* picture = item.object->Find("Booster Image");
  isLocked ? Utilities::AddGrayscaleEffect(picture) : Utilities::RemoveGrayscaleEffect(picture);
  item.object->Find("Ring")->Get<Image>()->sprite = Sprite::Find(isLocked ? "tool_button_off" : "tool_button");
  show("Locked Icon", isLocked);
  show("Unlocks", isLocked);
  item.object->FindBelow("Unlock Level")->Get<Text>()->SetText(BoosterData::UnlockText(*item.row));
  show("Light", isPicked);
  show("Picked", isPicked);
  show("None Owned", !isLocked && !isPicked && owned == 0);
  show("Count BG", !isLocked && !isPicked && owned > 0);
  item.object->FindBelow("Count Text")->Get<Text>()->SetText(std::to_string(owned));
  show("InfiniteIcon", item.isInfinite);
  show("InfiniteDurationBG", item.isInfinite);
}

// --- Picking

bool BoosterPicker::IsLocked(const BoosterDataRow& row) const { return !IsUnlocked(row) && !IsPicked(row); }

// Compares Idx, because selectedBoosters holds copies of the rows and their addresses would not
// match.
bool BoosterPicker::IsPicked(const BoosterDataRow& row) const {
  return std::ranges::any_of(selectedBoosters, [&row](const BoosterDataRow& one) { return one.Idx == row.Idx; });
}

void BoosterPicker::Drop(const BoosterDataRow& row) {
  std::erase_if(selectedBoosters, [&row](const BoosterDataRow& one) { return one.Idx == row.Idx; });
}

void BoosterPicker::BoosterClick(std::size_t index) {
  const Item& item = items[index];
  if (IsLocked(*item.row)) return ExplainLock(item);
  // Sent before the next check, so a tap on a free item counts for the dialogue although it
  // changes nothing.
  Dialogues().DialogueEvent("headstart_booster_selected");
  // A picked booster that isn't unlocked stays picked as well: once dropped, it would count as
  // locked and could not be picked again.
  if (item.isInfinite || !IsUnlocked(*item.row)) return;
  if (IsPicked(*item.row))
    Drop(*item.row);
  else if (Owned(*item.row) > 0)
    selectedBoosters.push_back(*item.row);
  else
    return OfferMore(*item.row);
  UpdateView();
}

void BoosterPicker::ExplainLock(const Item& item) {
  // UnlockLevel is one below the level that the player reads: 4 gives "Unlocks at level 5".
  const std::string text = Utilities::InReadingOrder({outside->translate("unlock_at_game_level", "Unlocks at level"),
                                                      " ", std::to_string(BoosterData::UnlockLevel(*item.row) + 1)});
  constexpr Vector2 above{0, 1.1f};
  Tooltips().ShowTooltip("", text, item.object->Position() + above, TooltipArrow::BOTTOM, 350, 0.5f, 4,
                         TooltipTheme::Black);
}

void BoosterPicker::OfferMore(const BoosterDataRow& row) {
  // The window gets UpdateView as its callback, which redraws but picks nothing. A booster gained
  // there still needs a tap to come along.
  Windows().ShowWindow("Decor/WBuyBoosters", BuyBoosterData{row, {this, &BoosterPicker::UpdateView}});
}

// --- What is free for a time

void BoosterPicker::UpdateCooldown() {
  for (Item& item : items) {
    const double left = SecondsFree(*item.row);
    // This runs each second, and the check keeps the same row from being added again.
    if (left > 0 && !IsPicked(*item.row)) selectedBoosters.push_back(*item.row);
    // Here isInfinite still holds the state of the last tick, so this drops a booster just when
    // its free time ends and leaves alone what the player picked from their own. Setting the flag
    // first would make the condition impossible.
    if (left <= 0 && item.isInfinite) Drop(*item.row);
    item.isInfinite = left > 0;
    if (item.isInfinite)
      item.object->FindBelow("Time Left")->Get<Text>()->SetText(CooldownManager::GetCooldownTextFromTimeLeft(left));
  }
  UpdateView();
  // Without a free item there is no time left to show, so the timer ends itself.
  if (std::ranges::none_of(items, [](const Item& item) { return item.isInfinite; })) cooldown.Kill();
}

// --- The next level

void BoosterPicker::TakeAlong() const {
  LevelData& level = *LevelData::Instance();
  // Takes the place of the former list, so calling this again adds nothing twice.
  level.usedBoosterID = selectedBoosters;
  level.ownBoosters.clear();
  // With a free bomb and an owned drill picked, usedBoosterID gets both rows and ownBoosters only
  // the drill.
  for (const Item& item : items)
    if (!item.isInfinite && IsPicked(*item.row)) level.ownBoosters.push_back(*item.row);
}
