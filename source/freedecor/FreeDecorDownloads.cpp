// How the catalogue's packages come, and stay.

#include <algorithm>

#include "backend/bundles/AssetBundleManager.h"
#include "backend/cloud/BackendManager.h"
#include "backend/http/WebRequestManager.h"
#include "engine/Patience.h"
#include "engine/Preferences.h"
#include "engine/Reply.h"
#include "engine/Sprite.h"
#include "foundation/DataTable.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Requirements.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "shell/Feature.h"
#include "shell/Settings.h"
#include "shell/windows/WLoading.h"
#include "shell/windows/WindowManager.h"

namespace {

// Where the hash of a downloaded package is remembered.
std::string HashKey(const std::string& name) { return "free_decor_hash_" + name; }

// The folder is the part of the name before the first underscore: "3-2_image" lies in "3-2".
// Downloading and looking up a kept copy both use this address, so changing it loses sight of
// everything kept under the old one.
std::string AddressOf(const std::string& name) {
  const std::string edition = Settings::Get().cheatActivate ? "prototype" : "production";
  return BackendManager::Endpoint("BUNNYCDN_Url") + "free_decor/assetbundle/" + edition + "/android/" +
         Utilities::Split(name, "_")[0] + "/" + name;
}

constexpr double longestDownload = 30;  // that the player has to wait for

bool IsPicture(const std::string& name) { return name.ends_with("_image"); }

// An owned piece has an id such as "3-2_0", whose first part names its catalogue row, here giving
// "3-2_image". Two placed copies of one row give the same name twice.
std::vector<std::string> PicturesIn(int room) {
  std::vector<std::string> pictures;
  for (const FreeDecorSaveData& piece : SaveManager::privateData().freeDecorSaveDatas)
    if (piece.freeDecorRoom == room && piece.hasPlaced)
      pictures.push_back(Utilities::Split(piece.uniqueId, "_")[0] + "_image");
  return pictures;
}

}  // namespace

// --- What is kept

// Rooms open their own pictures when they are shown.
void FreeDecorData::LoadDownloadedAsset() {
  for (auto& [name, isThere] : SaveManager::playerData().freeDecorDownloadIdDict) {
    // Only entries marked as there are checked. If the kept copy is gone, the flag falls back to
    // false and the package counts as missing again. For pictures a look at the cache is enough,
    // while the others are opened now because the catalogue is built from their rows.
    if (!isThere) continue;
    const std::string hash = Preferences::GetText(HashKey(name));
    isThere = IsPicture(name) ? AssetBundleManager::Instance()->IsVersionCached(AddressOf(name), hash) : LoadKept(name);
  }
}

void FreeDecorData::LoadPicturesOf(int room) {
  // A placed picture that can't be opened is marked as missing, even if it had no entry before, so
  // that FreeDecorAssetCanDownload lists it for this room.
  for (const std::string& name : PicturesIn(room))
    if (!Picture(name) && !LoadKept(name)) SaveManager::playerData().freeDecorDownloadIdDict[name] = false;
}

bool FreeDecorData::LoadKept(const std::string& name) {
  // Fetch remembered this hash when it took the package, and the kept copy is looked up by address
  // and hash together.
  const std::string hash = Preferences::GetText(HashKey(name));
  const AssetBundle* bundle = AssetBundleManager::Instance()->OpenKept(AddressOf(name), hash);
  return bundle && Take(name, *bundle);
}

namespace {

bool IsForThisVersion(const FreeDecorDataRow& row) {
  // Only the first requirement that mentions the version is checked. A row without one fits every
  // version.
  const auto version = std::ranges::find_if(
      row.Requirements, [](const std::string& text) { return text.find("min_game_version") != text.npos; });
  return version == row.Requirements.end() || Utilities::CheckRequirements(0, *version);
}

}  // namespace

bool FreeDecorData::Take(const std::string& name, const AssetBundle& bundle) {
  // Sprites are entered under their own names, not the package's, so a later sprite of the same
  // name replaces the earlier one. This comes before the row is read: a "_data" package with an
  // unreadable row still leaves its sprites here, though it counts as failed.
  for (const Sprite* sprite : bundle.sprites) decorSpriteDictionary[sprite->name] = sprite;
  if (!name.ends_with("_data")) return !bundle.sprites.empty();
  FreeDecorDataRow row;
  if (bundle.texts.empty() || !DataTable::Parse(name, bundle.texts[0].second, row)) return false;
  row.SetAttributeDictionary();
  // Every readable row gets into allData, but only those that fit this version into verifiedData,
  // from which random rewards are drawn.
  allData[row.Id()] = row;
  if (IsForThisVersion(row)) verifiedData[row.Id()] = row;
  return true;
}

// --- What is new

