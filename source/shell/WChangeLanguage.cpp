/*
 * Lists the table's languages as copies of one button and, on a tap, carries the choice to the
 * saved data, the texts, the notifications and other listeners before the window closes. The steps
 * of UpdateLanguage depend on their order, as some need the old language and others the new one.
 */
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
#include "foundation/DataTexts.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/EventBusType.h"
#include "foundation/SaveManager.h"
#include "services/LocalNotificationManager.h"
#include "services/LoyaltyFunctions.h"
#include "services/WrapperClass.h"
#include "shell/Constants.h"
#include "shell/Core.h"
#include "shell/Language.h"
#include "shell/LocalizationTable.h"
#include "shell/RightToLeft.h"

static const Registered<WChangeLanguage> registered;

void WChangeLanguage::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("childButton", childButton)("checkIconRT", checkIconRT);
}

void WChangeLanguage::OnFirstFrame() {
  std::vector<std::string> languages = LocalizationTable::Instance()->Languages();
  std::sort(languages.begin(), languages.end());
  for (const std::string& language : languages) AddLanguage(language);
  // Hidden only after the loop, so the copies are taken from a button that isn't switched off yet.
  childButton->object->SetActive(false);
}

void WChangeLanguage::AddLanguage(const std::string& language) {
  SceneObject* made = childButton->object->Copy(childButton->object->Parent());
  made->name = language;
  // Only the label changes: "JP" reads "ja", while the button's name and the saved choice stay
  // "JP".
  const std::string code = language == "JP" ? "ja" : Utilities::ToLower(language);
  made->GetBelow<Text>()->SetText(Utilities::InReadingOrder({code, " - ", LocalizationTable::NameOf(language)}));
  // The current language gets no click handler, so a tap on it neither saves anything nor closes
  // the window.
  if (language == LocalizationTable::Instance()->CurrentLanguage()) return ShowAsCurrent(*made);
  // Takes its own copy of the language, because the list in OnFirstFrame is gone by the time of a
  // tap.
  made->Get<Button>()->clicked.Add(this, [this, language] {
    UpdateLanguage(language);
    CloseWindow();
  });
}

void WChangeLanguage::ShowAsCurrent(SceneObject& button) {
  button.FindBelow("Face")->Get<Image>()->sprite = Sprite::Find("green_button");
  checkIconRT->SetParent(button.FindBelow("RadioButton"), SceneObject::Keeping::Local);
}

void WChangeLanguage::UpdateLanguage(const std::string& language) {
  const Core& core = *Core::Instance();
  LocalizationTable& table = *LocalizationTable::Instance();
  SaveManager::playerData().currentLanguage = language;
  Preferences::SetText(Constants::PP_LANGUAGE, language);
  Preferences::SetText(Constants::PP_BOARD_LANGUAGE, Language::NameOf(language));
  Preferences::Flush();
  SaveManager::SaveGame();
  // Has to come before SetCurrentLanguage, as the table still gives the old language here.
  core.localNotificationManager->LanguageUpdated(table.CurrentLanguage(), language);
  table.SetCurrentLanguage(language);
  WrapperClass::LogEvent("Change Language", {{"Value", language}}, true);
  // Sent after the table has changed, so that listeners who look up texts find the new language.
  EventBus::Instance().TriggerEvent(
      EventBusType::LOCALIZE_FORTUNE_WHEEL_REWARD,
      EventBusData::FortuneWheelRewardData2{SaveManager::playerData().privateData.fortuneWheelData.todayRewards});
  core.localNotificationManager->SubscribeTopic(Constants::PUSH_ALL);
  LoyaltyFunctions::StartSession();
}
