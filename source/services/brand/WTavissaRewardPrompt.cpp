/*
 * Gives a reward for opening a brand's page, taken in turn from a fixed round. A home visit clears
 * wasTaken and, once a day, puts fresh links into the save. HasGift decides from that state
 * whether the home button is wanted, and the button names the window to open. The window shows
 * Reward() and, on "go", uses up one link, adds the gift, moves tavissaRewardIdx on and saves.
 * Button and window share the save and wasTaken, so no gift appears until links are in the save.
 */
#include "services/brand/WTavissaRewardPrompt.h"

#include <array>

#include "backend/cloud/BackendManager.h"
#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Text.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/brand/Tavissa.h"
#include "shell/Core.h"
#include "shell/Feature.h"
#include "vaza/home/HomeButton.h"

template struct Registered<WTavissaRewardPrompt>;

namespace {

constexpr std::array TAVISSA_RANDOM_REWARD{"250 money", "2 hammer",  "2 gem", "1 saw",
                                           "500 money", "1 scraper", "3 gem", "1 double_battery"};

// One gift a visit.
RunState<bool> wasTaken;

// A place that can't be is none.
std::size_t Place() {
  // A negative index turns into a huge unsigned number in the cast, so one comparison catches both
  // ends: -1 and 8 both give 0.
  const auto place = static_cast<std::size_t>(SaveManager::privateData().tavissaRewardIdx);
  return place < TAVISSA_RANDOM_REWARD.size() ? place : 0;
}
RegularData Reward() { return Utilities::ParseRegular(TAVISSA_RANDOM_REWARD[Place()]).front(); }

bool IsForPlayer() {
  const PublicData& player = SaveManager::publicData();
  constexpr int level = 9;
  return player.country == "US" || player.currentLevelPlayed >= level;
}

// The first visit of a day takes the day's links.
void TakeLinks() {
  *wasTaken = false;
  // wasTaken is already cleared here, so links left over from earlier visits can offer one more
  // gift on each visit. Server time has to be known because outside->now() is stored below as the
  // mark of the day.
  if (!IsForPlayer() || !BackendManager::IsUsed() || !outside->isServerTimeKnown()) return;
  PrivateData& player = SaveManager::privateData();
  if (!Days::IsNewSince(player.tavissaRewardResetDate)) return;
  player.tavissaClickThroughLinks = Tavissa::Instance()->GetClickthroughLinks();
  player.tavissaRewardResetDate = outside->now();
  SaveManager::SaveGame();
}
const Feature brandLinks("brand", {.onHomeVisit = &TakeLinks});

bool HasGift() { return !*wasTaken && IsForPlayer() && !SaveManager::privateData().tavissaClickThroughLinks.empty(); }

const HomeButton gift({.name = "Brand Gift",
                       .place = HomeButton::Left,
                       .order = 900,
                       .icon = "gift_box",
                       .isWanted = &HasGift,
                       .label = []() -> HomeButton::Label {
                         return {outside->translate("brand_gift", "Gift"), HomeButton::Tone::Ready};
                       },
                       .window = "Decor/WTavissaRewardPrompt"});

// Only pages; a link of the cloud's own begins with a slash.
void OpenPage(const std::string& link) {
  const std::string address =
      link.starts_with('/') ? BackendManager::Instance()->Endpoint("TavissaAPI") + link.substr(5) : link;
  if (address.starts_with("http://") || address.starts_with("https://")) Device::OpenLink(address);
}

}  // namespace

void WTavissaRewardPrompt::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("rewardIcon", rewardIcon)("rewardText", rewardText);
}

void WTavissaRewardPrompt::OnFirstFrame() {
  const RegularData reward = Reward();
  rewardIcon->sprite = Core::Instance()->PictureOf(reward.texture);
  rewardText->SetText("x" + std::to_string(reward.amount));
}

void WTavissaRewardPrompt::OnButtonClick(std::string_view name) {
  PrivateData& player = SaveManager::privateData();
  // back() and pop_back() below need at least one link, and wasTaken stops a second click from
  // giving a second gift.
  if (name != "go" || *wasTaken || player.tavissaClickThroughLinks.empty()) return;
  const SaveManager::Together together;
  *wasTaken = true;
  OpenPage(player.tavissaClickThroughLinks.back());
  player.tavissaClickThroughLinks.pop_back();
  Tavissa::Instance()->Track("rewards", "looks");
  // Reward() reads the saved index, so the gift has to be added before the index moves on. From
  // place 7 the next is (7 + 1) % 8 = 0, and the round starts again.
  Utilities::AddRegular(Reward(), true, "brand_gift");
  player.tavissaRewardIdx = static_cast<int>((Place() + 1) % TAVISSA_RANDOM_REWARD.size());
  ++player.tavissaRewardClaimCount;
  SaveManager::SaveGame();
  HomeButton::RefreshAll();
  CloseWindow();
}
