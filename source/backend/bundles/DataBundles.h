#pragma once

#include "backend/bundles/AssetBundle.h"
#include "engine/Callback.h"
#include "engine/Reply.h"

struct StoredBundle;

// Brings the game's tables and fonts up to date with packages of the content server. Whoever asks hears
// of the end in every case.
namespace DataBundles {

// All tables, and the pictures of the rooms in them. `onProgress` gets how many packages with tables were taken over,
// and of how many; the answer is whether all of them were.
Reply<bool> Update(Callback<int, int> onProgress = {});
// Only the list of packages.
void ReFetchAssetBundleManifest(Callback<bool> onDone);

// Fonts for languages that the game's own don't cover.
void CheckAndDownloadFontAssets(Callback<float, const AssetBundle*> onProgress);
StoredBundle Fonts();
// Those that an earlier run has downloaded, or none.
const AssetBundle* OpenKeptFonts();

}  // namespace DataBundles
