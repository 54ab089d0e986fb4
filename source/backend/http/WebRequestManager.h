/*
 * Offers the game's server calls as static methods that return at once and answer through a
 * callback. A typed call packs its values into Arguments, ToJson makes the body, and Post passes
 * it to SendWithToken, which fetches the token, sends and lets web::Complete read the answer into
 * a WebRequestResponse. FetchFromDatabase differs in that the tree answers with a bare node, which
 * it wraps into the same shape first. The template bodies stand here because the type of the data
 * is chosen by the caller.
 */
#pragma once

#include <cstdint>
#include <memory>
#include <string>
#include <vector>

#include "backend/http/HttpRequest.h"
#include "backend/http/WebRequestResponse.h"
#include "engine/DateTime.h"
#include "engine/Json.h"
#include "engine/OrderedMap.h"
#include "foundation/CustomData.h"
#include "foundation/Singleton.h"

// A forward declaration is enough for a shared_ptr in a signature, and spares those who include
// this the texture's header.
class Texture;

// Asks the cloud's functions, the content servers and the image server. Each operation is one request;
// nothing is repeated, and what a failure means is for the caller to decide.
class WebRequestManager final : public Singleton<WebRequestManager> {
 public:
  // The signed-in player's token.
  static void GetToken(Callback<std::optional<WebRequestError>, std::string> onDone);

  // --- Functions of the cloud, by name. Their arguments, in order:
  //   CallFunction("LeaveTeam", {{"teamId", id}, {"reset", true}}, onDone);
  struct Argument {
    // Encodes the value right away, so it may be a temporary. Not explicit, so that {"level", 5}
    // in a braced list turns into an Argument.
    template <class T>
    Argument(const char* name, const T& value) : name(name), json(Json::Write(value)) {}
    // Wins over the template for string literals, which would otherwise reach Json::Write as
    // arrays of char.
    Argument(const char* name, const char* value) : name(name), json(Json::Quote(value)) {}
    // Just the pointer is kept, so the name has to outlive the Argument; the literals used here
    // do.
    const char* name;
    // Finished JSON, with the quotes of a text included. ToJson puts it in unchanged.
    std::string json;
  };
  using Arguments = std::vector<Argument>;
  static std::string ToJson(const Arguments& arguments);
  template <class T>
  static void CallFunction(const std::string& name, const Arguments& arguments, OnResponse<T> onDone) {
    // Goes on to the overload below, as the body is a std::string by now.
    CallFunction(name, ToJson(arguments), std::move(onDone));
  }
  template <class T>
  static void CallFunction(const std::string& name, const std::string& json, OnResponse<T> onDone) {
    // The name becomes part of the address unescaped, so it must be one that is fit for a URL.
    Post(Endpoint("functionsUrl") + name, json, functionTimeOut, std::move(onDone));
  }

