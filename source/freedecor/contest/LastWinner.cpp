/*
 * Keeps the newest winning room's photo and its player's data on disk and puts them on the start
 * screen. The kept pair is decoded and shown first, while a request for the current number runs
 * beside it. Only a number that differs from the stored one leads to a download, which goes step
 * by step through data, photo, encoding and writing before the picture is swapped. Both paths end
 * in Show, which needs the picture in memory and the player's data on disk.
 */
#include "freedecor/contest/LastWinner.h"

#include "backend/http/WebRequestManager.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Json.h"
#include "engine/Log.h"
#include "engine/Preferences.h"
#include "engine/Text.h"
#include "engine/Texture.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "freedecor/RoomPhoto.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/PlayerView.h"
#include "vaza/decoration/DecorManager.h"

template struct Registered<LastWinner>;

void LastWinner::Describe(Fields& f) { f("room", room)("weather", weather)("player", player)("contest", contest); }

namespace {

struct Winner {
  std::string playerName, profileFaceName, facebookId, votingName;
  void Describe(Fields& f) {
    f("playerName", playerName)("profileFaceName", profileFaceName)("facebookId", facebookId)("votingName", votingName);
  }
};

constexpr const char* numberKey = "splash_iterator_key";
std::string PictureFile() { return Files::Data() + "/splash.jpg"; }
std::string PlayerFile() { return Files::Data() + "/player_data.json"; }

}  // namespace

void LastWinner::OnFirstFrame() {
  const DecorManager* furniture = Core::Instance()->decorManager.get();
  // Until all of category 0 is bought, neither the disk nor the network is asked, and the scene
  // stays as it is.
  if (!furniture || !furniture->IsAllDecorCategoryBought(0)) return;
  ShowKept();
  WebRequestManager::GetNumberIterator({this, [this](std::optional<WebRequestError> error, int number) {
                                          // A failed request changes nothing, so what was kept
                                          // stays on screen. Numbers are compared as text, and a
                                          // difference in either direction counts as new.
                                          if (!error && Preferences::GetText(numberKey) != std::to_string(number))
                                            Fetch(number);
                                        }});
}

void LastWinner::ShowKept() {
  if (auto file = Files::Read(PictureFile()))
    Texture::DecodePhoto(std::move(*file), {this, [this](std::shared_ptr<Texture> kept) {
                                              if (!picture) picture = kept;  // a newer one may have come meanwhile
                                              Show();
                                            }});
}

// Both, or it stays as it was. A winner without a photo isn't asked for again.
void LastWinner::Fetch(int number) {
  WebRequestManager::GetPlayerDataJson(
      {this, [this, number](std::optional<WebRequestError> error, std::string text) {
         if (error) return;
         WebRequestManager::GetSplashTexture(
             {this, [this, number, text](std::optional<WebRequestError> fault, std::shared_ptr<Texture> found) {
                constexpr int noPhoto = 404;
                // Storing the number here ends the matter for this winner. Any other fault leaves
                // it unstored, so the next start tries again.
                if (fault && fault->errorCode == noPhoto) Preferences::SetText(numberKey, std::to_string(number));
                if (fault) return Log::Warning("[LastWinner] " + fault->message);
                constexpr int quality = 90;
                found->EncodeJpeg(quality,
                                  {this, [this, number, text, found](std::string file) {
                                     // The number is stored only after both writes succeed. If one
                                     // fails, the old number remains and the next start downloads
                                     // again.
                                     if (!Files::Write(PlayerFile(), text) || !Files::Write(PictureFile(), file))
                                       return;
                                     Preferences::SetText(numberKey, std::to_string(number));
                                     picture = found;
                                     Show();
                                   }});
              }});
       }});
}

void LastWinner::Show() {
  const auto text = Files::Read(PlayerFile());
  Winner winner;
  // Runs after either path, so it checks everything itself: with no picture, unreadable data or no
  // contest name, the house stays in view.
  if (!picture || !text || !Json::Read(*text, winner).empty() || winner.votingName.empty()) return;
  // "Cozy Loft" becomes the key "cozy_loft"; the plain name stands in where there is no
  // translation.
  const std::string key = Utilities::Replace(Utilities::ToLower(winner.votingName), " ", "_");
  contest->SetText(Utilities::InReadingOrder(
      {outside->translate("design_contest", "Design contest"), ":", " ", outside->translate(key, winner.votingName)}));
  player->Show(winner.playerName, winner.profileFaceName, winner.facebookId);
  room->Get<RoomPhoto>()->Show(picture);
  room->SetActive(true);
  weather->SetActive(false);
  constexpr float seconds = 0.2f;
  // Both parts start invisible and fade in together, also when a newer winner replaces the kept
  // one.
  for (SceneObject* part : {room.Get(), object}) {
    part->Get<CanvasGroup>()->alpha = 0;
    TweenAlpha(part, 1, seconds).RealTime();
  }
}
