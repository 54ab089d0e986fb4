#pragma once

#include <string>

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

class Slider;
class Text;
struct AssetBundle;

// Fetches the fonts of a language and then switches the game to it.
class WDownloadLangPack final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnWindowClosed() override;

  // To be set before the download begins. Exactly one of them is called.
  Callback<> OnDownloadSuccess;
  Callback<> OnDownloadFailed;
  void InitAndDownload(const std::string& language);
  void DownloadFailed();

  Ref<Text> txtDescription;
  Ref<Slider> downloadBar;

 private:
  void OnProgress(float part, const AssetBundle* bundle);

  std::string languageDownload;
  bool isDownloading = false;
};
