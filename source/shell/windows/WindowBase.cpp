#include "shell/windows/WindowBase.h"

#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"

void WindowBase::Describe(Fields& f) { f.Operation<&WindowBase::OnButtonClick>("OnButtonClick", this); }

WindowController* WindowBase::Controller() const { return object->Get<WindowController>(); }
void WindowBase::CloseWindow() { Controller()->CloseWindow(); }

void WindowBase::CloseForNoData() {
  WindowManager* windows = &Windows();
  windows->CloseWindow(Controller(), false, true, {windows, [windows] { windows->ShowNoData(); }});
}

void WindowBase::SetText(Text& line, std::string_view text) {
  line.SetText(text);
  Utilities::CheckArabicMultiline(&line);
}

void WindowBase::ShowTitle(Text& line, std::string_view title) {
  line.object->Parent()->SetActive(!title.empty());
  SetText(line, title);
}
