#pragma once

#include <map>
#include <string>
#include <vector>

#include "economy/currencies/GlobalPanelBase.h"

// Prestige makes a room cosier: it has a point for each kind of furniture in it, and gifts for them.
// As a currency it is the balance of the room that the player is in, which only grows.
class PrestigeManager final : public GlobalPanelBase {
 public:
  // One of a room's gifts.
  struct RoomRewardAndRequirement {
    int no = 0;  // from 1
    int reqPoint = 0;
    std::vector<std::string> rewards;
  };

  // Reads the table anew, and sets points right that differ from what was bought.
  void InitReward();

  // Something can be claimed in the room that the player is in.
  bool CanClaimReward() const;
  bool CheckBoughtAllDecorVariant(int room) const;
  // A room without gifts has none.
  const std::vector<RoomRewardAndRequirement>& Tiers(int room) const;
  // For every look of every piece; empty when there is no such prize.
  const std::vector<std::string>& AllDecorVariantReward(int room) const;

  int GetMaxPoints(int room) const;
  int GetValue(int room) const;
  double GetValue() const override;
  GlobalPanelType Type() const override { return GlobalPanelType::Prestige; }

 protected:
  void SetValue(double value) override;

 private:
  void RepairPoints();
  void UpdateRewardABTest();

  std::map<int, std::vector<RoomRewardAndRequirement>> rewardsAndRequirements;
  std::map<int, std::vector<std::string>> allDecorVariantRewards;
};

PrestigeManager& Prestige();
