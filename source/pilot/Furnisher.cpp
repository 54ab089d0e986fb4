/*
 * Simulates how many levels a player has to win for each piece of furniture. Furnish goes through
 * the regular rooms and picks among the pieces on offer by chance; Buy plays levels until the
 * coins suffice, then pays, builds and collects what the new prestige brings. Winning levels may
 * also fill a star box, whose rewards go to the same player record. Coins, level and prestige thus
 * carry over from piece to piece and from room to room.
 */
#include "pilot/Furnisher.h"

#include <algorithm>
#include <cstdio>
#include <vector>

#include "board/levels/LevelData.h"
#include "economy/currencies/CoinsManager.h"
#include "engine/Random.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "pilot/LevelPlayer.h"
#include "pilot/Packages.h"
#include "shell/Core.h"
#include "vaza/decoration/DecorData.h"
#include "vaza/decoration/DecorManager.h"
#include "vaza/home/LevelStar.h"
#include "vaza/home/WOpenStarBox.h"
#include "vaza/prestige/PrestigeManager.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

constexpr int longerWait = 3;  // levels, for a piece of a downloaded room

PlayerData& Record() { return SaveManager::playerData(); }

std::vector<const DecorDataRow*> Offers(int room) {
  const DecorManager& rules = FurnitureRules();
  std::vector<const DecorDataRow*> offers;
  for (int category = 0; category < DecorData::Instance().CategoryCount(room); ++category)
    if (const DecorDataRow* row = DecorData::Instance().FirstForSale(room, category);
        row && !rules.IsOwned(room, category) && rules.IsUnlocked(room, category, row->VariantIdx))
      offers.push_back(row);
  return offers;
}

}  // namespace

// Games count on from 1000 * seed: with seed 2 the first is played with 2001, the next with 2002.
// The choice of furniture draws on Random, seeded apart from that.
Furnisher::Furnisher(LevelPlayer& player, int seed) : player(player), firstSeed(1000 * seed) {
  Core::Instance()->Init();
  Random::Seed(static_cast<std::uint64_t>(seed));
}

int Furnisher::Furnish() {
  Packages::Open();
  for (const ClientRoomDataRow& room : ClientRoomData::Instance().AllRows()) {
    if (room.RoomType != RoomType::REGULAR) continue;
    // Build gets a category and a variant but no room, so the record has to name it before
    // anything is bought.
    Record().publicData.currentRoom = room.RoomIdx;
    std::printf("%s\nlevel  wait  games  coins  price  piece\n", room.Room.c_str());
    // Asked anew after each purchase, as the bought piece drops out and others may have been
    // unlocked.
    for (auto offers = Offers(room.RoomIdx); !offers.empty(); offers = Offers(room.RoomIdx))
      Buy(*Random::Choice(offers));
  }
  return longestWait;
}

void Furnisher::Buy(const DecorDataRow& row) {
  const int price = FurnitureRules().GetDecorPrice(row);
  while (!Coins().HasAmount(price)) WinLevel();

  const int level = Record().publicData.currentLevelPlayed, wait = level - levelOfLastPiece;
  std::printf("%5d  %4d  %5d  %5.0f  %5d  %s\n", level, wait, games, Coins().GetValue(), price, row.Category.c_str());
  levelOfLastPiece = level;
  const bool isDownloaded = row.RoomIdx >= ClientRoomData::DEFAULT_DECOR_ROOM_COUNT;
  // A piece of a downloaded room that took 7 levels counts as 4, so one limit can serve for all
  // rooms.
  longestWait = std::max(longestWait, isDownloaded ? wait - longerWait : wait);

  FurnitureRules().Build(row.CategoryIdx, row.VariantIdx);
  Coins().Subtract(price);
  Prestige().Add(1);
  ClaimGifts(row.RoomIdx);
}

void Furnisher::WinLevel() {
  const int level = Record().publicData.currentLevelPlayed;
  const std::shared_ptr<LevelDesign> design = LevelData::Instance()->LoadLevel(level, false);
  // A lost game leaves the level as it is and is tried again with the next seed; the loop ends
  // only with a win.
  while (Record().publicData.currentLevelPlayed == level)  // a won one counts by itself
    player.Play(*design, static_cast<std::uint64_t>(firstSeed + ++games));
  if (LevelStar::Instance().HasReachedBoxTarget()) OpenStarBox();
}

void Furnisher::OpenStarBox() {
  std::vector<RegularData> rewards = WOpenStarBox::DrawRewards();
  rewards.pop_back();  // for those who watch an advert
  Utilities::AddRegular(rewards, false);
  LevelStar::Instance().StartNextBox();
}

// Compares for equality, so a gift is given just at the purchase that reaches its points. This
// relies on Buy adding one point at a time and calling here once after each.
void Furnisher::ClaimGifts(int room) {
  const PrestigeManager& prestige = Prestige();
  for (const auto& gift : prestige.Tiers(room))
    if (gift.reqPoint == prestige.GetValue(room)) Utilities::AddRegular(Utilities::ParseRegular(gift.rewards), false);
}
