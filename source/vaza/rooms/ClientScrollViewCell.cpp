/*
 * Draws one card in the list of rooms and keeps it up to date. UpdateContent takes a row, moves
 * the card from the old room's download to the new one's and finds the state; Show turns that
 * state into texts, pictures, bar and buttons. Later changes come from the download's reports and
 * from a timer that runs each second while a time left is shown. clientData decides which widgets,
 * download and counts are used, so it has to be set first. Showing a room can also change the
 * save: one outside free decoration that can be entered is marked as unlocked.
 */
#include "vaza/rooms/ClientScrollViewCell.h"

#include <algorithm>
#include <cmath>

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/seasonal/SeasonalManager.h"
#include "foundation/DataTexts.h"
#include "foundation/ObjectUtilities.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorSceneController.h"
#include "freedecor/contest/VotingService.h"
#include "freedecor/contest/WVotingResult.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/AudioManager.h"
#include "shell/language/RightToLeft.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/rooms/ClientRoomData.h"
#include "vaza/rooms/ClientScrollViewController.h"
#include "vaza/rooms/RoomUtilities.h"

template struct Registered<ClientScrollViewCell>;

void ClientScrollViewCell::Describe(Fields& f) {
  f("roomBG", roomBG)("clientImage", clientImage)("roomName", roomName)("titleBG", titleBG)("titleBGExt", titleBGExt);
  f("desc", desc)("regularWidgets", regularWidgets)("seasonalWidgets", seasonalWidgets);
  f("prize", prize)("unlockEffect", unlockEffect);
  f.Operation<&ClientScrollViewCell::OnButtonClick>("OnButtonClick", this);
}

// Others listen to the same downloads.
void ClientScrollViewCell::OnDestroy() {
  if (Event<int, float>* download = Download()) download->Remove(this);
}

// Rooms of free decoration count by themselves, and share one download.
Event<int, float>* ClientScrollViewCell::Download() const {
  if (clientData.RoomType == RoomType::FREE_DECOR) {
    FreeDecorData* catalogue = FreeDecorData::Instance();
    return catalogue ? &catalogue->FreeDecorBundleDownload : nullptr;
  }
  ClientRoomDataRow* row = ClientRoomData::Instance().Find(clientData.RoomIdx);
  return row ? &row->DecorDataBundleDownload : nullptr;
}

void ClientScrollViewCell::OnClick(const PointerEvent&) {
  AudioManager::PlayEffect("button_click");
  object->GetAbove<ClientScrollViewController>()->OnPressedCell(*this);
}

// Nothing poses while it is hidden.
void ClientScrollViewCell::OnEnable() { UpdatePosition(distance); }

void ClientScrollViewCell::UpdatePosition(float newDistance) {
  constexpr float farthest = 3;
  // Stored before the card is switched on, since OnEnable poses the card with this value.
  distance = newDistance;
  object->SetActive(std::abs(distance) < farthest);
  auto* poses = object->Get<ClipPlayer>();
  if (!object->IsActive() || !poses->Play("ClientSVAnim")) return;
  // The clip stands still and serves as a table of poses; the card's place in the list picks the
  // moment.
  poses->speed = 0;
  // The middle card, at distance 0, takes the pose at 3 seconds, and one at -2 that at 1 second.
  // Hidden cards would fall at 0 or before, or at 6 or beyond.
  poses->time = distance + farthest;  // a second for each card
  poses->ApplyPose();
}

void ClientScrollViewCell::PlayUnlock(float speed) {
  unlockEffect->SetActive(true);
  auto* player = unlockEffect->Get<ClipPlayer>();
  // A repeated call changes only the speed and lets the running clip go on from where it is.
  if (!player->IsPlaying()) player->Play("UnlockNewClientAnim");
  player->speed = speed;
}

// --- What state the room is in

// A finished room of a season stays open when the season is over.
bool ClientScrollViewCell::IsOpen() const {
  // Rooms of other kinds, free decoration included, depend on their requirements alone.
  if (clientData.RoomType != RoomType::SEASONAL) return clientData.IsRequirementMet();
  return (clientData.IsRequirementMet() && Season().isActive()) ||
         Utilities::CheckDecorCategoryComplete(clientData.RoomIdx);
}

