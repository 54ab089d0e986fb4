#pragma once

#include <string>
#include <vector>

#include "backend/cloud/Failure.h"
#include "engine/Callback.h"
#include "engine/Object.h"

// Functions of the cloud that answer with plain values, here as JSON.
class BackendFunctionsManager final : public Object {
 public:
  void UpdateRank(Callback<std::string, Failure> onComplete = {});
  void ForceUpdateRank();
  void ForceUpdateRoomWithBot();
  void JoinTournament(const std::string& tournamentId, Callback<std::string, Failure> onComplete);
  void UpdateFriends(const std::string& inviteId, Callback<Failure> onComplete);
  // The friends' present values by their id, as in Friend.
  void GetAndUpdateFriendsData(const std::vector<std::string>& friendsId, Callback<Failure, std::string> onComplete);
  void GetCountry(Callback<Failure, std::string> onComplete);

 private:
  void Call(const std::string& name, const std::string& arguments, Callback<std::string, Failure> onComplete);
  void Force(const std::string& name);
};
