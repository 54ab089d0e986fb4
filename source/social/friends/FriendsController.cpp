/*
 * Draws the page in two phases, parted by hasFetchedData. Until a fetch has ended, UpdateView
 * shows the spinner to a player who is signed in and has FriendsManager fetch; signed out, it
 * stops after hiding the parts. When FriendsDataFetched fires, the page turns to
 * FriendListChanged, and LoadFriends redraws everything from what FriendsManager holds.
 */
#include "social/friends/FriendsController.h"

#include <algorithm>

#include "backend/cloud/BackendManager.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/RecycledList.h"
#include "engine/SceneObject.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/ShareApp.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"
#include "shell/language/RightToLeft.h"
#include "social/friends/FriendsItem.h"
#include "social/friends/FriendsManager.h"

template struct Registered<FriendsController>;

namespace {

constexpr int mostFriends = 25, mostInvited = 30;

void Share(const std::string& link) {
  Core& core = *Core::Instance();
  WrapperClass::LogEvent("Invite Friends");
  core.object->GetOrAdd<ShareApp>()->ShareText(
      outside->translate("invitation", "An invitation"),
      ShareApp::WithLink(outside->translate("lets_play_together", "Come and play with me! I am furnishing a house."),
                         link));
}

}  // namespace

void FriendsController::Describe(Fields& f) {
  f("list", list)("description", description)("count", count)("inviteButton", inviteButton)("gemReward", gemReward);
  f("gemProgress", gemProgress)("spinner", spinner);
  f.Operation<&FriendsController::Invite>("Invite", this);
  f.Operation<&FriendsController::OnGemRewardClick>("OnGemRewardClick", this);
}

void FriendsController::UpdateView() {
  // From the second phase on, showing the page again only redraws it and starts no fetch of its
  // own.
  if (hasFetchedData) return LoadFriends();
  for (SceneObject* part : {description->object, inviteButton->object}) part->SetActive(false);
  const bool isSignedIn = BackendManager::User();
  spinner->SetActive(isSignedIn);
  gemReward->SetActive(isSignedIn && !SaveManager::privateData().friendsGemReward);
  if (!isSignedIn) return;
  // The page can be shown again while the fetch still runs, so the handler is removed first and is
  // never there twice. It is added before the fetch starts, so that no ending is missed.
  Friends().FriendsDataFetched.Remove(this);
  Friends().FriendsDataFetched.Add(this, &FriendsController::OnDataFetchCompleted);
  Friends().FetchFriendsAndListen();
}

void FriendsController::OnDataFetchCompleted() {
  hasFetchedData = true;
  spinner->SetActive(false);
  // Home visits fetch too and fire the same event. If this handler stayed, each of them would add
  // LoadFriends to FriendListChanged once more.
  Friends().FriendsDataFetched.Remove(this);
  Friends().FriendListChanged.Add(this, &FriendsController::LoadFriends);
  // A fetch that failed may have changed no list, so the first drawing can't wait for
  // FriendListChanged.
  LoadFriends();
}

void FriendsController::LoadFriends() {
  const int all = Friends().Count(), goal = FriendsManager::FRIENDS_FOR_REWARD;
  list->Show(all, [](SceneObject& row, int index) { row.Get<FriendsItem>()->Show(Friends().GetFriend(index)); });
  description->object->SetActive(all == 0);
  count->SetText(Utilities::WithValue(outside->translate("friends", "Friends"),
                                      std::to_string(all) + "/" + std::to_string(mostFriends)));
  inviteButton->object->SetActive(all < mostInvited);
  gemReward->SetActive(!SaveManager::privateData().friendsGemReward);
  // Four friends give 0.4 and "4/10". With twelve, the text stays at "10/10".
  gemProgress->SetValue(static_cast<float>(all) / static_cast<float>(goal));
  gemProgress->object->GetBelow<Text>()->SetText(std::to_string(std::min(all, goal)) + "/" + std::to_string(goal));
}

void FriendsController::Invite() {
  // The link is kept once it is made, so later taps share it at once.
  if (!BackendManager::inviteURL->empty()) return Share(*BackendManager::inviteURL);
  // Off until the link is there, or a second tap would ask for another one.
  inviteButton->SetInteractable(false);
  BackendManager::GenerateInvitationURI({this, [this](std::string link) {
                                           inviteButton->SetInteractable(true);
                                           *BackendManager::inviteURL = link;
                                           Share(link);
                                         }});
}

void FriendsController::OnGemRewardClick() {
  // False means either taken or too few friends. The reward is hidden once it is taken, so the
  // tooltip explains the second case.
  if (Friends().TryClaimFriendsGems()) return gemReward->SetActive(false);
  Tooltips().ShowTooltip("", outside->translate("referral_information", "Ten friends bring you 30 gems."),
                         gemReward->Position() + Vector2{0, 0.8f}, TooltipArrow::BOTTOM, 400, 0.5f, 4,
                         TooltipTheme::Black);
}