ClientScrollViewCell::State ClientScrollViewCell::FindState() const {
  const int room = clientData.RoomIdx;
  // Comes first because -1 is no room that the later checks could look up.
  if (room == -1) return State::Placeholder;
  if (clientData.RoomType == RoomType::FREE_DECOR && room > 0 && !Contest()) return State::ComingSoon;  // the next one
  // Free decoration is settled before the dialogues and the art are asked, because its numbers
  // would be taken there for those of ordinary rooms.
  if (clientData.RoomType == RoomType::FREE_DECOR)
    return !IsOpen() ? State::Locked : FreeDecorData::Instance()->IsRoomThere(room) ? State::Enter : State::Download;
  if (!DialogueEventData::Instance().IsTold(room)) return State::ComingSoon;
  if (!IsOpen()) return State::Locked;
  using Utilities::RoomArt;
  // Only an open room gets this far, so a download or an update isn't offered for a locked one.
  const RoomArt art = Utilities::GetRoomArt(room);
  return art == RoomArt::Absent ? State::Download : art == RoomArt::OutOfDate ? State::Update : State::Enter;
}

// The first card that finds the room open notes it for good.
void ClientScrollViewCell::Unlock() {
  std::vector<bool>& unlocked = SaveManager::publicData().roomUnlocked;
  // Grows the list and never cuts it: with 3 entries, room 5 makes it 6, and rooms 3 and 4 stay
  // locked.
  unlocked.resize(std::max<std::size_t>(unlocked.size(), clientData.RoomIdx + 1));
  // Keeps the save, the log event and the loyalty action to one time for a room, however often its
  // card is drawn.
  if (unlocked[clientData.RoomIdx]) return;
  unlocked[clientData.RoomIdx] = true;
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Room Start", {{"Room", std::to_string(clientData.RoomIdx)}});
  LoyaltyFunctions::TrackAction("ROOM_UNLOCKED", {{"name", clientData.ReportName()}});
}

// None for other rooms.
const VotingSetting* ClientScrollViewCell::Contest() const {
  const bool isContest = clientData.RoomType == RoomType::FREE_DECOR && clientData.RoomIdx > 0;
  return isContest ? VotingService::Instance()->Visible() : nullptr;
}

// Rooms that belong to no visible contest have the phase NOT_AVAILABLE, so callers can compare
// phases without asking for a contest first.
Phase ClientScrollViewCell::ContestPhase() const { return Contest() ? Contest()->PhaseNow() : Phase::NOT_AVAILABLE; }

// A contest's room can be entered as long as designs are taken.
bool ClientScrollViewCell::IsOtherPhase() const { return Contest() && ContestPhase() != Phase::SUBMISSION; }

// --- What is seen

SceneObject& ClientScrollViewCell::Widget(std::string_view name) const {
  // Free decoration and its contests share the widgets of the seasonal rooms. Names looked up here
  // have to exist in both sets.
  const bool isRegular = clientData.RoomType == RoomType::REGULAR;
  return *(isRegular ? regularWidgets : seasonalWidgets)->Find(name);
}
void ClientScrollViewCell::SetLabel(std::string_view widget, const std::string& text) const {
  Widget(widget).GetBelow<Text>(true)->SetText(text);
}
void ClientScrollViewCell::SetBar(const std::string& text, float share) const {
  Widget("Progress").SetActive(true);
  Widget("Progress").Get<Slider>()->SetValue(share);
  SetLabel("Progress", text);
}

void ClientScrollViewCell::UpdateContent(const ClientRoomDataRow& row) {
  // Must come before clientData changes, as Download finds the event through it. Afterwards the
  // old room's event would be out of reach and would go on calling this card.
  if (Event<int, float>* download = Download()) download->Remove(this);
  clientData = row;
  object->name = "Client Item " + std::to_string(row.RoomIdx);
  if (Event<int, float>* download = Download()) download->Add(this, &ClientScrollViewCell::OnDecorDataBundleDownload);
  const bool isRegular = row.RoomType == RoomType::REGULAR;
  regularWidgets->SetActive(isRegular);
  seasonalWidgets->SetActive(!isRegular);
  Show(FindState());
  // The row handed in may be a copy, so the running download is looked up in the table itself.
  // Show comes before this, since it would take the grey off the button and overwrite the
  // download's bar.
  const ClientRoomDataRow* room = ClientRoomData::Instance().Find(row.RoomIdx);
  if (row.RoomType != RoomType::FREE_DECOR && room && room->IsDownloadingDecorAsset)
    OnDecorDataBundleDownload(row.RoomIdx, 0);  // the list was closed meanwhile
}

