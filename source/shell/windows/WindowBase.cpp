/*
 * Gives a window's own logic its link to the WindowController on the same object, and the common
 * ways to close, to wait and to write text. Closing goes through that controller to the window
 * manager.
 */
#include "shell/windows/WindowBase.h"

#include "engine/Button.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"

void WindowBase::Describe(Fields& f) { f.Operation<&WindowBase::OnButtonClick>("OnButtonClick", this); }

WindowController* WindowBase::Controller() const { return object->Get<WindowController>(); }
void WindowBase::CloseWindow() { Controller()->CloseWindow(); }

void WindowBase::CloseForNoData() {
  WindowManager* windows = &Windows();
  // Closed without animation and destroyed. The action names the manager and not this window,
  // since it opens a window that outlives this one.
  windows->CloseWindow(Controller(), false, true, {windows, [windows] { windows->ShowNoData(); }});
}

void WindowBase::ShowWaiting(Button& button, bool isWaiting) {
  // Asking for the state it is already in does nothing, so there is never a second spinner, nor a
  // search for one that isn't there.
  if (button.answers != isWaiting) return;
  button.answers = !isWaiting;
  button.object->FindBelow("Label")->Get<Text>()->SetEnabled(!isWaiting);
  if (!isWaiting) return button.object->Find("Waiting")->Destroy();
  SceneObject* spinner = Templates::Make("Common/Spinner", button.object);
  spinner->name = "Waiting";
  spinner->SetLocalScale(0.5f);
}

void WindowBase::SetText(Text& line, std::string_view text) {
  line.SetText(text);
  Utilities::CheckArabicMultiline(&line);
}

void WindowBase::ShowTitle(Text& line, std::string_view title) {
  line.object->Parent()->SetActive(!title.empty());
  SetText(line, title);
}