  static void LeaveTeam(bool reset, const std::string& teamId, OnResponse<> onDone) {
    CallFunction("LeaveTeam", {{"teamId", teamId}, {"reset", reset}}, std::move(onDone));
  }
  // The chat's entries by their key.
  template <class Chat>
  static void AskLivesRequest(OnResponse<Chat> onDone) {
    // The std::string picks the overload that takes a finished body, so ToJson has no part in this
    // call.
    CallFunction("AskTeamLives", std::string(), std::move(onDone));
  }
  static void SendLives(const std::string& chatId, OnResponse<> onDone) {
    CallFunction("SendTeamLives", {{"chatId", chatId}}, std::move(onDone));
  }
  static void KickMember(const std::string& teamId, const std::string& memberId, OnResponse<> onDone) {
    // The function knows the member as "userId"; the names in these lists are what the server
    // reads, so renaming a parameter here must not change them.
    CallFunction("KickMember", {{"teamId", teamId}, {"userId", memberId}}, std::move(onDone));
  }
  static void AcceptJoinTeamRequest(const std::string& teamId, const std::string& requestId, OnResponse<> onDone) {
    CallFunction("AcceptRequest", {{"teamId", teamId}, {"requestId", requestId}}, std::move(onDone));
  }
  static void RejectJoinTeamRequest(const std::string& teamId, const std::string& requestId, OnResponse<> onDone) {
    CallFunction("RejectRequest", {{"teamId", teamId}, {"requestId", requestId}}, std::move(onDone));
  }
  template <class TeamInfo>
  static void CreateTeam(const TeamInfo& team, const std::string& playerName, int level, const std::string& facebookId,
                         OnResponse<TeamInfo> onDone) {
    // Any type with these fields will do as TeamInfo; the same type is read back from the answer's
    // data.
    CallFunction("CreateTeam",
                 {{"badge", team.badge},
                  {"description", team.description},
                  {"teamName", team.name},
                  {"open", team.open},
                  {"required_level", team.required_level},
                  {"level", level},
                  {"playerName", playerName},
                  {"facebookId", facebookId},
                  {"country", team.country}},
                 std::move(onDone));
  }
  // What it answers stands in cloud/TeamAnswers.h.
  static void JoinTeam(const std::string& teamId, const std::string& playerName, int level,
                       const std::string& facebookId, OnResponse<> onDone) {
    CallFunction("JoinTeam",
                 {{"teamId", teamId}, {"level", level}, {"playerName", playerName}, {"facebookId", facebookId}},
                 std::move(onDone));
  }
  static void UpdateTeamActivePoint(const std::string& teamId, OnResponse<> onDone) {
    CallFunction("UpdateTeamActivePoint", {{"teamId", teamId}}, std::move(onDone));
  }
  template <class Entry>
  static void JoinTournament(const std::string& tournamentId, OnResponse<Entry> onDone) {
    // The player's part of the entry comes from the saved record, so that has to be up to date
    // before the call.
    CallFunction("JoinTournamentV3", TournamentEntry(tournamentId), std::move(onDone));
  }
  template <class Designs>
  static void GetVotingData(const std::string& votingId, int voteCount, OnResponse<Designs> onDone) {
    CallFunction("GetVotingDataGP", {{"votingId", votingId}, {"voteCount", voteCount}}, std::move(onDone));
  }
  template <class Design>
  static void SendVotingData(const std::string& votingId, const OrderedMap<std::string, bool>& votedUser,
                             OnResponse<Design> onDone) {
    // The whole map goes as one nested value under "data", not as arguments of its own.
    CallFunction("SendVotingDataGP", {{"votingId", votingId}, {"data", votedUser}}, std::move(onDone));
  }
  static void TrackLevelReached(const std::string& uID, int actualDay, int dayCount, int levelFirstPurchase,
                                int currentLevel, OnResponse<> onDone) {
    CallFunction("TrackLevelReached",
                 {{"uID", uID},
                  {"actualDay", actualDay},
                  {"dayCount", dayCount},
                  {"levelFirstPurchase", levelFirstPurchase},
                  {"currentLevel", currentLevel}},
                 std::move(onDone));
  }
  static void GetTopDesigns(OnResponse<> onDone) {
    CallFunction("GetTopDesigns", {{"isInternalTesting", false}, {"dateNow", std::int64_t{1615983860658}}},
                 std::move(onDone));
  }

  // --- Nodes of the tree by their REST form. The query is a list of "name=value".
  template <class T>
  static void FetchFromDatabase(const std::string& key, const std::vector<std::string>& query, float timeOut,
                                OnResponse<T> onDone);
  static void UpdateChildDataToDatabase(const std::string& key, const Arguments& data, float timeOut,
                                        OnResponse<> onDone);

  // --- The league's table
  template <class T>
  static void GetLeaderboardData(const std::string& leaderboardId, int playerCount, OnResponse<T> onDone) {
    // No method is set, so this is a GET and its arguments stand in the address. The id is
    // escaped, because an "&" in it would begin another argument; the count is a number and needs
    // none of that.
    SendWithToken({.address = Endpoint("customServerUrl") + "GetLeagueLeaderboard?leaderboardId=" +
                              EscapeForAddress(leaderboardId) + "&playerCount=" + std::to_string(playerCount),
                   .timeOut = imageTimeOut},
                  std::move(onDone));
  }

  // --- Content. Names of the free decoration that changed after `lastTime`, and when the newest did; none when
  // they can't be known.
  static void FreeDecorDataLatestVersion(DateTime lastTime,
                                         Callback<std::optional<std::vector<std::string>>, DateTime> onDone);
  static std::string GetAssetBundleUriVPS();
  static void GetAssetBundleDownloadUriVPS(const std::string& assetbundleName, Callback<std::string> onDone);
  // The title's picture of the day: it's new when its number changed.
  static void GetNumberIterator(Callback<std::optional<WebRequestError>, int> onDone);
  static void GetPlayerDataJson(Callback<std::optional<WebRequestError>, std::string> onDone);
  using OnTexture = Callback<std::optional<WebRequestError>, std::shared_ptr<Texture>>;
  static void GetSplashTexture(OnTexture onDone);

  // --- Pictures of rooms and of the contest, as JPEG in Base64
  static void UploadVisitFreeDecorImage(const std::string& imageBinary, const std::string& userID, OnResponse<> onDone);
  static void UploadSubmitVotingImage(const std::string& imageBinary, const std::string& userID,
                                      const std::string& votingId, OnResponse<> onDone);
  static void GetVisitFreeDecorImage(const std::string& userId, OnTexture onDone);
  static void GetVotingSubmissionImage(const std::string& userId, const std::string& votingId, OnTexture onDone);