void ClientScrollViewCell::Show(State newState) {
  state = newState;
  // State and phase are remembered together, because FollowTime compares both to see whether the
  // card is out of date.
  phase = ContestPhase();
  ShowPictures();
  const bool isKnown = state != State::Placeholder && state != State::ComingSoon;
  roomName->SetText(isKnown ? clientData.ShownName() : outside->translate("coming_soon", "Coming soon"));
  desc->object->SetActive(state != State::Placeholder);
  // Room 4 gives the key "room_desc_4" and a contest's room 1 "free_decor_desc_1". While that
  // contest takes no designs, it is "free_decor_desc_closed".
  const std::string description = (clientData.RoomType == RoomType::FREE_DECOR ? "free_decor_desc_" : "room_desc_") +
                                  (IsOtherPhase() ? "closed" : std::to_string(clientData.RoomIdx));
  desc->SetText(outside->translate(description, clientData.Desc));
  Utilities::CheckArabicMultiline(desc);
  SetLabel("Client Name",
           outside->translate("name_" + Utilities::ToLower(clientData.ClientName), clientData.ClientName));
  Widget("Client Name").SetActive(state != State::Placeholder);

  struct Button {
    const char* key;
    const char* text;
  };
  // Voting goes before the state: in that phase the button says "Vote" even if the room would
  // still have to be downloaded.
  const bool isVote = phase == Phase::VOTING;
  const Button button = isVote                     ? Button{"voting_title", "Vote"}
                        : state == State::Download ? Button{"download", "Download"}
                        : state == State::Update   ? Button{"update", "Update"}
                                                   : Button{"enter", "Enter"};
  const bool isLocked = !isKnown || state == State::Locked;
  SetLabel("Enter", outside->translate(button.key, button.text));
  // An earlier report of a download may have left the button grey.
  Utilities::RemoveGrayScaleToAllChild(&Widget("Enter"));
  Widget("Enter").SetActive(!isLocked);
  Widget("Lock").SetActive(isLocked && state != State::Placeholder);  // its picture has one
  if (isLocked)
    SetBar(outside->translate("locked", "Locked"), 0);
  else
    ShowProgress();
  ShowPrizes();
  ShowTimeLeft();
}

void ClientScrollViewCell::ShowPictures() {
  const ClientRoomData& rooms = ClientRoomData::Instance();
  const std::string number = std::to_string(clientData.RoomIdx);
  const bool isOwn = clientData.RoomType == RoomType::FREE_DECOR;
  // The prefix keeps the two countings apart: room 1 of free decoration and ordinary room 1 have
  // different backgrounds. Without a picture of its own, a room gets the default one.
  const Sprite* room = rooms.ClientSprite((isOwn ? "free_decor_client_bg_" : "client_bg_") + number);
  roomBG->sprite = room ? room : rooms.ClientSprite("room_default");
  roomBG->grey = state == State::ComingSoon ? 1.f : 0.f;
  clientImage->sprite = rooms.ClientSprite(clientData.ClientSprite);
  clientImage->object->SetActive(clientImage->sprite != nullptr);
  // A missing title picture leaves the sprite that is there, whereas a missing extension is
  // hidden.
  if (const Sprite* title = rooms.ClientSprite("client_title_bar_" + number)) titleBG->sprite = title;
  titleBGExt->sprite = rooms.ClientSprite("client_title_bar_ext_" + number);
  titleBGExt->object->SetActive(titleBGExt->sprite != nullptr);
}

void ClientScrollViewCell::ShowPieces() {
  Widget("Progress").SetActive(state == State::Enter);
  if (state != State::Enter) return;
  const int placed = FreeDecorData::CountPlaced(clientData.RoomIdx);
  constexpr int most = FreeDecorSceneController::MAX_FREE_DECOR_ITEM;
  // The count is made a float before the division, which would otherwise give 0 for anything less
  // than a full room.
  SetBar(std::to_string(placed) + "/" + std::to_string(most), static_cast<float>(placed) / most);
}

// The two best of a contest, with the stars that they take.
void ClientScrollViewCell::ShowPrizes() {
  constexpr std::size_t most = 2;
  std::vector<VotingReward> prizes;
  if (Contest()) prizes = Contest()->votingRewards;
  // Three prizes are cut to two, and one stays one. Without a contest the list is empty.
  prizes.resize(std::min(prizes.size(), most));
  FillRows(*prize, prizes, &WVotingResult::ShowPrize);
}

