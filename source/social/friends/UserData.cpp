/*
 * Reads one player's public data from the cloud and then their picture, and tells listeners
 * through DataChanged. A currentLevelPlayed of -1 marks a player who wasn't read yet.
 * FetchSocialPicture takes the face name and social id from that data, so FetchData has to succeed
 * first.
 */
#include "social/friends/UserData.h"

#include "backend/cloud/BackendManager.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "shell/Core.h"

UserData::UserData(std::string id) : id(std::move(id)) { playerPublicData.currentLevelPlayed = -1; }

void UserData::FetchData(Callback<> onComplete) {
  // In both cases onComplete is dropped, so whoever comes second has to listen to DataChanged.
  if (playerPublicData.currentLevelPlayed >= 0 || fetching) return;
  fetching = true;
  BackendManager::FetchTeamData("users/" + id + "/public/",
                                {this, [this, onComplete](Snapshot snapshot, Failure failure) {
                                   fetching = false;
                                   // Read into a separate object, so that a fault halfway leaves
                                   // the data as it was, still marked as unread.
                                   PublicData read;
                                   const std::string fault = failure    ? failure.messages.front()
                                                             : snapshot ? Json::Read(snapshot.json, read)
                                                                        : "there is no such player";
                                   if (!fault.empty())
                                     return Log::Warning("[UserData] " + id + " can't be read: " + fault);
                                   playerPublicData = std::move(read);
                                   DataChanged(*this);
                                   onComplete();
                                 }});
}

void UserData::FetchSocialPicture() {
  Core::Instance()->GetProfileSprite(playerPublicData.profileFaceName, playerPublicData.socialId,
                                     {this, [this](const Sprite* picture, std::string fault) {
                                        if (picture)
                                          profileFaceSprite = picture;
                                        else
                                          Log::Warning("[UserData] " + id + " has no picture: " + fault);
                                        // Fires without a picture too; profileFaceSprite then
                                        // keeps what it had.
                                        DataChanged(*this);
                                      }});
}
