/*
 * Shows the progress while a package of fonts is fetched, then unpacks the fonts to files, makes
 * them the fallbacks and only then switches and stores the language. InitAndDownload starts it,
 * and OnProgress carries it on to success or failure. Both ends clear isDownloading, which makes
 * later progress be ignored and lets OnWindowClosed tell a broken-off download from a finished
 * one.
 */
#include "backend/bundles/WDownloadLangPack.h"

#include <utility>

#include "backend/bundles/DataBundles.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Files.h"
#include "engine/Font.h"
#include "engine/Preferences.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "shell/Constants.h"
#include "shell/Settings.h"
#include "shell/language/LocalizationTable.h"

static const Registered<WDownloadLangPack> registered;

void WDownloadLangPack::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("txtDescription", txtDescription)("downloadBar", downloadBar);
}

void WDownloadLangPack::InitAndDownload(const std::string& language) {
  languageDownload = language;
  isDownloading = true;
  SetText(*txtDescription, outside->translate("download_language_pack", "Downloading language pack") + "...");
  DataBundles::CheckAndDownloadFontAssets({this, &WDownloadLangPack::OnProgress});
}

void WDownloadLangPack::OnProgress(float part, const AssetBundle* bundle) {
  if (!isDownloading) return;
  SetText(*txtDescription, outside->translate("download_language_pack", "Downloading language pack") + "...   " +
                               std::to_string(static_cast<int>(part * 100)) + "%");
  downloadBar->SetValue(part);
  // Below 1 this is mere progress; whether a package came is judged only at 1.
  if (part < 1) return;
  if (!bundle) return DownloadFailed();
  // Cleared before the window closes, or OnWindowClosed would report a failure after a success.
  isDownloading = false;
  Install(*bundle);
  LocalizationTable::Instance()->SetCurrentLanguage(languageDownload);
  Preferences::SetText(Constants::PP_LANGUAGE, languageDownload);
  OnDownloadSuccess();
  CloseWindow();
}

// Fonts are read from files, so they are unpacked beside the kept packages.
void WDownloadLangPack::Install(const AssetBundle& bundle) {
  std::vector<std::string> fonts;
  for (const auto& [path, content] : bundle.texts) {
    // A path for which Below gives nothing is skipped, and so is a file that can't be written; the
    // other fonts are still installed.
    const std::string file = Files::Below(Files::Cache() + "/fonts", path);
    if (!file.empty() && Files::Write(file, content)) fonts.push_back(file);
  }
  Font::SetFallbacks(fonts);
  Settings::Get().extensionFontLoaded = true;
}

void WDownloadLangPack::DownloadFailed() {
  isDownloading = false;
  std::exchange(OnDownloadFailed, {})();
}

void WDownloadLangPack::OnWindowClosed() {
  if (isDownloading) DownloadFailed();
}
