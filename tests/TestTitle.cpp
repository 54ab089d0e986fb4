#include "GameFixture.h"
#include "engine/Scenes.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "engine/World.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "shell/SceneID.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WChangeName.h"
#include "shell/windows/WindowManager.h"

TEST_CASE_FIXTURE(Game, "a name is kept as it was typed, without blanks around it") {
  Core::Instance()->Init();
  std::string& name = SaveManager::playerData().publicData.playerName;
  const auto type = [&](const char* typed) {
    auto* window =
        Core::Instance()->windowManager->ShowWindow("Title/WChangeName", WChangeNameData())->Get<WChangeName>();
    Frames(0.3f);
    window->nameInput->SetValue(typed);
    window->OnButtonClick("ok");
    const std::string shown = window->displayText->text;
    Core::Instance()->windowManager->CloseAllWindow();
    Frames(0.1f);
    return shown;
  };
  type(" Mia Wind  ");
  CHECK(name == "Mia Wind");
  type("\u3000 ");
  CHECK(name == "Mia Wind");
  const std::string arabic = "ليلى";
  CHECK(type(arabic.c_str()) == Utilities::TryFixArabicText(arabic));
  CHECK(name == arabic);
}
