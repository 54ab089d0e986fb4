#include "shell/WChangeLanguage.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Preferences.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "services/LocalNotificationManager.h"
#include "services/WrapperClass.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/LocalizationTable.h"

static const Registered<WChangeLanguage> registered;

namespace {
LocalizationTable& Table() { return *Core::Instance()->localizationTable->Get<LocalizationTable>(); }
}  // namespace

void WChangeLanguage::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("childButton", childButton);
}

void WChangeLanguage::OnFirstFrame() {
  std::vector<std::string> languages = Table().Languages();
  std::sort(languages.begin(), languages.end());
  for (const std::string& language : languages) AddLanguage(language);
  childButton->object->SetActive(false);
}

void WChangeLanguage::AddLanguage(const std::string& language) {
  std::string code = language;
  for (char& letter : code) letter = static_cast<char>(std::tolower(static_cast<unsigned char>(letter)));
  SceneObject* made = childButton->object->Copy(childButton->object->Parent());
  made->name = language;
  const std::string name = Utilities::ToTitleCaseWithSpaces(Utilities::GetTranslationText("language_" + code, ""));
  made->GetBelow<Text>()->SetText((language == "JP" ? "ja" : code) + " - " + name);
  const bool isCurrent = language == Table().CurrentLanguage();
  if (isCurrent) made->FindBelow("Face")->Get<Image>()->sprite = Sprite::Find("green_button");
  made->Get<Button>()->clicked.Add(this, [this, language, isCurrent] {
    if (isCurrent) return;
    UpdateLanguage(language);
    CloseWindow();
  });
}

void WChangeLanguage::UpdateLanguage(const std::string& language) {
  const Core& core = *Core::Instance();
  SaveManager::playerData().currentLanguage = language;
  Preferences::SetText(Constants::PP_LANGUAGE, language);
  Preferences::Flush();
  SaveManager::SaveGame();
  core.localNotificationManager->LanguageUpdated(Table().CurrentLanguage(), language);
  Table().SetCurrentLanguage(language);
  WrapperClass::LogEvent("Change Language", {{"Value", language}}, true);
  core.localNotificationManager->SubscribeTopic(Constants::PUSH_ALL);
}
