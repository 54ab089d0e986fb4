// How the room is shown to others: as a place to visit, or as a design in its contest.

#include <optional>

#include "backend/cloud/BackendManager.h"
#include "backend/config/GameConfig.h"
#include "backend/config/SessionConfig.h"
#include "backend/http/WebRequestManager.h"
#include "economy/currencies/GemsManager.h"
#include "engine/CanvasGroup.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Reply.h"
#include "engine/Vault.h"
#include "foundation/DataTexts.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "freedecor/FreeDecorSceneController.h"
#include "freedecor/contest/ContestEntry.h"
#include "freedecor/contest/VotingRequirementController.h"
#include "freedecor/contest/VotingService.h"
#include "freedecor/contest/WVotingRewards.h"
#include "services/Screenshot.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

namespace {

int LeastPieces() { return Core::Instance()->gameConfig->GetSessionConfig().minDecorToSubmit; }

}  // namespace

double FreeDecorSceneController::SecondsUntilSubmit() const {
  constexpr double pause = 15 * 60;
  // Falls below zero once the pause is over, so callers should test for more than 0. Five minutes
  // after an upload, 900 - 300 = 600 seconds are left.
  return roomIdx > 0 ? 0 : SaveManager::playerData().freeDecorVisitUploadTime.AddSeconds(pause) - outside->now();
}

bool FreeDecorSceneController::IsFurnished() const {
  // A least number of 0 would make an empty room count as furnished, so it is answered with no.
  return LeastPieces() > 0 && FreeDecorData::CountPlaced(roomIdx) >= LeastPieces();
}

void FreeDecorSceneController::SubmitVisitFreeDecor() {
  // These two cases end without a message; the ones below tell the player what is lacking. The
  // requirements are checked for contests alone.
  if (!SaveManager::privateData().isFreeDecorRoom || SecondsUntilSubmit() > 0) return;
  if (const int least = LeastPieces(); FreeDecorData::CountPlaced(roomIdx) < least) {
    const std::string sorry =
        outside->translate("min_decor_submit", "Place at least {0} pieces, then others can see your room!");
    Windows().ShowInfo({.message = Utilities::Replace(sorry, "{0}", std::to_string(least))});
  } else if (roomIdx > 0 && !VotingRequirementController::IsAllRequirementComplete()) {
    Windows().ShowInfo({.message = outside->translate("submit_design_reminder",
                                                      "Please complete requirements to submit your design!")});
  } else {
    StartRoutine(Submit());
  }
}

// Without the interface. What was drawn last stays on the screen meanwhile.
Routine<> FreeDecorSceneController::Submit() {
  auto* interface = decorSceneController->uiCanvasRT->GetOrAdd<CanvasGroup>();
  // Transparent rather than inactive, and set before the wait, so that the frame to be
  // photographed is drawn without the interface.
  interface->alpha = 0;
  co_await EndOfFrame();
  const Reply<std::string> photo;
  Screenshot::PhotographRoom(photo.To(this));
  interface->alpha = 1;
  // Opened after the photograph was requested, or the loading window could be in it.
  const Ref<WLoading> loading = Windows().ShowLoading(outside->translate("loading_txt", "LOADING..."));
  // The time is taken before the upload, so OnDesignSubmitted can tell whether a new day began on
  // the way. The loading window may be gone when the answer comes, hence the check.
  const Callback<bool> onKnown{this, [this, loading, begin = outside->now()](bool hasArrived) {
                                 if (loading) loading->CloseWindow();
                                 if (!hasArrived) return OnSubmitFailed();
                                 roomIdx > 0 ? OnDesignSubmitted(begin) : OnVisitSubmitted();
                               }};
  // For the own room an error is the final answer. For a contest it isn't: the design may have
  // arrived though the response was lost, so ContestEntry::FindSent decides what onKnown hears.
  const OnResponse<> onDone{this, [this, onKnown](std::optional<WebRequestError> error, auto) {
                              if (!error || roomIdx == 0) return onKnown(!error);
                              ContestEntry::FindSent(onKnown);
                            }};
  // Noted before the save below starts, so that the save can carry the note.
  if (roomIdx > 0) ContestEntry::NoteSending();
  const Reply<bool> isNoted;
  SaveManager::SaveGameAndTell(isNoted.To(this));
  // The upload waits for both replies: the photo is read in the next line, and the save has to
  // have answered before anything is sent.
  co_await Until([=] { return photo() && isNoted(); });
  const std::string player = BackendManager::TryGetBackendUserId(), picture = Vault::ToBase64(*photo);
  // Goes through onDone like a failed request, so the loading window is closed in the same way and
  // a contest is still asked whether a design arrived.
  if (player.empty() || picture.empty())
    onDone(WebRequestError{500, "there is nobody, or no picture"}, {});
  else if (roomIdx > 0)
    WebRequestManager::UploadSubmitVotingImage(picture, player, SaveManager::privateData().currentVotingId, onDone);
  else
    WebRequestManager::UploadVisitFreeDecorImage(picture, player, onDone);
}

