/*
 * Checks whether the fonts of a language are there, and brings in missing ones from a package.
 * Offer asks the player and leaves the download to a window, InstallKept uses what is on the
 * device, and FetchForOthers waits in the background until fonts are lacking. The last two end in
 * Install, which writes the font files and adds them to the fallbacks. HasFonts reads those same
 * fallbacks, so it sees the change at once.
 */
#include "backend/bundles/LanguagePack.h"

#include <algorithm>
#include <vector>

#include "backend/bundles/AssetBundle.h"
#include "backend/bundles/DataBundles.h"
#include "backend/cloud/BackendManager.h"
#include "backend/cloud/CloudAddress.h"
#include "engine/Files.h"
#include "engine/Font.h"
#include "engine/SceneObject.h"
#include "engine/Setup.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "shell/language/Language.h"
#include "shell/windows/WDownloadLangPack.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"

namespace {

void TellOfFailure(const Callback<>& onRefused) {
  WindowManager* windows = Core::Instance()->windowManager;
  // The refusal is passed to the message window, so it isn't reported before the player has been
  // told.
  const auto tell = [windows, onRefused] { windows->ShowNoData(onRefused); };
  // The player may have closed it.
  if (!windows->IsWindowCurrentlyActive("WDownloadLangPack")) return tell();
  // The message comes as the callback of closing, so that it follows the download window.
  windows->CloseActiveWindow(true, {windows, tell});
}

void Download(const std::string& language, const Callback<>& onReady, const Callback<>& onRefused) {
  WindowManager* windows = &Windows();
  auto* window = windows->ShowWindow("AllScene/WDownloadLangPack")->Get<WDownloadLangPack>();
  // Both callbacks have to be set before the download starts, as a kept package can finish at
  // once.
  window->OnDownloadSuccess = onReady;
  window->OnDownloadFailed = {windows, [onRefused] { TellOfFailure(onRefused); }};
  window->InitAndDownload(language);
}

}  // namespace

// A font counts as there when its name occurs anywhere in a fallback's path. A language that needs
// none has all.
bool LanguagePack::HasFonts(std::string_view language) {
  const std::vector<std::string>& there = Font::Fallbacks();
  return std::ranges::all_of(Language::FontsOf(language), [&](const std::string& needed) {
    return std::ranges::any_of(there, [&](const std::string& font) { return font.find(needed) != font.npos; });
  });
}

// Fonts are read from files, so they are unpacked beside the kept packages. The game's own stay: names of
// players and a later change of language need them.
void LanguagePack::Install(const AssetBundle& fonts) {
  std::vector<std::string> all = Font::Fallbacks();
  for (const auto& [path, content] : fonts.texts) {
    const std::string file = Files::Below(Files::Cache() + "/fonts", path);
    // A file without an allowed path, or one that can't be written, is passed over, and the others
    // are still installed.
    if (file.empty() || !Files::Write(file, content)) continue;
    // Installing the same package twice doesn't list its files twice.
    if (std::ranges::find(all, file) == all.end()) all.push_back(file);
  }
  Font::SetFallbacks(all);
  Settings::Get().extensionFontLoaded = true;
}

bool LanguagePack::InstallKept(std::string_view language) {
  if (HasFonts(language)) return true;
  if (const AssetBundle* fonts = DataBundles::OpenKeptFonts())
    Install(*fonts);
  else if (Setup::Text("cloud.address") == CloudAddress::own)
    Install(AssetBundle::Read("font", Files::Read(Files::Built() + "/bundles/font").value_or("")));
  // Asked again, because a package may not hold every font that this language needs.
  return HasFonts(language);
}

Routine<> LanguagePack::FetchForOthers() {
  // Both must hold at the same time; a missing glyph without a network just keeps it waiting.
  co_await Until([] { return Font::WasLacking() && *BackendManager::IsOnline; });
  // Calls that only tell progress, or a failure, come without a package and change nothing.
  DataBundles::CheckAndDownloadFontAssets([](float, const AssetBundle* fonts) {
    if (fonts) Install(*fonts);
  });
}

void LanguagePack::Offer(const std::string& language, Callback<> onReady, Callback<> onRefused) {
  WindowManager* windows = &Windows();
  // The title's translation may be in capitals, so "DOWNLOAD" becomes "Download" for the button.
  const auto label = [](const char* key, const char* text) {
    return Utilities::ToTitleCase(Utilities::ToLower(outside->translate(key, text)));
  };
  // Members in braces are set in order: posAction has copied onRefused before negAction moves it
  // away.
  windows->ShowInfo(
      {.title = outside->translate("download", "DOWNLOAD"),
       .message = outside->translate("confirmation_language_pack", "Do you want to download this language pack?"),
       .posButtonText = label("download", "Download"),
       .negButtonText = label("cancel", "Cancel"),
       .posAction = {windows, [=] { Download(language, onReady, onRefused); }},
       .negAction = std::move(onRefused),
       .closeableByPressingBack = false});
}
