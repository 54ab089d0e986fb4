/*
 * Shows a message while something is awaited: a default from OnCreate, which InitWithData or a
 * later ChangeText replaces.
 */
#include "shell/windows/WLoading.h"

#include <string>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "foundation/Outside.h"

template struct Registered<WLoading>;

void WLoading::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("messageText", messageText);
}

void WLoading::OnCreate() { ChangeText(outside->translate("retrieving_your_data", "Retrieving your data")); }
// The data must hold a std::string; with another type any_cast throws.
void WLoading::InitWithData(const std::any& data) { ChangeText(std::any_cast<const std::string&>(data)); }
void WLoading::ChangeText(std::string_view text) { SetText(*messageText, text); }
