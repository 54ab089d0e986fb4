/*
 * Shows another player's profile in a window whose contents stay transparent until the player's
 * record has come. Open() turns away the player's own id and a feature that is switched off.
 * InitWithData() keeps what the opener knew, starts the fetch and sets a time limit; from then on
 * each change of the record runs OnDataChanged(), which fills the rows anew. Only its first run
 * fades the contents in and asks for the team.
 */
#include "social/friends/WProfile.h"

#include "backend/cloud/BackendManager.h"
#include "backend/config/GameConfig.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "freedecor/FreeDecorVisit.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"
#include "social/friends/UserData.h"
#include "social/teams/TeamItem.h"
#include "social/teams/TeamManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<WProfile>;

namespace {

constexpr const char* unknown = "-";

// Records hold only the day.
std::string DaysSince(DateTime day) {
  const int days = Days::Since(day);
  // An unset day gives an empty text, and for that ShowFact() hides the row.
  if (day.IsUnset()) return {};
  if (days <= 0) return outside->translate("today", "today");
  if (days == 1) return outside->translate("yesterday", "yesterday");
  // With the fallback texts 3 days become "3d" and then "3d ago". The count goes into a text of
  // its own first, so that a language can place it freely within the other.
  const std::string count = Utilities::Replace(outside->translate("cooldown_d", "(x)d"), "(x)", std::to_string(days));
  return Utilities::Replace(outside->translate("ago", "{0} ago"), "{0}", count);
}

std::string RoomName(int room) {
  const ClientRoomDataRow* row = ClientRoomData::Instance().Find(room);
  // A room that the table doesn't have shows as a dash. That isn't empty, so unlike an unset day
  // it keeps its row.
  return row ? row->ShownName() : unknown;
}

}  // namespace

bool WProfile::OffersVisits() { return Core::Instance()->gameConfig->GetSessionConfig().enableVisitDecor; }

WProfile* WProfile::Open(const WProfileData& player) {
  if (player.userId == BackendManager::TryGetBackendUserId() || !OffersVisits()) return nullptr;
  return Windows().ShowWindow("Decor/WProfile", player)->Get<WProfile>();
}

void WProfile::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("playerName", playerName)("picture", picture)("league", league)("medals", medals)("facts", facts)("visitButton",
                                                                                                      visitButton);
  f("content", content)("spinner", spinner)("team", team);
}

// Its contents fade in once they have come.
void WProfile::InitWithData(const std::any& given) {
  // Copies the data, so the opener needn't keep it. Anything but a WProfileData in here throws
  // std::bad_any_cast.
  data = std::any_cast<const WProfileData&>(given);
  ShowName(data.playerName.empty() ? unknown : data.playerName);
  content->alpha = 0;
  player = std::make_shared<UserData>(data.userId);
  // Listens before it asks, so that no change is missed, however soon the answer comes.
  player->DataChanged.Add(this, &WProfile::OnDataChanged);
  player->FetchData({this, [this] { player->FetchSocialPicture(); }});
  // The first run of OnDataChanged() sets isShown. If that hasn't happened when this delay ends,
  // the window closes instead of waiting on.
  After(this, 10, [this] {
    if (!isShown) CloseForNoData();
  }).RealTime();
}

void WProfile::ShowName(const std::string& name) { playerName->SetText(Utilities::TryFixArabicText(name)); }

// Into the room that the player has made.
void WProfile::OnButtonClick(std::string_view name) {
  if (name != "regular") return;
  const PublicData& known = player->PlayerPublicData();
  Windows().CloseAllWindow();
  DecorSceneController::Find()->visit->Show({.userId = data.userId,
                                             .playerName = known.playerName,
                                             .profileFaceName = known.profileFaceName,
                                             .socialId = known.socialId});
}

// --- What is known of the player

void WProfile::OnDataChanged(const UserData& read) {
  const PublicData& known = read.PlayerPublicData();
  // The opener's name wins over the one in the record, which only fills the gap when none was
  // given. The level below follows the same rule.
  if (data.playerName.empty()) ShowName(known.playerName);
  // The picture may come later than the record. Until then the sprite that is in place stays.
  if (read.profileFaceSprite) picture->sprite = read.profileFaceSprite;
  ShowLeague(known.currentLeague);
  ShowMedals(read);
  ShowFact("Level", outside->translate("level", "Level"),
           data.playerLevel.empty() ? std::to_string(known.currentLevelPlayed) : data.playerLevel);
  ShowFact("Room", outside->translate("current_room", "Current room"), RoomName(known.currentRoom));
  ShowFact("Since", outside->translate("played_since", "Joined"), DaysSince(known.firstDayPlayed));
  ShowFact("Login", outside->translate("last_login", "Last seen"), DaysSince(known.lastTimePlayed));
  // OnButtonClick() uses the home scene without asking whether it's there, so the button must stay
  // hidden where there is none.
  visitButton->SetActive(known.hasUploadedFreeDecor && DecorSceneController::Find());
  // A later change refreshes everything above, but neither fades in again nor asks for the team a
  // second time.
  if (std::exchange(isShown, true)) return;
  spinner->SetActive(false);
  TweenAlpha(content->object, 1, 0.5f).RealTime();
  if (TeamManager::IsOn() && !known.teamId.empty()) FetchTeam(known.teamId);
}

// The window grows downwards for it.
void WProfile::FetchTeam(const std::string& id) {
  // The callback holds its own copy of the id, since the reference may be gone by the time the
  // answer comes.
  BackendManager::FetchData<TeamInfo>("team/info/" + id, {this, [this, id](TeamInfo info, const Failure& failure) {
                                                            // The team is an extra: after a failure, or for a
                                                            // team without a name, the window stays as it is and
                                                            // keeps its size.
                                                            if (failure || info.name.empty()) return;
                                                            info.teamId = id;
                                                            team->object->SetActive(true);
                                                            team->Show(info);
                                                            constexpr Vector2 withTeam{1300, 900};
                                                            object->Rect()->SetSize(withTeam);
                                                          }});
}

void WProfile::ShowLeague(const std::string& name) {
  // The name "Gold" asks for the sprite "league_gold". Without a name, or if no sprite comes back,
  // the badge is hidden.
  const Sprite* badge = name.empty() ? nullptr : Core::Instance()->WindowSprite("league_" + Utilities::ToLower(name));
  league->object->SetActive(badge);
  league->sprite = badge;
}

void WProfile::ShowMedals(const UserData& read) {
  const auto& counts = read.PlayerPublicData().tournamentWinningCounts;
  const std::vector<SceneObject*>& each = medals->Children();
  // Counts go to the children by position. With three children, two counts hide the whole line,
  // while of four the last is ignored. The loop below runs only if the line is active, which keeps
  // its index within the counts.
  medals->SetActive(counts && counts->size() >= each.size());
  for (std::size_t i = 0; medals->IsActive() && i < each.size(); ++i)
    each[i]->GetBelow<Text>()->SetText("x" + std::to_string((*counts)[i]));
}

// A row without a value isn't there.
void WProfile::ShowFact(std::string_view row, const std::string& label, const std::string& value) {
  // The row has to be the name of a child of facts, with a Label and a Value below it.
  SceneObject& line = *facts->Find(row);
  line.SetActive(!value.empty());
  Text &name = *line.Find("Label")->Get<Text>(), &fact = *line.Find("Value")->Get<Text>();
  if (Utilities::IsCurrentLanguageArabic()) fact.align = Text::Align::Left;  // the end of the row
  SetText(name, Utilities::InReadingOrder({label, ":"}));
  fact.SetText(value);
}
