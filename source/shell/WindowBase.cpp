/*
 * Passes a window's close request to the WindowController found through its own object, looked up
 * anew on each call, and hides the ribbon whenever the title is empty.
 */
#include "shell/WindowBase.h"

#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "shell/WindowController.h"

void WindowBase::Describe(Fields& f) { f.Operation<&WindowBase::OnButtonClick>("OnButtonClick", this); }

WindowController* WindowBase::Controller() const { return object->Get<WindowController>(); }
void WindowBase::CloseWindow() { Controller()->CloseWindow(); }

void WindowBase::ShowTitle(Text& line, std::string_view title) const {
  line.SetText(title);
  object->FindBelow("Ribbon")->SetActive(!title.empty());
}
