/*
 * Lists the contest's wishes as rows in a drawer, each with its progress, and offers the submit
 * button once all are met. Twice a second the counts are taken anew and compared with those last
 * drawn, so rows are rebuilt only when something has changed. A click on a row opens the shop
 * filtered for that wish, and the other buttons submit the room or slide the drawer.
 */
#include "freedecor/contest/VotingRequirementController.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorItemsController.h"
#include "freedecor/FreeDecorSceneController.h"
#include "freedecor/WFreeDecorShop.h"
#include "freedecor/contest/VotingService.h"
#include "shell/language/LocalizationTable.h"
#include "shell/language/RightToLeft.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<VotingRequirementController>;

void VotingRequirementController::Describe(Fields& f) {
  f("itemTemplate", itemTemplate)("submitButton", submitButton)("drawer", drawer)("arrow", arrow);
  f.Operation<&VotingRequirementController::OnButtonClick>("OnButtonClick", this);
}

void VotingRequirementController::OnFirstFrame() {
  // Rows hold translated text, which a comparison of counts wouldn't notice changing, so a new
  // language redraws them directly.
  LocalizationTable::Instance()->changed.Add(this, &VotingRequirementController::UpdateVotingRequirements);
  UpdateVotingRequirements();
  Repeat(this, 0.5f, 0.5f, [this] { Refresh(); }).RealTime();
}

void VotingRequirementController::Refresh() {
  if (Counts() != shown) UpdateVotingRequirements();
}

// --- Counting

int VotingRequirementController::CountMatching(const VotingRequirement& wish) {
  // Counts pieces standing in the current room only. Each wish is counted on its own, so one red
  // sofa can serve both a wish for a sofa and a wish for something red.
  const PlayerData& player = SaveManager::playerData();
  return static_cast<int>(std::ranges::count_if(player.privateData.freeDecorSaveDatas, [&](const auto& piece) {
    if (!piece.hasPlaced || piece.freeDecorRoom != player.publicData.currentRoomFreeDecor) return false;
    // The part before the first underscore names the kind of piece: "sofa12_3" is looked up as
    // "sofa12". Pieces without a data row don't count.
    const FreeDecorDataRow* row = FreeDecorData::Instance()->Find(Utilities::Split(piece.uniqueId, "_")[0]);
    return row && wish.IsMetBy(*row);
  }));
}

std::vector<int> VotingRequirementController::Counts() {
  // Today's submissions come first because they decide on the submit button too; without them, a
  // submission would not trigger a redraw.
  std::vector<int> counts{SaveManager::privateData().submissionCountToday};
  if (const VotingSetting* contest = VotingService::Instance()->Own())
    for (const VotingRequirement& wish : contest->requirements) counts.push_back(CountMatching(wish));
  return counts;
}

bool VotingRequirementController::IsAllRequirementComplete() {
  const VotingSetting* contest = VotingService::Instance()->Own();
  // A contest without wishes counts as complete, but no contest at all does not.
  return contest && std::ranges::all_of(contest->requirements, [](const VotingRequirement& wish) {
           return CountMatching(wish) >= wish.count;
         });
}

// --- What is seen

namespace {

// "Colour: Red". Category and type always stand there.
std::string LinesOf(const VotingRequirement& wish) {
  struct Line {
    const char* key;
    const std::string& value;
    bool isAlways = false;
  };
  std::string lines;
  for (const Line& line : {Line{"category", wish.category, true}, Line{"type", wish.type, true},
                           Line{"color", wish.color}, Line{"style", wish.style}, Line{"material", wish.material}}) {
    const bool isAny = line.value.empty() || Utilities::ToLower(line.value) == "any";
    // Open wishes for colour, style or material are left out, while category and type then read
    // "Any".
    if (isAny && !line.isAlways) continue;
    const std::string value = isAny ? outside->translate("any", "Any")
                              : line.key == std::string("category")
                                  ? outside->translate(line.value, line.value)
                                  : outside->translate(line.key + ("_" + line.value), line.value);
    const std::string label = "<color=#745088>" + outside->translate(line.key, line.key) + "</color>";
    lines += (lines.empty() ? "" : "\n") + Utilities::InReadingOrder({label, ":", " ", value});
  }
  return lines;
}

}  // namespace

