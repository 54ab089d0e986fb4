#pragma once

#include <memory>
#include <string>

#include "engine/Callback.h"
#include "engine/Event.h"
#include "engine/Object.h"
#include "foundation/PublicData.h"

struct Sprite;

// Another player: what the cloud tells of them to everybody, read once, and their picture.
class UserData final : public Object {
 public:
  explicit UserData(std::string id);

  const std::string& Id() const { return id; }
  const PublicData& PlayerPublicData() const { return playerPublicData; }
  bool AlreadyFetchedData() const { return playerPublicData.currentLevelPlayed > 0; }

  // Reads the player once. A failed read can be made again.
  void FetchData(Callback<> onComplete = {});
  void FetchSocialPicture();
  const Sprite* profileFaceSprite = nullptr;

  // The player was read, or the picture has come.
  Event<const UserData&> DataChanged;

 private:
  std::string id;
  bool fetching = false;
  PublicData playerPublicData;
};
