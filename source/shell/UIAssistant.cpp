/*
 * Switches between pages by showing the panels that a page lists and hiding the rest, and keeps
 * the names of shown pages in a history. OnCreate gathers the panels from this object and its
 * modules, and the other methods work on that list. Going back is a normal ShowPage followed by a
 * cut of the history, so both depend on the same check that no panel is moving.
 */
#include "shell/UIAssistant.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/World.h"
#include "shell/AudioAssistant.h"
#include "shell/CPanel.h"
#include "shell/windows/WindowManager.h"

template struct Registered<UIAssistant>;

namespace {

// Drops spaces as well as case, so that the tags "Main Menu" and "mainmenu" count as equal.
std::string Upper(std::string_view text) {
  std::string upper;
  for (const char letter : text)
    if (letter != ' ') upper += static_cast<char>(std::toupper(static_cast<unsigned char>(letter)));
  return upper;
}

bool Contains(const std::vector<Ref<CPanel>>& panels, const CPanel* panel) {
  return std::find(panels.begin(), panels.end(), panel) != panels.end();
}

}  // namespace

void UIAssistant::Page::Describe(Fields& f) {
  f("name", name)("panels", panels)("ignoring_panels", ignoring_panels)("soundtrack", soundtrack)("tags", tags);
  f("default_page", default_page)("setTimeScale", setTimeScale)("timeScale", timeScale);
}

bool UIAssistant::Page::HasTag(std::string_view tag) const {
  return std::any_of(tags.begin(), tags.end(), [&](const std::string& own) { return Upper(own) == Upper(tag); });
}

void UIAssistant::Describe(Fields& f) {
  f("UImodules", UImodules)("pages", pages);
  f.Operation<&UIAssistant::ShowPreviousPage>("ShowPreviousPage", this);
}

void UIAssistant::OnCreate() {
  const auto addPanels = [this](const SceneObject& root) {
    for (CPanel* panel : root.GetAllBelow<CPanel>(true)) panels.push_back(panel);
  };
  addPanels(*object);
  for (const Ref<SceneObject>& module : UImodules) addPanels(*module);
}

CPanel* UIAssistant::FindPanel(std::string_view panelName) const {
  for (CPanel* panel : panels)
    if (panel && panel->object->name == panelName) return panel;
  return nullptr;
}

// Names must match exactly, unlike tags. The result points into pages and is valid only until that
// list changes.
const UIAssistant::Page* UIAssistant::FindPage(std::string_view pageName) const {
  const auto page = std::find_if(pages.begin(), pages.end(), [&](const Page& one) { return one.name == pageName; });
  return page == pages.end() ? nullptr : &*page;
}

void UIAssistant::ShowPage(const Page& page, bool immediate) {
  constexpr std::size_t longest = 100;
  // While panels move the request is dropped, not kept for later. The page that shows already
  // isn't entered twice in a row.
  if (!CPanel::AtRest() || (!history.empty() && history.back() == page.name)) return;
  // Recorded before the panels change, so listeners of onShowPage already get the new page from
  // GetCurrentPage.
  history.push_back(page.name);
  if (history.size() > longest) history.erase(history.begin());

  for (CPanel* panel : panels) {
    if (!panel) continue;
    // A listed panel is shown even if it is frozen. Being frozen or ignored only spares a panel
    // from being hidden.
    if (Contains(page.panels, panel))
      panel->SetVisible(true, immediate);
    else if (!Contains(page.ignoring_panels, panel) && !panel->freez)
      panel->SetVisible(false, immediate);
  }
  onShowPage(page);
  if (page.soundtrack != "-") AudioAssistant::PlayMusic(page.soundtrack);
  // By default a page sets the speed to 1, which ends a slowdown or a stop that an earlier page
  // brought.
  if (page.setTimeScale) Clock::SetSpeed(page.timeScale);
}

void UIAssistant::ShowPage(std::string_view pageName, bool immediate) {
  if (const Page* page = FindPage(pageName)) ShowPage(*page, immediate);
}

void UIAssistant::LetPanelsComeIn() const {
  constexpr float first = 0.15f, each = 0.2f;
  // Three panels start after 0.15, 0.35 and 0.55 seconds. There has to be a current or a default
  // page.
  float delay = first;
  for (CPanel* panel : GetCurrentPage()->panels) {
    panel->ComeIn(delay);
    delay += each;
  }
}

void UIAssistant::FreezPanel(std::string_view panelName, bool value) {
  if (CPanel* panel = FindPanel(panelName)) panel->freez = value;
}

void UIAssistant::SetPanelVisible(std::string_view panelName, bool visible, bool immediate) {
  if (CPanel* panel = FindPanel(panelName)) panel->SetVisible(visible, immediate);
}

void UIAssistant::HideAll(bool immediate) {
  for (CPanel* panel : panels)
    if (panel) panel->SetVisible(false, immediate);
}

void UIAssistant::ShowPreviousPage() {
  // Checked here, too: if ShowPage refused, the cut below would still take two names away.
  if (!CPanel::AtRest() || history.size() < 2) return;
  ShowPage(history[history.size() - 2]);
  // From A, B, C the call above makes A, B, C, B; taking off two leaves A, B, with the shown page
  // last.
  history.resize(history.size() - 2);
  if (World::FindByName("Pause")) Windows().ShowWindow("Game/WGiveUp");
}

const UIAssistant::Page* UIAssistant::GetCurrentPage() const {
  return history.empty() ? GetDefaultPage() : FindPage(history.back());
}

const UIAssistant::Page* UIAssistant::GetDefaultPage() const {
  const auto page = std::find_if(pages.begin(), pages.end(), [](const Page& one) { return one.default_page; });
  return page == pages.end() ? nullptr : &*page;
}
