/*
 * Restarts the selected level on a click, but ignores clicks while the panels are not at rest.
 */
#include "spare/StartLevelButton.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "session/SessionAssistant.h"
#include "shell/CPanel.h"

template struct Registered<StartLevelButton>;

void StartLevelButton::Describe(Fields& f) { f.Operation<&StartLevelButton::OnClick>("OnClick", this); }

void StartLevelButton::OnClick() {
  if (CPanel::AtRest()) SessionAssistant::main->StartSelected();
}
