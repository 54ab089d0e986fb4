/*
 * Checks when a room's prestige gifts can be claimed. The fixture Cosy starts the game and writes
 * purchases and claims straight into the private save; InitReward then works out the points again,
 * and CanClaimReward answers from both.
 */
#include "GameFixture.h"
#include "backend/config/ABTestManager.h"
#include "foundation/SaveManager.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/prestige/PrestigeManager.h"
#include "vaza/prestige/PrestigeRewardData.h"

namespace {

// In the living room, whose gifts come with 2 points and more.
struct Cosy : Game {
  static PrestigeManager& Started() {
    Core::Instance()->Init();
    return Prestige();
  }
  void Buy(int pieces, int looks) {
    // Sets the bits of looks for the first categories of room 0. Bits bought before stay, so
    // Buy(2, 2) and then Buy(5, 2) leave five pieces, not seven.
    for (int category = 0; category < pieces; ++category) record().decorItemBought[0][category] |= looks;
    prestige.InitReward();
  }
  static PrivateData& record() { return SaveManager::privateData(); }

  PrestigeManager& prestige = Started();
};

}  // namespace

TEST_CASE_FIXTURE(Cosy, "points follow what was bought, and each gift is claimed once") {
  CHECK_FALSE(prestige.CanClaimReward());
  // A stale total, which the recount replaces with 2.
  record().prestigePoint[0] = 9;
  Buy(2, 1 << 1);
  CHECK(prestige.GetValue() == 2);
  CHECK(prestige.CanClaimReward());
  record().prestigeRewardClaimed[0][0] = true;
  CHECK_FALSE(prestige.CanClaimReward());
  Buy(5, 1 << 1);
  CHECK(prestige.CanClaimReward());
}

TEST_CASE_FIXTURE(Cosy, "the prize for every look waits for the last one") {
  // With all five gifts claimed, what is left to claim is the prize for every look.
  record().prestigeRewardClaimed[0].assign(5, true);
  Buy(17, 1 << 1 | 1 << 2);
  CHECK_FALSE(prestige.CanClaimReward());
  Buy(17, 1 << 3);
  CHECK(prestige.CanClaimReward());
  record().allDecorPrestigeClaimed[0] = true;
  CHECK_FALSE(prestige.CanClaimReward());
  // A room without furniture for sale gives nothing.
  CHECK_FALSE(prestige.CheckBoughtAllDecorVariant(7));
}

TEST_CASE_FIXTURE(Cosy, "an experiment gives the first room the second one's gifts") {
  ABTests().SetValue(Constants::AB_PRESTIGE_ROOM_1, "1");
  prestige.InitReward();
  CHECK(prestige.Tiers(0)[0].reqPoint == 2);
  CHECK(prestige.Tiers(0)[1].rewards == prestige.Tiers(1)[1].rewards);
  // Tiers are built anew, so without rows the old ones must not remain.
  PrestigeRewardData::Instance().Rows.clear();
  prestige.InitReward();
  CHECK(prestige.Tiers(0).empty());
}
