#include "shell/windows/HelpPages.h"

#include <algorithm>

#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/windows/WindowController.h"

void HelpPages::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("descriptionKeys", descriptionKeys)("description", description)("pictures", pictures)("dot", dot);
  f("prevBtn", prevBtn)("nextBtn", nextBtn)("closeBtn", closeBtn);
}

void HelpPages::OnFirstFrame() { ShowPage(); }

void HelpPages::ShowPage() {
  const auto page = static_cast<std::size_t>(currentTutorialIdx);
  const bool isLast = page + 1 == descriptionKeys.size();
  SetText(*description, outside->translate(descriptionKeys[page], ""));
  for (std::size_t i = 0; i < pictures->Children().size(); ++i) pictures->Children()[i]->SetActive(i == page);
  std::size_t place = 0;
  FillRows(*dot, descriptionKeys, [&](SceneObject& copy, const std::string&) {
    copy.Get<Image>()->sprite = Core::Instance()->WindowSprite(place++ == page ? "radio_button_on" : "radio_button");
  });
  prevBtn->SetActive(page > 0);
  nextBtn->SetActive(!isLast);
  closeBtn->SetActive(isLast || Seen());
  Controller()->closableByPressingBack = closeBtn->IsActive();
}

void HelpPages::OnButtonClick(std::string_view name) {
  const int last = static_cast<int>(descriptionKeys.size()) - 1;
  currentTutorialIdx = std::clamp(currentTutorialIdx + (name == "next" ? 1 : -1), 0, last);
  ShowPage();
  if (currentTutorialIdx == last) NoteSeen();
}

void HelpPages::NoteSeen() {
  bool& seen = Seen();
  if (seen) return;
  seen = true;
  SaveManager::SaveGame();
  WrapperClass::LogEvent(Report());
}
