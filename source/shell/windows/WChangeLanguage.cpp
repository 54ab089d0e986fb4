#include "shell/windows/WChangeLanguage.h"

#include <algorithm>

#include "backend/bundles/LanguagePack.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Preferences.h"
#include "engine/Rows.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/SaveManager.h"
#include "services/LocalNotificationManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Constants.h"
#include "shell/language/Language.h"
#include "shell/language/LocalizationTable.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WChangeLanguage>;

void WChangeLanguage::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("childButton", childButton)("checkIconRT", checkIconRT);
}

void WChangeLanguage::OnFirstFrame() {
  std::vector<std::string> languages = LocalizationTable::Instance()->Languages();
  std::sort(languages.begin(), languages.end());
  FillRows(*childButton->object, languages,
           [this](SceneObject& row, const std::string& language) { ShowLanguage(row, language); });
}

void WChangeLanguage::ShowLanguage(SceneObject& row, const std::string& language) {
  row.name = language;
  const std::string code = language == "JP" ? "ja" : Utilities::ToLower(language);
  row.GetBelow<Text>()->SetText(Utilities::InReadingOrder({code, " - ", LocalizationTable::NameOf(language)}));
  if (language == LocalizationTable::Instance()->CurrentLanguage()) return ShowAsCurrent(row);
  row.FindBelow("Download")->SetActive(!LanguagePack::HasFonts(language));
  row.Get<Button>()->clicked.Add(this, [this, language] { Choose(language); });
}

void WChangeLanguage::Choose(const std::string& language) {
  WindowManager* windows = &Windows();
  CloseWindow();
  if (LanguagePack::HasFonts(language)) return UpdateLanguage(language);
  LanguagePack::Offer(language, {windows, [language] { UpdateLanguage(language); }},
                      {windows, [windows] { windows->ShowWindow("Title/WChangeLanguage"); }});
}

void WChangeLanguage::ShowAsCurrent(SceneObject& button) {
  button.FindBelow("Face")->Get<Image>()->sprite = Sprite::Find("green_button");
  checkIconRT->SetParent(button.FindBelow("RadioButton"), SceneObject::Keeping::Local);
}

void WChangeLanguage::UpdateLanguage(const std::string& language) {
  LocalizationTable& table = *LocalizationTable::Instance();
  SaveManager::playerData().currentLanguage = language;
  Preferences::SetText(Constants::PP_LANGUAGE, language);
  Preferences::SetText(Constants::PP_BOARD_LANGUAGE, Language::NameOf(language));
  Preferences::Flush();
  SaveManager::SaveGame();
  Notifications().LanguageUpdated(table.CurrentLanguage(), language);
  table.SetCurrentLanguage(language);
  WrapperClass::LogEvent("Change Language", {{"Value", language}});
  EventBus::Instance().TriggerEvent(
      EventBusType::LOCALIZE_FORTUNE_WHEEL_REWARD,
      EventBusData::FortuneWheelRewardData2{SaveManager::privateData().fortuneWheelData.todayRewards});
  Notifications().SubscribeTopic(Constants::PUSH_ALL);
  LoyaltyFunctions::StartSession();
}
