#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Event.h"
#include "freedecor/FreeDecorDataRow.h"

struct Sprite;

// The catalogue of free decoration. It isn't there yet, so nobody can be given a piece of it.
class FreeDecorData final : public Component {
 public:
  // None until the catalogue was loaded.
  static FreeDecorData* Instance() { return nullptr; }

  std::map<std::string, FreeDecorDataRow> allData;  // by category and variant, "12-3"
  std::map<std::string, const Sprite*> decorSpriteDictionary;
  std::map<std::string, const Sprite*> clientBGSpriteDict;
  bool isDownloadFreeDecorAsset = false;
  Event<int, float> FreeDecorBundleDownload;  // a room, and how much of it is there

  // Whether a reward such as "1 free_decor:..." can be granted now, and the pieces that it may give.
  void CanGetFreeDecor(const std::string& /*reward*/, Callback<bool, std::vector<FreeDecorDataRow>> onComplete) {
    onComplete(false, {});
  }
  void AddFreeDecorItem(const std::vector<std::string>& /*rewards*/, bool /*useRewardWindow*/) {}
  // All pieces that stand in rooms of contests go back to the store room.
  void StoreAllContestDecorItem() {}
  void DownloadFreeDecorDataAsset(int /*roomIdx*/, Callback<> /*onComplete*/, Callback<> onFail) { onFail(); }
};
