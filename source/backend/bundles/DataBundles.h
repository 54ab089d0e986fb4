#pragma once

#include "backend/bundles/AssetBundle.h"
#include "engine/Callback.h"
#include "engine/Event.h"
#include "engine/RunState.h"

struct StoredBundle;

// Brings the game's tables and fonts up to date with packages of the content server. Whoever asks hears
// of the end in every case.
namespace DataBundles {

// One for each package that was taken over.
extern RunState<Event<>> OnABDataFinishDownloadEvent;

// Loads the manifest, then all packages with tables. `onStart` gets their number, or -1 when there is no
// manifest; `onEnd` whether all of them have come.
void DownloadAssetBundleData(Callback<int> onStart, Callback<bool> onEnd);
void ReFetchAssetBundleManifest(Callback<bool> onDone);
void FetchAssetBundleData(Callback<int> onStart, Callback<bool> onEnd);

// Fonts for languages that the game's own don't cover.
void CheckAndDownloadFontAssets(Callback<float, const AssetBundle*> onProgress);
StoredBundle Fonts();
// Those that an earlier run has downloaded, or none.
const AssetBundle* OpenKeptFonts();

}  // namespace DataBundles