void VotingRequirementController::UpdateVotingRequirements() {
  const VotingSetting* contest = VotingService::Instance()->Own();
  if (!contest) return;
  // Remembered before drawing, so that the next Refresh compares against what these rows show.
  shown = Counts();
  FillRows(*itemTemplate, contest->requirements, [this, contest](SceneObject& row, const VotingRequirement& wish) {
    row.name = "Requirement " + std::to_string(&wish - contest->requirements.data());
    const int matching = CountMatching(wish);
    const bool isMet = matching >= wish.count;
    row.Find("Plate")->Get<Image>()->sprite = Sprite::Find(isMet ? "done_plate" : "inset");
    auto* mark = row.Find("Mark")->Get<Image>();
    mark->sprite = Sprite::Find(isMet ? "tick_badge" : "radio_button");
    mark->color = isMet ? Color() : Color::Parse("#FFD21F", {});
    // Capped at the goal: five pieces for a wish of three read "3/3".
    row.Find("Count")->Get<Text>()->SetText(std::to_string(std::min(matching, wish.count)) + "/" +
                                            std::to_string(wish.count));
    auto* lines = row.Find("Lines")->Get<Text>();
    lines->SetText(LinesOf(wish));
    if (Utilities::IsCurrentLanguageArabic()) lines->align = Text::Align::Right;
    // The wish is copied into the handler, since the click comes long after this call and the
    // contest's list may have changed by then.
    row.Get<Button>()->clicked.Add(this, [wish] { OpenShop(wish); });
  });
  // Rows share the button's parent list, so it is moved behind them after each filling.
  submitButton->PutLast();
  submitButton->SetActive(IsAllRequirementComplete() && SaveManager::privateData().submissionCountToday <= 0);
}

void VotingRequirementController::OpenShop(const VotingRequirement& wish) {
  DecorSceneController* home = DecorSceneController::Find();
  // While a piece is selected in the editor, the click does nothing.
  if (!home || home->freeDecorSceneController->DecorItemSelected()) return;
  // The filter has to be set before the shop is opened on it.
  home->freeDecorSceneController->filterSaveData =
      WFreeDecorShop::ChoiceFor(wish.category, {wish.color, wish.material, wish.style, wish.type});
  home->freeDecorSceneController->OnButtonClick("shop_inventory");
}

void VotingRequirementController::OnButtonClick(std::string_view name) {
  // Any name other than "submit" slides the drawer.
  if (name == "submit") return DecorSceneController::Find()->freeDecorSceneController->SubmitVisitFreeDecor();
  constexpr float seconds = 0.5f;
  isOut = !isOut;
  // The drawer's own offset is added so that it leaves completely: 400 wide and 20 from the edge,
  // it goes to -420. The current position isn't used, so a click in mid-slide still ends at the
  // right place.
  const float width = drawer->Rect()->Size().x + object->Rect()->anchoredPosition.x;
  // Its place when in must be exactly 0, because ContestRoom hides the buttons behind it only at
  // that value. They reappear as soon as it starts to move out.
  TweenAnchoredX(drawer, isOut ? -width : 0, seconds).Ease(Ease::OutSine).RealTime();
  constexpr float within = -30, besideButtons = 150;  // of the home, which come to light behind the drawer
  TweenAnchoredX(arrow->Parent(), isOut ? besideButtons : within, seconds).Ease(Ease::OutSine).RealTime();
  // Mirrored while the drawer is out, so the arrow points the other way.
  arrow->SetLocalScale({isOut ? -1.f : 1.f, 1});
}