// The cloud takes no design that comes a second too late, and home needn't tell that again.
void FreeDecorSceneController::OnSubmitFailed() {
  const VotingSetting* contest = VotingService::Instance()->Own();
  // A player without a contest of their own, or one whose contest still takes designs, gets the
  // offer to retry below. After the submission phase a retry would be pointless, so none is
  // offered.
  if (roomIdx > 0 && contest && contest->PhaseNow() != Phase::SUBMISSION) {
    SaveManager::playerData().hasShowStartVoting = true;
    SaveManager::SaveGame();
    return void(Windows().ShowInfo(
        {.title = outside->translate("design_contest", "Design contest"),
         .message = outside->translate("submission_too_late",
                                       "Designs are closed now.\nIt's too late for this one, but you can vote!")}));
  }
  Windows().ShowInfo({.title = outside->translate("dependency_failed", "Connection Fail"),
                      .message = outside->translate("dependency_failed_info", "Failed connecting to our server"),
                      .posButtonText = outside->translate("retry", "Retry"),
                      .negButtonText = outside->translate("close", "Close"),
                      .posAction = {this, [this] { StartRoutine(SubmitAgain()); }}});
}

// The question has to be gone from the picture.
Routine<> FreeDecorSceneController::SubmitAgain() {
  co_await While([] { return Windows().CurrentActiveWindow() != nullptr; });
  // Starts at Submit, not at SubmitVisitFreeDecor, so the checks aren't repeated. A new photograph
  // is made and the start time is taken anew.
  co_await Submit();
}

void FreeDecorSceneController::OnVisitSubmitted() {
  // Starts the pause that SecondsUntilSubmit counts. It is set on success, so a failed upload
  // costs the player no waiting.
  SaveManager::playerData().freeDecorVisitUploadTime = outside->now();
  SaveManager::publicData().hasUploadedFreeDecor = true;
  SaveManager::SaveGame();
  constexpr int leastForFeed = 10;
  // Counts the pieces standing in the scene. A room with 9 is uploaded for visits all the same but
  // isn't put forward for the feed.
  if (std::ssize(decorItemList) >= leastForFeed) {
    const std::string player = BackendManager::TryGetBackendUserId();
    const PublicData& profile = SaveManager::publicData();
    // The value is JSON text put together by hand, so the strings go through Json::Quote; a
    // quotation mark in a player's name would otherwise end the string early. The path holds the
    // player's id, so a later submission goes to the same entry.
    BackendManager::UpdateDataRaw(
        {{"dreamVazaFeed/feed_submission/" + player,
          "{\"facebookId\": " + Json::Quote(profile.socialId) + ", \"backendUserId\": " + Json::Quote(player) +
              ", \"playerName\": " + Json::Quote(profile.playerName) + "}"}});
  }
  WrapperClass::LogEvent("Submit Visit");
  Windows().ShowInfo({.title = outside->translate("my_room", "My room"),
                      .message = outside->translate("visit_submitted", "Now others can visit your room!")});
}

// Whoever votes on it sees the designer's name and face.
void FreeDecorSceneController::TellWhoDesigned() {
  // Runs on entering a contest room and again after a design was submitted, so a name or face
  // changed in between is sent too.
  const PublicData& profile = SaveManager::publicData();
  const std::string path = "freeDecor/players/" + BackendManager::TryGetBackendUserId();
  BackendManager::UpdateDataRaw({{path + "/playerName", Json::Quote(profile.playerName)},
                                 {path + "/facebookId", Json::Quote(profile.socialId)},
                                 {path + "/profileFaceName", Json::Quote(profile.profileFaceName)}});
}

// The present for the first design is paid already; the window only shows it. One that arrives after midnight was the
// day before's.
void FreeDecorSceneController::OnDesignSubmitted(DateTime begin) {
  const VotingSetting* contest = VotingService::Instance()->Own();
  // Without a contest of the player's own there is nothing to count or to thank for.
  if (!contest) return;
  const SaveManager::Together together;
  TellWhoDesigned();
  // A design sent at 23:59 and confirmed at 00:01 leaves today's count as it is.
  if (!Days::IsNewSince(begin)) ++SaveManager::privateData().submissionCountToday;
  const std::string gift = ContestEntry::CountDesign();
  WrapperClass::LogEvent("Submit Contest");
  const std::string thanks =
      contest->IsLastDay()
          ? outside->translate("contest_submit_last_day", "Thank you for your design!\nVoting begins tomorrow.")
          : outside->translate("contest_submit_information", "Thanks for your design!");
  Callback<> showGift;
  // An empty gift means there is none, and showGift stays empty. The name is captured as a copy,
  // because the window opens after this method has ended.
  if (!gift.empty())
    showGift = {this, [gift] {
                  Windows().ShowWindow("Decor/WVotingRewards", WVotingRewardsData{VotingStage::SUBMIT_REWARD, {gift}});
                }};
  Windows().ShowInfo({.title = outside->translate("design_contest", "Design contest"), .message = thanks}, showGift);
}