namespace {

// Older records kept two lists.
void MergeLists(PlayerData& player) {
  // The bare [] adds a missing entry as not there and leaves an existing flag alone. Emptying the
  // old lists makes the merge happen once.
  for (const std::string& name : std::exchange(player.freeDecorLatestDownloadId, {}))
    player.freeDecorDownloadIdDict[name];
  // This list comes second, so that a name in both lists ends up as there.
  for (const std::string& name : std::exchange(player.freeDecorDownloadedId, {}))
    player.freeDecorDownloadIdDict[name] = true;
}

}  // namespace

void FreeDecorData::InitDownloadId(Callback<> onComplete) {
  MergeLists(SaveManager::playerData());
  // The caller is answered even when nothing is asked, and hasNews then stays as it was. That is
  // how DownloadRoom can tell that the catalogue may be incomplete.
  if (!Settings::Get().enableFreeDecor || !BackendManager::IsAuthLoggedIn()) return onComplete();
  WebRequestManager::FreeDecorDataLatestVersion(
      SaveManager::playerData().freeDecorLatestUpdateTimeStamp,
      {this, [this, onComplete](std::optional<std::vector<std::string>> names, DateTime newest) {
         // Without names nothing is noted, neither the time nor hasNews, so the next occasion asks
         // again.
         if (names) NotePublished(*names, newest);
         onComplete();
       }});
}

void FreeDecorData::NotePublished(const std::vector<std::string>& names, DateTime newest) {
  auto& packages = SaveManager::playerData().freeDecorDownloadIdDict;
  bool& forgets = SaveManager::privateData().forceClearFreeDecorDownloadList;
  // Everything known so far counts as there, once. This has to come before the new names are
  // entered, or they would be marked as there, too.
  if (forgets) {
    for (auto& [name, isThere] : packages) isThere = true;
    forgets = false;
  }
  // Who asked twice hears all of it twice, and may have it by then.
  DateTime& known = SaveManager::playerData().freeDecorLatestUpdateTimeStamp;
  if (known < newest)
    for (const std::string& name : names) packages[name] = false;
  known = newest;
  SaveManager::SaveGame();
  hasNews = true;
}

static void AskForNews() {
  if (!FreeDecorData::Instance()->hasNews) FreeDecorData::Instance()->InitDownloadId({});
}
// Another record brings its own packages and time stamp, so what was heard for the old one no
// longer holds. With hasNews cleared, the next time the home screen is online asks again.
static const Feature catalogueFeature("catalogue", {.onHomeOnline = &AskForNews, .onRecordReplaced = [] {
                                                      FreeDecorData::Instance()->hasNews = false;
                                                    }});

std::vector<std::string> FreeDecorData::FreeDecorAssetCanDownload(int room) {
  // Pictures are listed only if a piece placed in this room shows them; all other packages are
  // listed whenever they are not there.
  const std::vector<std::string> placed = PicturesIn(room);
  std::vector<std::string> missing;
  for (const auto& [name, isThere] : SaveManager::playerData().freeDecorDownloadIdDict)
    if (!isThere && (!IsPicture(name) || std::ranges::find(placed, name) != placed.end())) missing.push_back(name);
  return missing;
}

// --- Downloads

void FreeDecorData::Fetch(const std::string& name, Callback<bool> onDone) {
  const auto take = [=, this](float progress, const AssetBundle* bundle) {
    // Calls below 1 only tell the progress. The one at 1 brings the package, or null if it failed.
    if (progress < 1) return;
    const bool isGood = bundle && Take(name, *bundle);
    // Hash and flag are set only after Take has accepted the package, so a bad one stays missing
    // and is tried again. Nothing is saved here: Download and FetchInTime save once at their end.
    if (isGood) {
      Preferences::SetText(HashKey(name), bundle->hash);
      SaveManager::playerData().freeDecorDownloadIdDict[name] = true;
    }
    onDone(isGood);
  };
  AssetBundleManager::Instance()->DownloadBundle(AddressOf(name), "", {this, take});
}

// Only these: the first row of the catalogue would mean that all of it is there.
void FreeDecorData::FetchPreviews(const std::vector<std::string>& ids) {
  for (const std::string& id : ids)
    if (!Picture(id + "_preview")) Fetch(id + "_preview", {});
}

void FreeDecorData::DownloadFreeDecorDataAsset(std::vector<std::string> names, int room, Callback<> onComplete,
                                               Callback<> onFail) {
  StartRoutine(Download(std::move(names), room, std::move(onComplete), std::move(onFail)));
}

void FreeDecorData::DownloadFreeDecorDataAsset(int room, Callback<> onComplete, Callback<> onFail) {
  StartRoutine(DownloadRoom(room, std::move(onComplete), std::move(onFail)));
}

