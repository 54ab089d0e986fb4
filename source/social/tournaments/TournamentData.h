#pragma once

#include <algorithm>
#include <optional>
#include <string>
#include <vector>

#include "backend/cloud/Failure.h"
#include "engine/Callback.h"
#include "engine/Object.h"
#include "engine/Tween.h"
#include "foundation/CloudValue.h"
#include "social/tournaments/TournamentRecords.h"

class TournamentManager;

// One tournament as this player sees it: its settings, the player's own entry and the room of rivals. It reads and
// writes them in the cloud, and tells the manager's listeners of what has come.
class TournamentData final : public Object {
 public:
  TournamentData(TournamentManager& manager, TournamentSetting settings);

  TournamentSetting settings;
  std::optional<UserTournamentData> myTournamentData;  // none until it was read
  std::vector<UserTournamentData> ranking;             // the room, the best first
  int numOfTournamentParticipants = -1;                // of all rooms; -1 until it was read

  // --- Where it stands
  bool IsTournamentInCountdown() const;
  bool IsTournamentOnGoing() const;
  bool IsTournamentEnded() const;
  bool IsTournamentHasClosedRegistration() const { return settings.closeDate != settings.endDate; }
  bool IsTournamentClosed() const;
  bool IsMaxParticipantExceeded() const;
  double CountdownTournamentTimeLeft() const;  // seconds to the start
  double TournamentTimeLeft() const;           // and to the end

  // --- Where the player stands
  bool HasRoom() const { return myTournamentData && !myTournamentData->room.empty(); }
  int Rank() const { return myTournamentData ? myTournamentData->rank : -1; }  // the result, or -1
  bool HasClaimed() const { return myTournamentData && myTournamentData->hasClaimed; }
  // Won levels earn points now: for the race, or for what is asked for to get in until there is enough of it.
  bool EarnsPoints() const {
    return IsTournamentOnGoing() && myTournamentData &&
           (HasRoom() || myTournamentData->progress < settings.progressRequiredToJoin);
  }
  // In the list, where the leader is 1; -1 without a room.
  int Place() const;
  // Of so many points: equal ones share a rank, and without any one is last. -1 when nobody has as many.
  int GetRank(int progress) const;
  // What earns points now. To get a room there may be targets of their own.
  const std::vector<TournamentTarget>& CurrentTargets() const;
  // The first one's test, which tells what is counted; none when it can't be read.
  const TournamentGameCondition* FirstCondition() const;

  // --- The cloud
  // Reads the entry and, once there is one, the room. A failure ends it without a word, but an entry that was never
  // read is asked for again: without it levels count for nothing. With `canUseCache` nothing is read if that was done
  // in the last ten minutes, and the player has won two levels at most since then.
  void LoadMyProgressInThisTournament(bool canUseCache, Callback<> onComplete = {});
  void FetchParticipantsCount(Callback<> onComplete = {});
  void UpdateMyTournamentPlayerData(const std::string& member, const std::string& json,
                                    Callback<Failure> onComplete = {});
  // The node of the player's own entry.
  std::string MyPath() const;
  std::string RoomPath() const;
  // What was read isn't good any more: the next one who asks reads anew.
  void Outdate() { participantProgresslastRefresh = -1; }

  // Notes that a prize for points was paid. The cloud may have told of it already.
  void CountStep(int index) {
    myTournamentData->progressClaimed = std::max(myTournamentData->progressClaimed, index + 1);
  }
  // Points that were earned show at once. The record keeps them, and the cloud is told until it knows.
  void UpdateMyTournamentDataProgress(int amount);

 private:
  bool HasJustRead() const;
  bool IsCacheGood() const;
  std::string RowPath() const;  // of the player's row in the room, or of the entry before there is one
  int PointsOfRecord() const;
  CloudValues Entry() const;
  void SendPoints();
  void OnEntryRead(const std::string& json, const Callback<>& onComplete);
  bool IsJoiningSettled() const;
  void SettleJoining();
  void LoadRoom(Callback<> onComplete, int triesLeft = 3);
  void Rank(std::vector<UserTournamentData> players);

  TournamentManager& manager;
  int participantProgresslastRefresh = -1;  // levels won when the room was read; -1 asks for a new one
  DateTime lastRead;
  Tween nextTry;  // to read the entry, and later to send points
};
