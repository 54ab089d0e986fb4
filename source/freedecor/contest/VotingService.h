#pragma once

#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/OrderedMap.h"
#include "foundation/Singleton.h"
#include "freedecor/contest/VotingData.h"

class Texture;

// The game's way to the design contests of the cloud: which one runs, what others designed, and the player's votes.
class VotingService final : public Singleton<VotingService> {
 public:
  VotingService();
  ~VotingService() override;

  // --- Contests. They are read once, and again when the last one is over. Comes to an end in every case.
  void FetchAllVotingSettingsData(Callback<> onDone = {}, int triesLeft = 2);
  // A successful read tells which there are; before that nothing is known.
  bool IsInitialized() const { return isInitialized; }
  // None when there is no such contest, or the record names none.
  const VotingSetting* Find(const std::string& votingId) const;
  // The one whose room the player furnishes.
  const VotingSetting* Own() const;
  // The one that every screen shows: it ends first.
  const VotingSetting* Visible() const;
  // Reads them, and gets the pictures of the room, which then stands in the list of rooms. Comes to an end in every
  // case.
  void PrepareRoom(Callback<> onDone = {});

  // --- Designs. A failure gives none.
  using OnDesigns = Callback<std::vector<VotingUserData>>;
  void FetchVotingUserData(const std::string& votingId, OnDesigns onDone);
  void FetchVotingUserDataTopDesigns(const std::string& votingId, int count, OnDesigns onDone);
  // The player's own. The flag is false when the cloud couldn't be asked.
  void FetchOwnDesign(const std::string& votingId, Callback<bool, std::optional<VotingUserData>> onDone);
  void FetchPlayerHasClaimedReward(const std::string& votingId, Callback<bool> onDone);
  // None when it can't be had. It's large, so whoever shows it keeps it, and no longer.
  void FetchPicture(const std::string& votingId, const std::string& playerId,
                    Callback<std::shared_ptr<const Texture>> onDone);

  // --- The choices of a run of votes; tells whether they arrived, also when nobody votes any more.
  void SendVoteResultToDatabase(const std::string& votingId, const OrderedMap<std::string, bool>& votes,
                                Callback<bool> onDone);

 private:
  void TakeSettings(const std::string& json);
  void LoadRoom(const VotingSetting& contest, Callback<> onDone);
  void ListRoom() const;
  // Adds names and faces.
  void AddPlayers(std::vector<VotingUserData> designs, OnDesigns onDone);

  OrderedMap<std::string, VotingSetting> votingDataDict;  // by their start
  bool isInitialized = false;
};
