#pragma once

#include <any>
#include <string_view>

#include "engine/Component.h"

class Button;
class Text;
class WindowController;

// Base of every window's own logic. The window manager calls the hooks; data comes right after the
// window was made and before its first frame, and not at all when it is opened without.
class WindowBase : public Component {
 public:
  void Describe(Fields& f) override;

  virtual void OnWindowClosed() {}
  // After the opening was played.
  virtual void OnWindowOpen() {}
  virtual void OnWindowDeactivated() {}
  virtual void OnWindowActivated() {}
  // Shown without animation: also when it comes back to the top.
  virtual void OnWindowReactivated() {}
  virtual void InitWithData(const std::any& /*data*/) {}

  // Buttons in templates report themselves by a fixed name.
  virtual void OnButtonClick(std::string_view /*name*/) {}

 protected:
  WindowController* Controller() const;
  void CloseWindow();
  // For what can't be shown: closes at once, and then the player is told.
  void CloseForNoData();
  // Until the cloud has answered, a spinner stands in place of the label, which may be written anew meanwhile.
  static void ShowWaiting(Button& button, bool isWaiting);
  // Lays Arabic out as it reads, also where it wraps.
  static void SetText(Text& line, std::string_view text);
  // An empty title hides its ribbon.
  static void ShowTitle(Text& line, std::string_view title);
};