// Without the catalogue nothing would seem to be missing. Whoever taps twice waits for the first download, and has
// nothing more to fetch.
Routine<> FreeDecorData::DownloadRoom(int room, Callback<> onComplete, Callback<> onFail) {
  const Reply<> isAsked;
  if (!hasNews) {
    InitDownloadId(isAsked.To(this));
    co_await Until(isAsked);
  }
  // The list of missing packages is made only after a running download has ended, so that what it
  // brought is not fetched again.
  co_await While([this] { return isDownloadFreeDecorAsset; });
  // If the question failed and no row is loaded, the list of missing packages can be empty, and
  // Download would report success for it. In that case onFail takes the place of onComplete.
  const bool isKnown = hasNews || !allData.empty();
  co_await Download(FreeDecorAssetCanDownload(room), room, isKnown ? onComplete : onFail, onFail);
}

Routine<> FreeDecorData::Download(std::vector<std::string> names, int room, Callback<> onComplete, Callback<> onFail) {
  constexpr int mostAtATime = 5;
  struct Progress {
    int running = 0, ended = 0, failed = 0;
  };
  const auto progress = std::make_shared<Progress>();
  // One download runs at a time; later ones wait here for the flag.
  co_await While([this] { return isDownloadFreeDecorAsset; });
  isDownloadFreeDecorAsset = true;
  for (const std::string& name : names) {
    co_await While([progress] { return progress->running >= mostAtATime; });
    // Counted before Fetch, because an answer that comes at once lowers the number again.
    ++progress->running;
    Fetch(name, {this, [this, progress, room, count = static_cast<int>(names.size())](bool isGood) {
                   --progress->running;
                   progress->failed += isGood ? 0 : 1;
                   // The last package doesn't report: with four names listeners hear 0.25, 0.5 and
                   // 0.75 here, and 1 only at the very end. With no names they hear just the 1.
                   if (++progress->ended < count)
                     FreeDecorBundleDownload(room, static_cast<float>(progress->ended) / static_cast<float>(count));
                 }});
  }
  co_await While([progress] { return progress->running > 0; });
  // The flag is cleared before anyone is told, so that a listener can start the next download
  // straight away.
  isDownloadFreeDecorAsset = false;
  SaveManager::SaveGame();
  FreeDecorBundleDownload(room, 1);
  progress->failed == 0 ? onComplete() : onFail();
}

void FreeDecorData::DownloadFreeDecorAsset(std::vector<std::string> names, Callback<> onDownloadSuccess,
                                           Callback<> onTimeout, Callback<> onDownloadFailed, bool useLoadingWindow) {
  StartRoutine(DownloadInTime(std::move(names), std::move(onDownloadSuccess), std::move(onTimeout),
                              std::move(onDownloadFailed), useLoadingWindow));
}

Routine<> FreeDecorData::DownloadInTime(std::vector<std::string> names, Callback<> onSuccess, Callback<> onTimeout,
                                        Callback<> onFailed, bool useLoadingWindow) {
  Ref<WLoading> loading;
  if (useLoadingWindow) loading = Windows().ShowLoading(outside->translate("downloading", "Downloading"));
  const Reply<> isThere, hasFailed;
  // Progress of these packages is reported as that of room 0.
  DownloadFreeDecorDataAsset(std::move(names), 0, isThere.To(this), hasFailed.To(this));
  // Running out of time ends only the waiting. The download goes on, and the time spent behind an
  // earlier download counts as well.
  co_await CameWithin(longestDownload, [&] { return isThere() || hasFailed(); });
  if (loading) loading->CloseWindow();
  isThere() ? onSuccess() : hasFailed() ? onFailed() : onTimeout();
}

void FreeDecorData::DownloadFreeDecorImage(int category, int variant, Callback<> onComplete, Callback<> onFailed) {
  const std::string name = std::to_string(category) + "-" + std::to_string(variant) + "_image";
  // A picture that is open or kept needs neither a window nor the network.
  if (Picture(name) || LoadKept(name)) return onComplete();
  StartRoutine(FetchInTime(name, std::move(onComplete), std::move(onFailed)));
}

// What comes too late is there for the next try.
Routine<> FreeDecorData::FetchInTime(std::string name, Callback<> onComplete, Callback<> onFailed) {
  const Ref<WLoading> loading = Windows().ShowLoading(outside->translate("downloading", "Downloading"));
  const Reply<bool> isGood;
  Fetch(name, isGood.To(this));
  co_await CameWithin(longestDownload, isGood);
  // Keeps the flag that Fetch set if the picture came in time.
  SaveManager::SaveGame();
  if (loading) loading->CloseWindow();
  // The call tells whether an answer came, the star what it was. No answer and a bad one both end
  // in onFailed.
  isGood() && *isGood ? onComplete() : onFailed();
}
