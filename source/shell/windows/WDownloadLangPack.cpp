/*
 * Downloads a font bundle through DataBundles and, once it is there, installs it and switches the
 * game's language. InitAndDownload notes the language and raises isDownloading, then OnProgress
 * receives the reports and takes the last steps. That flag tells a running download from an ended
 * one, so closing the window after a success isn't taken for a failure.
 */
#include "shell/windows/WDownloadLangPack.h"

#include <utility>

#include "backend/bundles/DataBundles.h"
#include "backend/bundles/LanguagePack.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Preferences.h"
#include "engine/Slider.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "shell/Constants.h"
#include "shell/language/LocalizationTable.h"
#include "shell/language/RightToLeft.h"

template struct Registered<WDownloadLangPack>;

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
  // The cast cuts the fraction off: 0.999 still reads 99%, and 100% appears only with a part of 1.
  SetText(*txtDescription,
          Utilities::InReadingOrder({outside->translate("download_language_pack", "Downloading language pack"),
                                     "...   ", std::to_string(static_cast<int>(part * 100)) + "%"}));
  downloadBar->SetValue(part);
  if (part < 1) return;
  if (!bundle) return DownloadFailed();
  // Cleared before CloseWindow, or OnWindowClosed would report a failure after the success.
  isDownloading = false;
  LanguagePack::Install(*bundle);
  LocalizationTable::Instance()->SetCurrentLanguage(languageDownload);
  Preferences::SetText(Constants::PP_LANGUAGE, languageDownload);
  OnDownloadSuccess();
  CloseWindow();
}

void WDownloadLangPack::DownloadFailed() {
  isDownloading = false;
  std::exchange(OnDownloadFailed, {})();
}

void WDownloadLangPack::OnWindowClosed() {
  if (isDownloading) DownloadFailed();
}