// Kinds of furniture that are there and, once none is missing, looks that were bought.
void ClientScrollViewCell::ShowProgress() {
  if (clientData.RoomType == RoomType::FREE_DECOR) return ShowPieces();
  const int room = clientData.RoomIdx;
  // Has to come before the flags are read, so that a room that has just opened shows its bar the
  // first time.
  if (state == State::Enter) Unlock();
  const std::vector<bool>& unlocked = SaveManager::publicData().roomUnlocked;
  // A room that was open before keeps its bar while it needs a download or an update. One that was
  // never unlocked has none.
  const bool isShown = room < std::ssize(unlocked) && unlocked[room];
  Widget("Progress").SetActive(isShown);
  if (!isShown) return;
  const DecorManager& rules = FurnitureRules();
  const bool isComplete = rules.IsAllDecorCategoryBought(room);
  // With 7 of 10 kinds the bar reads "7/10" and stands at 0.7. When the tenth is bought it starts
  // to count looks, for example "12/30" at 0.4.
  const int has = isComplete ? rules.GetBoughtDecorCount(room) : rules.GetCategoryDecorBoughtCount(room);
  const int all = isComplete ? rules.GetVariantsForSale(room) : rules.GetTotalCategoryInRoom(room);
  const std::string word =
      isComplete ? outside->translate("total", "Total") : outside->translate("complete", "Complete");
  SetBar(Utilities::WithValue(word, std::to_string(has) + "/" + std::to_string(all)),
         all > 0 ? static_cast<float>(has) / static_cast<float>(all) : 0);
}

void ClientScrollViewCell::ShowTimeLeft() {
  SceneObject* label = seasonalWidgets->Find("Time Left");
  const VotingSetting* contest = Contest();
  const SeasonalManager& season = Season();
  // A contest counts down to its next phase, other rooms to the end of the season.
  const double seconds = contest ? contest->NextPhase() - outside->now() : season.TimeLeft();
  // Without the server's time nothing is counted down. Of the ordinary rooms, just that of the
  // current season has a label.
  const bool isRunning =
      outside->isServerTimeKnown() && (contest || (clientData.RoomType != RoomType::FREE_DECOR &&
                                                   clientData.RoomIdx == Utilities::GetCurrentSeasonalRoomIdx()));
  label->SetActive(isRunning && seconds > 0);
  if (!label->IsActive()) return;
  label->GetBelow<Text>()->SetText(contest ? contest->TimeLeft() : season.CountdownText());
  // Show and the timer both lead here; without this, each call would add one more timer to the
  // label.
  Tweens::Kill(label);
  // One tick starts the next through FollowTime. The chain ends when the label is hidden, as the
  // method then returns before this.
  After(label, 1, [cell = Ref<ClientScrollViewCell>(this)] { cell->FollowTime(); }).RealTime();
}

// The season or the contest's phase may end while the list is open.
void ClientScrollViewCell::FollowTime() {
  const State newState = FindState();
  // While nothing has changed, only the time is written anew. A full Show each second would also
  // overwrite the bar of a running download.
  const bool isSame = newState == state && ContestPhase() == phase;
  isSame ? ShowTimeLeft() : Show(newState);
}

// --- Downloads

void ClientScrollViewCell::OnDecorDataBundleDownload(int roomIdx, float progress) {
  // One download may be what two rooms of free decoration waited for.
  const bool isShared = clientData.RoomType == RoomType::FREE_DECOR && progress >= 1;
  // Progress concerns the card of the room that is named; the end of a shared download concerns
  // the other cards of free decoration too.
  if (roomIdx != clientData.RoomIdx && !isShared) return;
  // A failure ends with 1 as well, so the state is found anew instead of taken for Enter: a room
  // whose art is still absent offers its download again.
  if (progress >= 1) return Show(FindState());
  Utilities::AddGrayScaleToAllChild(&Widget("Enter"));
  // Cut, not rounded: 0.996 shows 99%, so 100% isn't promised before the end.
  const std::string percent = std::to_string(static_cast<int>(progress * 100)) + "%";
  SetBar(Utilities::InReadingOrder({outside->translate("downloading", "Downloading"), " ", percent}), progress);
}
