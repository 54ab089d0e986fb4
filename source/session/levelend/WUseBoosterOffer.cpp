/*
 * Shows the icon of one booster and enters that booster for the next try as soon as the window
 * gets its data; "ok" only leads on to the next window.
 */
#include "session/levelend/WUseBoosterOffer.h"

#include "board/levels/LevelData.h"
#include "developer/TestingManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WUseBoosterOffer>;

void WUseBoosterOffer::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("icon", icon);
}

void WUseBoosterOffer::InitWithData(const std::any& data) {
  // The data must hold the row itself: for another type, even a pointer to a row, the cast throws.
  const auto& row = std::any_cast<const BoosterDataRow&>(data);
  icon->sprite = Core::Instance()->IconSprite(row.Sprite);
  LevelData::Instance()->usedBoosterID.push_back(row);
  WrapperClass::LogEvent("Show Offer UseBooster");
}

void WUseBoosterOffer::OnButtonClick(std::string_view name) {
  if (name != "ok") return;
  CloseWindow();
  Windows().ShowWindow(TestingManager::TESTING_BUILD() ? "Decor/WHeadStartBooster" : "Game/WRetryLevel");
}