  // --- Reports, to a server of their own. What can't be delivered waits in the player's record.
  static void Report(const std::string& name, const Arguments& arguments, OnResponse<> onDone) {
    // Goes through Post like the functions of the cloud, so a report needs a signed-in player too
    // and fails with 401 without one.
    Post(Endpoint("customServerUrl") + name, ToJson(arguments), functionTimeOut, std::move(onDone));
  }
  static void LoginCustom(const LoginCustomData& data);
  static void FreeCurrencyCustom(const FreeCurrencyCustomData& data);
  static void PaymentCustom(const PaymentCustomData& data);
  static void GameActionCustom(const GameActionCustomData& data);
  static void UpdatePendingCustomData();

  // In seconds. The shorter one is for functions and reports, the longer one for pictures in both
  // directions and for the league's table.
  static constexpr float functionTimeOut = 10, imageTimeOut = 30;

 private:
  static std::string Endpoint(const std::string& name);
  static Arguments TournamentEntry(const std::string& tournamentId);
  static std::optional<WebRequestError> ErrorOf(const HttpAnswer& answer);
  using OnText = Callback<std::optional<WebRequestError>, std::string>;
  static void SendForText(HttpRequest request, OnText onDone);
  static void SendForTexture(HttpRequest request, bool needsPlayer, OnTexture onDone);

  template <class T>
  static void SendWithToken(HttpRequest request, OnResponse<T> onDone);
  template <class T>
  static void Post(std::string address, std::string body, float timeOut, OnResponse<T> onDone) {
    // `inOrder` keeps its default, so calls made one after the other aren't queued here. Where one
    // builds on another's effect, send it from the callback of the first.
    SendWithToken({.address = std::move(address),
                   .method = "POST",
                   .body = std::move(body),
                   .contentType = "application/json",
                   .timeOut = timeOut},
                  std::move(onDone));
  }
};

// --- How answers become records

namespace web {

// Exactly one of both, also for a body that can't be read.
template <class T>
void Complete(const std::optional<WebRequestError>& error, const std::string& json, const OnResponse<T>& onDone) {
  // An error goes on as it is, and the text beside it isn't read.
  if (error) return onDone(error, {});
  WebRequestResponse<T> response;
  // T has to be default-constructible and readable by Json. The empty body is caught first for the
  // sake of a clear message.
  const std::string fault = json.empty() ? "the answer is empty" : Json::Read(json, response);
  if (!fault.empty()) return onDone(WebRequestError{400, fault}, {});
  // `success` isn't looked at: an answer that reads well but says false arrives as a response
  // without an error, so callers who care must check it.
  onDone({}, std::move(response));
}

}  // namespace web

template <class T>
void WebRequestManager::SendWithToken(HttpRequest request, OnResponse<T> onDone) {
  // Without a token nothing is sent, and the caller gets the error of GetToken unchanged.
  GetToken({Instance(), [request, onDone](std::optional<WebRequestError> error, std::string token) {
              if (error) return onDone(error, {});
              // What a lambda captures by copy is const inside it, so the token goes into a second
              // copy of the request.
              HttpRequest signedRequest = request;
              signedRequest.token = std::move(token);
              SendForText(std::move(signedRequest),
                          {Instance(), [onDone](std::optional<WebRequestError> error, std::string json) {
                             web::Complete(error, json, onDone);
                           }});
            }});
}

template <class T>
void WebRequestManager::FetchFromDatabase(const std::string& key, const std::vector<std::string>& query, float timeOut,
                                          OnResponse<T> onDone) {
  // The address is finished before the token is asked for, as `key` and `query` are references
  // that may not last until it comes. Slashes at the end go, so that the key "teams/42/" asks for
  // "teams/42.json".
  std::string address = Endpoint("databaseUrl") + key;
  while (address.ends_with('/')) address.pop_back();
  address += ".json";
  // {"a=1", "b=2"} becomes "?a=1&b=2". The entries aren't escaped here; whoever builds them has to
  // do it.
  for (std::size_t i = 0; i < query.size(); ++i) address += (i ? "&" : "?") + query[i];
  GetToken({Instance(), [address, timeOut, onDone](std::optional<WebRequestError> error, std::string token) {
              if (error) return onDone(error, {});
              SendForText({.address = address, .token = token, .timeOut = timeOut},
                          {Instance(), [onDone](std::optional<WebRequestError> error, std::string json) {
                             // Checked before the wrapping, which would otherwise dress up the
                             // body of a failure as a success.
                             if (error) return onDone(error, {});
                             // The node alone has neither message nor success, so it's put where
                             // Complete expects the data: 5 becomes
                             // {"message":"success","success":true,"data":5}. An empty body leaves
                             // nothing after "data":, which is no valid JSON, and so ends as a
                             // 400.
                             web::Complete<T>({}, "{\"message\":\"success\",\"success\":true,\"data\":" + json + "}",
                                              onDone);
                           }});
            }});
}
