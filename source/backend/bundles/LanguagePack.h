#pragma once

#include <string>
#include <string_view>

#include "engine/Callback.h"
#include "engine/Routine.h"

struct AssetBundle;

// Fonts for languages that the game's own don't cover. They come as one package, which then stays on this
// device. The list of languages says which fonts each of them needs.
namespace LanguagePack {

bool HasFonts(std::string_view language);
void Install(const AssetBundle& fonts);
// At the start, for a player whose language needs them: those that lie on this device. They come from an earlier run,
// or with the game's own cloud. Tells whether all are there now.
bool InstallKept(std::string_view language);
// Friends write in their own languages: fetches the fonts as soon as somebody's name or words lack them.
Routine<> FetchForOthers();

// Asks whether to download the fonts, and then does. The game speaks `language` once they are there. Else
// `onRefused` is called, after the player was told of a failure.
void Offer(const std::string& language, Callback<> onReady, Callback<> onRefused);

}  // namespace LanguagePack
