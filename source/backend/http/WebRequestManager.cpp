/*
 * Builds and sends the requests that need no template and turns what comes back into an error or a
 * value. A request on the player's behalf starts at GetToken; SendForText then hands it to
 * HttpClient, and ErrorOf sorts the answer. Results come by callback, so the lambdas hold copies
 * of what a later step needs: the caller's references may be gone by then. Pictures go the same
 * way and are decoded as a last step. GetNumberIterator talks to HttpClient directly and judges
 * its failures itself.
 */
#include "backend/http/WebRequestManager.h"

#include "backend/auth/BackendAuthManager.h"
#include "backend/bundles/AssetBundleManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/http/HttpClient.h"
#include "developer/Tester.h"
#include "engine/Classes.h"
#include "engine/Log.h"
#include "engine/Texture.h"
#include "foundation/SaveManager.h"
#include "shell/Settings.h"

// An explicit instantiation may stand just once in the whole program, so it belongs in this source
// file and not in the header.
template struct Registered<WebRequestManager>;

// Callers append their path straight to the result, so a slash between the two has to come with
// one of them.
std::string WebRequestManager::Endpoint(const std::string& name) { return BackendManager::Endpoint(name); }

// The values are JSON already, so just the names are quoted here. {"level", 5} and {"reset", true}
// become {"level":5,"reset":true}; no arguments give {}. A name given twice is written twice.
std::string WebRequestManager::ToJson(const Arguments& arguments) {
  std::string json = "{";
  // While the text is still the lone brace, its size is 1 and no comma is due.
  for (const Argument& argument : arguments)
    json += (json.size() > 1 ? "," : "") + Json::Quote(argument.name) + ":" + argument.json;
  return json + "}";
}

// Argument encodes its value at once, so the entry is the player's record as it stands at this
// call; later changes to the record don't reach a request under way.
WebRequestManager::Arguments WebRequestManager::TournamentEntry(const std::string& tournamentId) {
  const PublicData& player = SaveManager::publicData();
  return {{"tournament", tournamentId},
          {"playerName", player.playerName},
          {"facebookId", player.socialId},
          {"currentLeague", player.currentLeague},
          {"hasFreeDecor", player.hasUploadedFreeDecor},
          {"profileFaceName", player.profileFaceName}};
}

// --- Sending

void WebRequestManager::GetToken(Callback<std::optional<WebRequestError>, std::string> onDone) {
  // Has to come first: the lines below already rely on the manager, its user and its Auth.
  if (!*BackendManager::IsInitialized) return onDone(WebRequestError{500, "not initialized"}, {});
  if (!BackendManager::User()) return onDone(WebRequestError{401, "not authenticated"}, {});
  const auto take = [onDone](std::string token, Failure failure) {
    // Whatever kept the token from coming, the caller gets 401; the failure's own text is dropped.
    if (failure || token.empty()) return onDone(WebRequestError{401, "invalid token"}, {});
    onDone({}, token);
  };
  BackendManager::Instance()->Auth->Client()->WithToken({Instance(), take});
}

// Goes from the connection to the content: no failure, no answer at all, a bare status, then the
// server's own error record. A 404 without a body becomes {404, "status 404"}.
std::optional<WebRequestError> WebRequestManager::ErrorOf(const HttpAnswer& answer) {
  if (!answer.HasFailed()) return {};
  if (!answer.error.empty()) return WebRequestError{500, answer.error};
  if (answer.body.empty()) return WebRequestError{answer.status, "status " + std::to_string(answer.status)};
  WebRequestError error;
  // A body that isn't JSON, such as a proxy's page sent with a 502, ends as 400 with the reader's
  // fault; the status itself isn't passed on.
  if (const std::string fault = Json::Read(answer.body, error); !fault.empty()) return WebRequestError{400, fault};
  return error;
}

// The callback gets the body even beside an error, so callers have to look at the error first.
void WebRequestManager::SendForText(HttpRequest request, OnText onDone) {
  // Copied before the request is moved away; the answer's handler needs it to tell which token was
  // refused.
  const std::string token = request.token;
  HttpClient::Instance()->Send(std::move(request), {Instance(), [token, onDone](const HttpAnswer& answer) {
                                                      // A 401 to a request without a token says nothing
                                                      // about the player's token, so the client isn't
                                                      // told. The request isn't sent again; the caller
                                                      // still gets the error.
                                                      if (answer.status == 401 && !token.empty())
                                                        BackendManager::Instance()->Auth->Client()->OnRefused(token);
                                                      onDone(ErrorOf(answer), answer.body);
                                                    }});
}

