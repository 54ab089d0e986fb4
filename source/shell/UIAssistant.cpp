#include "shell/UIAssistant.h"

#include "engine/Classes.h"

static const Registered<UIAssistant> registered;

void UIAssistant::Describe(Fields&) {}
void UIAssistant::OnCreate() {}
void UIAssistant::OnFrame() {}
void UIAssistant::ShowPage(const Page&, bool) {}
void UIAssistant::ShowPage(std::string_view, bool) {}
void UIAssistant::HideAll(bool) {}
const UIAssistant::Page* UIAssistant::GetDefaultPage() const { return nullptr; }
