/*
 * Turns requests of the game into named cloud functions with JSON arguments, and their answers
 * into a result or a Failure. The public requests end in Call, which alone judges errors; the
 * methods around it choose the function, gather its arguments and fit the answer to the callback
 * of their caller. Player data is read from SaveManager at the moment of the call, so what changes
 * later isn't sent.
 */
#include "backend/cloud/BackendFunctionsManager.h"

#include "backend/http/WebRequestManager.h"
#include "engine/Log.h"
#include "foundation/SaveManager.h"

void BackendFunctionsManager::Call(const std::string& name, const std::string& arguments,
                                   Callback<std::string, Failure> onComplete) {
  WebRequestManager::CallFunction<JsonText>(
      name, arguments,
      {this, [onComplete](std::optional<WebRequestError> error, std::optional<WebRequestResponse<>> response) {
         // The response is only read when there is no error; the result is passed on as JSON text,
         // not yet parsed.
         if (!error) return onComplete(response->data.json, {});
         Log::Warning("Error " + error->message);
         constexpr int notSignedIn = 401;
         const int code = error->errorCode;
         // The last value is true for codes from 400 to 499 except 401: 404 gives true, while 401
         // and 500 give false.
         onComplete({}, {{error->message}, code, code >= 400 && code < 500 && code != notSignedIn});
       }});
}

void BackendFunctionsManager::UpdateRank(Callback<std::string, Failure> onComplete) {
  Call("UpdateRank", {}, std::move(onComplete));
}

// For calls whose result nobody waits for. A failure needs no handling here, as Call has logged it
// already.
void BackendFunctionsManager::Force(const std::string& name) {
  Call(name, {}, {this, [](std::string, Failure failure) {
                    if (!failure) Log::Debug("Success Update");
                  }});
}
void BackendFunctionsManager::ForceUpdateRank() { Force("UpdateRank"); }
void BackendFunctionsManager::ForceUpdateRoomWithBot() { Force("UpdateRoomWithBot"); }

void BackendFunctionsManager::JoinTournament(const std::string& tournamentId,
                                             Callback<std::string, Failure> onComplete) {
  const PublicData& player = SaveManager::publicData();
  Call("JoinTournament",
       WebRequestManager::ToJson({{"tournament", tournamentId},
                                  {"playerName", player.playerName},
                                  {"facebookId", player.socialId},
                                  {"profileFaceName", player.profileFaceName}}),
       std::move(onComplete));
}

void BackendFunctionsManager::UpdateFriends(const std::string& inviteId, Callback<Failure> onComplete) {
  const PublicData& player = SaveManager::publicData();
  Call("UpdateFriends",
       WebRequestManager::ToJson({{"inviteId", inviteId},
                                  {"my_name", player.playerName},
                                  {"my_facebook_id", player.socialId},
                                  {"my_level", player.currentLevelPlayed},
                                  {"profileFaceName", player.profileFaceName}}),
       {this, [onComplete](std::string, Failure failure) { onComplete(failure); }});
}

void BackendFunctionsManager::GetAndUpdateFriendsData(const std::vector<std::string>& friendsId,
                                                      Callback<Failure, std::string> onComplete) {
  // The ids are the whole argument, a plain array such as ["a","b"] and not an object with names.
  // The callback takes the failure first, the other way round from Call.
  Call("GetAndUpdateFriendsData", Json::Write(friendsId),
       {this, [onComplete](std::string data, Failure failure) { onComplete(failure, data); }});
}

void BackendFunctionsManager::GetCountry(Callback<Failure, std::string> onComplete) {
  Log::Debug("Get Country Called");
  Call("GetPlayerCountry", {}, {this, [onComplete](std::string data, Failure failure) {
                                  // The answer is a JSON text with its quotes, which Json::Read
                                  // takes off. If it is anything else, the call counts as failed
                                  // although the function answered; after a failure of Call itself
                                  // the country stays empty.
                                  std::string country;
                                  if (!failure)
                                    if (const std::string error = Json::Read(data, country); !error.empty())
                                      failure = {{error}};
                                  onComplete(failure, country);
                                }});
}