// Sends the given children as a PATCH, which is a partial change of the node. The key is taken as
// it is: unlike in FetchFromDatabase, a slash at its end isn't cut off.
void WebRequestManager::UpdateChildDataToDatabase(const std::string& key, const Arguments& data, float timeOut,
                                                  OnResponse<> onDone) {
  GetToken({Instance(), [key, data, timeOut, onDone](std::optional<WebRequestError> error, std::string token) {
              if (error) return onDone(error, {});
              SendForText({.address = Endpoint("databaseUrl") + key + ".json",
                           .method = "PATCH",
                           .body = ToJson(data),
                           .contentType = "application/json",
                           .token = token,
                           .timeOut = timeOut},
                          {Instance(), [onDone](std::optional<WebRequestError> error, std::string) {
                             if (error) return onDone(error, {});
                             // The body of the answer isn't read; this record is made here so that
                             // the caller sees the same shape as from a function of the cloud.
                             onDone({}, WebRequestResponse<>{"update success", true, {}});
                           }});
            }});
}

// --- Pictures

void WebRequestManager::SendForTexture(HttpRequest request, bool needsPlayer, OnTexture onDone) {
  // Holds its own copies, because with `needsPlayer` it runs after this method has returned.
  const auto send = [request, onDone] {
    SendForText(request, {Instance(), [onDone](std::optional<WebRequestError> error, std::string file) {
                            if (error) return onDone(error, {});
                            // A status below 400 doesn't prove that the body is a picture. What
                            // can't be decoded ends as a 404 of our own, so the caller treats it
                            // like a missing picture.
                            Texture::DecodePhoto(std::move(file),
                                                 {Instance(), [onDone](std::shared_ptr<Texture> photo) {
                                                    if (!photo)
                                                      return onDone(WebRequestError{404, "the answer is no photo"}, {});
                                                    onDone({}, photo);
                                                  }});
                          }});
  };
  if (!needsPlayer) return send();
  // The token serves as proof that someone is signed in and isn't put into the request. A player
  // without one gets the error, and no picture is asked for.
  GetToken({Instance(), [send, onDone](std::optional<WebRequestError> error, std::string) {
              if (error) return onDone(error, {});
              send();
            }});
}

// Needs no signed-in player, so no token is fetched first.
void WebRequestManager::GetSplashTexture(OnTexture onDone) {
  SendForTexture({.address = Endpoint("BUNNYCDN_URL_SPLASH") + "splash.jpg", .timeOut = imageTimeOut}, false,
                 std::move(onDone));
}

// The id is escaped to stay one part of the path: a slash inside it would otherwise lead to
// another folder.
void WebRequestManager::GetVisitFreeDecorImage(const std::string& userId, OnTexture onDone) {
  SendForTexture({.address = Endpoint("VPS_Url") + "free_decor_screenshot/_v2/" + EscapeForAddress(userId) +
                             "/free_decor_visit_image.jpg",
                  .timeOut = imageTimeOut},
                 true, std::move(onDone));
}

void WebRequestManager::GetVotingSubmissionImage(const std::string& userId, const std::string& votingId,
                                                 OnTexture onDone) {
  SendForTexture({.address = Endpoint("VPS_Url") + "voting_submissions/" + EscapeForAddress(userId) + "/" +
                             EscapeForAddress(votingId) + ".jpg",
                  .timeOut = imageTimeOut},
                 true, std::move(onDone));
}

void WebRequestManager::UploadVisitFreeDecorImage(const std::string& imageBinary, const std::string& userID,
                                                  OnResponse<> onDone) {
  // The "_v2/" before the id matches the folder that GetVisitFreeDecorImage reads from; change
  // both together.
  Post(Endpoint("VPS_Url") + "user/upload_visit_image",
       ToJson({{"imagebinary", imageBinary}, {"userid", "_v2/" + userID}}), imageTimeOut, std::move(onDone));
}

