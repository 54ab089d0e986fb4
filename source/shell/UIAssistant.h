#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Event.h"
#include "foundation/kit/ComponentAssistant.h"

class CPanel;

// The pages of the board screen. A page is a choice of panels that are shown together; it may set
// the music and the game's speed, and players can go back to the one before.
class UIAssistant final : public ComponentAssistant<UIAssistant> {
 public:
  struct Page {
    std::string name;
    std::vector<Ref<CPanel>> panels;
    std::vector<Ref<CPanel>> ignoring_panels;
    std::string soundtrack = "-";  // none
    std::vector<std::string> tags;
    bool default_page = false;
    bool setTimeScale = true;
    float timeScale = 1;

    void Describe(Fields& f);
    bool HasTag(std::string_view tag) const;
  };

  void Describe(Fields& f) override;
  void OnCreate() override;

  void ShowPage(const Page& page, bool immediate = false);
  // The panels of the page that shows already, one after the other.
  void LetPanelsComeIn() const;
  void ShowPage(std::string_view pageName, bool immediate = false);
  void FreezPanel(std::string_view panelName, bool value = true);
  void SetPanelVisible(std::string_view panelName, bool visible, bool immediate = false);
  void HideAll(bool immediate = false);
  void ShowPreviousPage();
  CPanel* FindPanel(std::string_view panelName) const;
  const Page* GetCurrentPage() const;
  const Page* GetDefaultPage() const;

  std::vector<Ref<SceneObject>> UImodules;
  std::vector<Page> pages;
  Event<const Page&> onShowPage;

 private:
  const Page* FindPage(std::string_view pageName) const;

  std::vector<Ref<CPanel>> panels;
  std::vector<std::string> history;  // of pages, oldest first
};
