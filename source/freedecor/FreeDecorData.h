#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Callback.h"
#include "engine/DateTime.h"
#include "engine/Event.h"
#include "engine/OrderedMap.h"
#include "foundation/Singleton.h"
#include "freedecor/FreeDecorDataRow.h"

struct AssetBundle;
struct FreeDecorSaveData;
struct Sprite;

// The catalogue of free decoration, which comes in packages: of each piece its row ("12-3_data"), the picture
// for lists ("12-3_preview") and the one for rooms ("12-3_image"). It is empty until the player has downloaded the
// own room: who sells or promises a piece asks first whether it can be given.
//   FreeDecorData& catalogue = *FreeDecorData::Instance();
//   if (catalogue.CanGetFreeDecor("free_decor_max_25:1")) catalogue.AddFreeDecorItem("free_decor_max_25:1", true);
class FreeDecorData final : public Singleton<FreeDecorData> {
 public:
  // --- Pieces, by category and variant: "12-3"
  std::map<std::string, FreeDecorDataRow> allData;
  std::map<std::string, FreeDecorDataRow> verifiedData;  // without those that need a newer game
  // None when there is no such piece or picture.
  const FreeDecorDataRow* Find(const std::string& id) const;
  const Sprite* Picture(const std::string& name) const;
  std::map<std::string, const Sprite*> decorSpriteDictionary;
  // Where in each category a piece is free once.
  static const std::vector<int> freeItemCategoryList;

  // --- What pieces are like
  void CollectAttributeFromDecorData();
  OrderedMap<std::string, std::vector<std::string>> attributeData;       // "color": "blue", "red"
  OrderedMap<std::string, std::vector<std::string>> subAttributeWithID;  // "blue": "12-3", "1-1"
  std::string GetSubAttributeKeyByValue(const std::string& value) const;

  // --- Rewards. "free_decor:2" are any two pieces, "free_decor:1 15-5" is a certain one, "free_decor_max_25:1" costs
  // 25 gems at most, "free_decor_min_90:1" at least 90, "free_decor_tier_1:1" lies in a band of prices, and
  // "free_decor_event:1" belongs to the contest that the player takes part in.
  // Whether it can be given now, and what it would be.
  bool CanGetFreeDecor(const std::string& reward, std::vector<FreeDecorDataRow>* pieces = nullptr) const;
  // All furniture among these rewards can be given.
  static bool CanGiveAll(const std::vector<std::string>& rewards);
  // Gives them, and shows them in a window if wished. The answer names what was given. What the catalogue lacks stays
  // owed until the own room was downloaded.
  std::vector<FreeDecorDataRow> AddFreeDecorItem(const std::string& reward, bool useRewardWindow);
  std::vector<FreeDecorDataRow> AddFreeDecorItem(const std::vector<std::string>& rewards, bool useRewardWindow,
                                                 const std::string& title = {}, const std::string& desc = {});
  // Up to so many different pieces, in any order; below 0 all. Without candidates any may come. Those that name the
  // contest are left out, or nothing but them comes.
  std::vector<FreeDecorDataRow> GetRandomFreeDecorItem(int count, std::vector<FreeDecorDataRow> candidates = {},
                                                       const std::string& contest = {}, bool exclude = false) const;
  // For cards: how many, and which if it's certain.
  struct FreeDecorReward {
    int amount = 0;
    int categoryIdx = -1;
    int variantIdx = -1;
    bool isEventDecor = false;
  };
  static std::vector<FreeDecorReward> ParseFreeDecorReward(const std::vector<std::string>& rewards);

  // --- What the player owns. The caller saves.
  static std::string CreateNewDecor(const FreeDecorDataRow& row);
  static FreeDecorSaveData* FindOwned(const std::string& uniqueId);
  // As the room was saved last.
  static int CountPlaced(int room);
  // All pieces that stand in rooms of contests go back to the inventory.
  static void StoreAllContestDecorItem();

  // --- Packages
  // At the start: opens what earlier runs have downloaded.
  void LoadDownloadedAsset();
  // Asks the content server what is new. Comes to an end in every case.
  void InitDownloadId(Callback<> onComplete);
  // Whether it has answered since this record became the player's.
  bool hasNews = false;
  // Enters a room of free decoration once all of it is there; before that the player is asked to download it. Who
  // gives up hears `onCancel`.
  void CheckFreeDecorClientData(int room, Callback<bool> onComplete, Callback<bool> onCancel = {});
  // Goes there at once.
  static void EnterRoom(int room);
  bool IsRoomThere(int room) const { return !allData.empty() && FreeDecorAssetCanDownload(room).empty(); }
  // What a room still needs: all rows and previews, and the pictures of what stands in it.
  static std::vector<std::string> FreeDecorAssetCanDownload(int room);
  // One download at a time, the next one waits. `onFail` comes when any package is missing in the end.
  void DownloadFreeDecorDataAsset(std::vector<std::string> names, int room, Callback<> onComplete, Callback<> onFail);
  // The same with all that the room needs once it's its turn.
  void DownloadFreeDecorDataAsset(int room, Callback<> onComplete, Callback<> onFail);
  // The same for callers that can't wait for long. One of the three comes, once.
  void DownloadFreeDecorAsset(std::vector<std::string> names, Callback<> onDownloadSuccess, Callback<> onTimeout,
                              Callback<> onDownloadFailed, bool useLoadingWindow);
  // Pictures for lists, of pieces that can be won before the catalogue is there.
  void FetchPreviews(const std::vector<std::string>& ids);
  // The picture for rooms.
  void DownloadFreeDecorImage(int category, int variant, Callback<> onComplete, Callback<> onFailed);
  // Pictures that lie on this device, of what stands in the room.
  void LoadPicturesOf(int room);
  bool isDownloadFreeDecorAsset = false;
  // A room, and how much of it is there: 1 is the end, also of a failure.
  Event<int, float> FreeDecorBundleDownload;

  // --- Rooms of contests, by the name of their package
  std::map<std::string, const Sprite*> decorBGSpriteDict;   // empty
  std::map<std::string, const Sprite*> clientBGSpriteDict;  // as lists show them

 private:
  friend class Singleton<FreeDecorData>;
  void OnSingletonCreated();
  void NotePublished(const std::vector<std::string>& names, DateTime newest);
  bool LoadKept(const std::string& name);
  bool Take(const std::string& name, const AssetBundle& bundle);
  void Fetch(const std::string& name, Callback<bool> onDone);
  Routine<> Download(std::vector<std::string> names, int room, Callback<> onComplete, Callback<> onFail);
  Routine<> DownloadRoom(int room, Callback<> onComplete, Callback<> onFail);
  Routine<> FetchInTime(std::string name, Callback<> onComplete, Callback<> onFailed);
  Routine<> DownloadInTime(std::vector<std::string> names, Callback<> onSuccess, Callback<> onTimeout,
                           Callback<> onFailed, bool useLoadingWindow);

  struct Order;
  // What it chooses from; none when it can't be met.
  std::vector<FreeDecorDataRow> Choice(const Order& order) const;
  std::vector<FreeDecorDataRow> Choose(const Order& order) const;
  static std::vector<FreeDecorDataRow> ForSale(const std::vector<FreeDecorDataRow>& rows, const std::string& contest,
                                               bool exclude);
};