void WebRequestManager::UploadSubmitVotingImage(const std::string& imageBinary, const std::string& userID,
                                                const std::string& votingId, OnResponse<> onDone) {
  Post(Endpoint("VPS_Url") + "user/submit_voting",
       ToJson({{"imagebinary", imageBinary}, {"userid", userID}, {"votingid", votingId}}), imageTimeOut,
       std::move(onDone));
}

// --- Content

std::string WebRequestManager::GetAssetBundleUriVPS() {
  // Testers get a folder of their own beside the players' one: for a platform named "X" it's
  // "XTest/" instead of "X/". The marker counts only on a tester's device, while the cheat setting
  // is enough by itself.
  const bool isTester = Settings::Get().cheatActivate || (Tester::HasDevice() && Tester::HasMarker());
  return Endpoint("BUNNYCDN_Url") + AssetBundleManager::GetPlatformName() + (isTester ? "Test/" : "/");
}

// Nothing is asked of a server: `onDone` runs before this returns. The name isn't escaped, so
// slashes in it remain separators.
void WebRequestManager::GetAssetBundleDownloadUriVPS(const std::string& assetbundleName, Callback<std::string> onDone) {
  onDone(GetAssetBundleUriVPS() + assetbundleName);
}

void WebRequestManager::FreeDecorDataLatestVersion(DateTime lastTime,
                                                   Callback<std::optional<std::vector<std::string>>, DateTime> onDone) {
  GetToken({Instance(), [lastTime, onDone](std::optional<WebRequestError> error, std::string token) {
              if (error) {
                Log::Error("Fail download latest, Error:" + error->message);
                // On failure the caller gets its own time back, so its next call asks from the
                // same point and misses nothing.
                return onDone({}, lastTime);
              }
              const char* file = Settings::IsForTesting() ? "prototype.json" : "production.json";
              SendForText({.address = Endpoint("BUNNYCDN_Url") + "free_decor/" + file,
                           .contentType = "application/json",
                           .token = token,
                           .timeOut = functionTimeOut},
                          {Instance(), [lastTime, onDone](std::optional<WebRequestError> error, std::string json) {
                             OrderedMap<std::string, OrderedMap<std::string, std::int64_t>> platforms;
                             // An answer without "android" counts as unknown. That differs from an
                             // empty list, which means that nothing has changed.
                             if (error || !Json::Read(json, platforms).empty() || !platforms.contains("android"))
                               return onDone({}, lastTime);
                             std::vector<std::string> names;
                             DateTime newest = lastTime;
                             for (const auto& [name, time] : platforms["android"]) {
                               // Equal times are skipped too, or the newest file would be named
                               // again on the next call. With `lastTime` at 1000 and files at 900,
                               // 1000 and 1500, one name comes back, and 1500 as the new time.
                               if (time <= lastTime.UnixMilliseconds()) continue;
                               names.push_back(name);
                               newest = std::max(newest, DateTime::FromUnixMilliseconds(time));
                             }
                             onDone(names, newest);
                           }});
            }});
}

void WebRequestManager::GetNumberIterator(Callback<std::optional<WebRequestError>, int> onDone) {
  HttpClient::Instance()->Send(
      {.address = Endpoint("BUNNYCDN_URL_SPLASH") + "increment.txt"},
      {Instance(), [onDone](const HttpAnswer& answer) {
         std::int64_t number = 0;
         // The file is plain text, so ErrorOf, which expects JSON in a failed body, isn't used. A
         // 404 becomes {500, "status 404"}.
         if (answer.HasFailed())
           return onDone(
               WebRequestError{500, answer.error.empty() ? "status " + std::to_string(answer.status) : answer.error},
               0);
         // Trimmed first, since a text file often ends with a line break.
         if (!types::ReadNumber(types::Trim(answer.body), number))
           return onDone(WebRequestError{400, "the answer is no number"}, 0);
         onDone({}, static_cast<int>(number));
       }});
}

// Hands over the text unread; parsing is up to the caller. It's asked without a token and without
// a time-out.
void WebRequestManager::GetPlayerDataJson(OnText onDone) {
  SendForText({.address = Endpoint("BUNNYCDN_URL_SPLASH") + "player_data.json"}, std::move(onDone));
}
