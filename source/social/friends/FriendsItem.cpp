/*
 * Fills one row of the list from a Friend and passes its two taps on to FriendsManager. Show keeps
 * only the friend's id; the countdown and the taps look the friend up again by it, so they work
 * with the record as it is then. The button for lives and the one for the invitation's gems are
 * drawn apart, because the first also redraws itself when its countdown ends.
 */
#include "social/friends/FriendsItem.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "shell/Settings.h"
#include "shell/TooltipManager.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/Countdown.h"
#include "shell/widgets/PlayerView.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/friends/FriendsManager.h"
#include "social/friends/SocialProfilePicture.h"
#include "social/inbox/MailManager.h"

template struct Registered<FriendsItem>;

namespace {

// "Level 84 (Challenge 3)  v1.0.0"
std::string LevelOf(const Friend& who) {
  std::vector<std::string> words{outside->translate("level", "Level"), " ", who.level};
  // A challenge level of "0", or one that is no number, leaves the brackets out. What stands in
  // brackets is put in reading order by itself, then takes its place in the line as one piece.
  if (FriendsManager::Number(who.challengeLevel) > 0)
    words.push_back(" (" +
                    Utilities::InReadingOrder({outside->translate("challenge", "Challenge"), " ", who.challengeLevel}) +
                    ")");
  if (!who.currentVersion.empty()) words.insert(words.end(), {"  ", "v" + who.currentVersion});
  return Utilities::InReadingOrder(words);
}

}  // namespace

void FriendsItem::Describe(Fields& f) {
  f("player", player)("level", level)("askFace", askFace)("askText", askText);
  f("claimArea", claimArea)("claimText", claimText)("claimTick", claimTick)("claimFace", claimFace);
  f.Operation<&FriendsItem::Ask>("Ask", this);
  f.Operation<&FriendsItem::Claim>("Claim", this);
}

void FriendsItem::Show(const Friend& who) {
  // Has to come before ShowAskTime, which finds the friend by this id.
  friendId = who.Id;
  player->Show(who.name, who.profileFaceName, who.facebookId);
  player->face->LeadTo(who.Id, who.name, who.level);
  level->SetText(LevelOf(who));
  ShowAskTime();
  ShowReferral(who);
}

void FriendsItem::ShowAskTime() {
  const Friend& who = Friends().GetFriend(friendId);
  const bool canAsk = Friends().CanAskLives(who);
  askFace->sprite = Sprite::Find(canAsk ? "yellow_button" : "grey_button");
  askText->SetText(canAsk ? outside->translate("claim", "Claim") : "--:--");
  // The row may have shown another friend before, whose countdown would run on over the new text.
  // While the server's time isn't known, nobody can be asked and "--:--" stays.
  if (canAsk || !outside->isServerTimeKnown()) return Countdown::On(*askText).Stop();
  // The id is copied and looked up at each call, because the list can be replaced while the
  // countdown runs. A friend who is gone gives 0 instead of a failed lookup.
  Countdown::On(*askText).Show(
      [id = friendId] { return Friends().HasFriend(id) ? Friends().AskLivesTimeLeft(Friends().GetFriend(id)) : 0; },
      {this, &FriendsItem::ShowAskTime});
}

void FriendsItem::ShowReferral(const Friend& who) {
  claimArea->SetActive(FriendsManager::HasReferral(who));
  claimTick->SetActive(who.hasClaimedReferralReward);
  claimText->SetActive(!who.hasClaimedReferralReward);
  // Red is paid, green can be claimed, grey isn't earned yet. An invited friend without challenge
  // levels is grey at level 48 and green at 49.
  claimFace->sprite = Sprite::Find(who.hasClaimedReferralReward      ? "red_button"
                                   : Friends().CanClaimReferral(who) ? "green_button"
                                                                     : "grey_button");
}

void FriendsItem::Ask() {
  constexpr int mostWaiting = 5;
  // With the cheat on, neither the daily wait nor the full inbox holds a request back.
  if (!Settings::Get().cheatActivate) {
    if (!Friends().CanAskLives(Friends().GetFriend(friendId))) return;
    if (Mails().ReceivedLives() >= mostWaiting)
      return void(Windows().ShowInfo(
          {.title = outside->translate("info", "Info"),
           .message = outside->translate("ask_lives_limit_warning", "Five hearts wait in your inbox. Take them first!"),
           .posButtonText = outside->translate("ok", "OK")}));
  }
  // FriendsManager notes the date and fires FriendListChanged before the mail goes out, so the
  // button turns grey without waiting for the answer.
  Friends().AskLives({friendId});
}

void FriendsItem::Claim() {
  const Friend& who = Friends().GetFriend(friendId);
  // ClaimReferral checks this again and also needs the server's time: before that is known, a tap
  // on a green button does nothing.
  if (Friends().CanClaimReferral(who)) return Friends().ClaimReferral(friendId);
  // Of a friend whom the player invited, the friend's levels count.
  const std::string reason =
      who.hasClaimedReferralReward ? outside->translate("reward_claimed", "You have claimed this reward")
      : who.isInvited ? outside->translate("complete_requirement_friend", "Your friend has to win 49 levels first.")
                      : outside->translate("complete_requirement", "Please complete requirement first");
  TooltipManager& tooltips = Tooltips();
  tooltips.HideTooltipImmediately();
  tooltips.ShowTooltip("", reason, claimArea->Position() + Vector2{0, 0.8f}, TooltipArrow::BOTTOM, 300, 0.5f, 6,
                       TooltipTheme::Black);
}
