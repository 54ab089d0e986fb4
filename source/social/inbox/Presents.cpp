/*
 * Pays presents through two kinds of claims, one for mails and one for links. Take() and
 * TakeByLink() hand over a mark that names the present and the player. PayMail() and PayGift()
 * later get nothing but texts, so paying needs neither the window nor the mail object that began
 * it. What a mail brings travels in the claim's details; what a link brings comes with the answer.
 */
#include "social/inbox/Presents.h"

#include <map>
#include <stdexcept>

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/Claims.h"
#include "engine/Fields.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/RunState.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "social/inbox/MailManager.h"
#include "social/inbox/WClaimGift.h"
#include "vaza/home/HomePopUp.h"

namespace {

// What a claim remembers of the mail.
struct MailPresent {
  std::string id;
  bool isOfPlayer = false;
  std::vector<std::string> items;

  void Describe(Fields& f) { f("id", id)("isOfPlayer", isOfPlayer)("items", items); }
};

void PayMail(const std::string& details, const std::string&) {
  MailPresent present;
  Json::Read(details, present);
  Mail mail;
  // Id and place are all that Remove() reads of a mail, so the rest stays unset.
  mail.id = present.id;
  mail.mailLocation = present.isOfPlayer ? MailLocation::USER : MailLocation::ADMIN;
  Mails().Remove({mail});
  Utilities::AddRegular(Presents::RewardsOf(present.id, present.items), true, {},
                        {.freeCollectionType = "inbox_reward"});
}

// Takes the gift by value, because PayGift() and its local are gone when this goes on after the
// wait.
Routine<> ShowGift(WClaimGiftData gift) {
  co_await HomePopUp::Quiet();
  Windows().ShowWindow("Decor/WClaimGift", gift);
}

void PayGift(const std::string&, const std::string& answer) {
  WClaimGiftData gift;
  if (const std::string fault = Json::Read(answer, gift); !fault.empty())
    return Log::Error("[Presents] This is no present: " + fault);
  // Drawn once and kept in the gift, so that the window shows just what was paid, even where
  // chance decides.
  gift.rewards = Presents::RewardsOf(gift.items);
  Utilities::AddRegular(gift.rewards, false, {}, {.freeCollectionType = "dynamiclink_reward"});
  Core::Instance()->StartRoutine(ShowGift(gift));
}

const Claims mails("mail", &PayMail);
const Claims gifts("gift", &PayGift);

}  // namespace

std::vector<RegularData> Presents::RewardsOf(const std::vector<std::string>& items) {
  std::vector<RegularData> rewards;
  // Each item is tried by itself: one that can't be read is logged, and the others still count.
  for (const std::string& text : Utilities::GetPureRegularItemList(items)) try {
      for (RegularData& reward : Utilities::ParseRegular(text)) Utilities::Merge(rewards, std::move(reward));
    } catch (const std::exception& fault) {
      Log::Error("[Presents] " + std::string(fault.what()));
    }
  return rewards;
}

const std::vector<RegularData>& Presents::RewardsOf(const std::string& mail, const std::vector<std::string>& items) {
  // Draws on the first call for a mail and its items and gives the same result afterwards. The
  // reference stays good when others are added, as a std::map doesn't move its entries.
  static RunState<std::map<std::pair<std::string, std::vector<std::string>>, std::vector<RegularData>>> drawn;
  const auto [found, isNew] = drawn->try_emplace({mail, items});
  if (isNew) found->second = RewardsOf(items);
  return found->second;
}

std::string Presents::MarkOf(const Mail& mail) {
  const BackendUser* user = BackendManager::User();
  // Must match the path that MailManager::OnUserMails() asks Claims about, such as
  // "users/U/social/g/M" for user U and mail M.
  return user ? "users/" + user->UserId + "/" + MailManager::PathOf(mail) : std::string();
}

void Presents::Take(const Mail& mail, Callback<Failure> onPaid) {
  const bool isOfPlayer = mail.mailLocation == MailLocation::USER;
  mails.Take({.mark = MarkOf(mail), .details = Json::Write(MailPresent{mail.id, isOfPlayer, mail.items})},
             std::move(onPaid));
}

void Presents::TakeByLink(const std::string& gift, Callback<Failure> onPaid) {
  if (const BackendUser* user = BackendManager::User())
    gifts.Take({.mark = "giftsTaken/" + gift + "/" + user->UserId}, std::move(onPaid));
}
