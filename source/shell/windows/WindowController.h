#pragma once

#include <functional>
#include <string>

#include "engine/Callback.h"
#include "engine/Component.h"
#include "engine/Vector2.h"

// Sits on the root of every window and moves it in and out. A closing window takes no more touches.
class WindowController final : public Component {
 public:
  void Describe(Fields& f) override;

  bool closableByPressingBack = true;
  // It takes the whole screen: the home's buttons leave it, and come back by themselves once no window is open.
  bool clearsHome = false;
  // What lies behind it gets dark. One that speaks of just that leaves it bright.
  bool darkens = true;
  // A new one takes the place of the last, also of one that lies below others.
  bool isSingle = false;
  std::string sound = "window_appears";  // as it opens; empty for none
  // Seconds until it is seen. It takes the taps at once, but what is over sooner doesn't flash up.
  float delay = 0;

  void ShowWindow(Vector2 position = {}, bool useAnim = true, Callback<> activatedAction = {});
  void CloseWindow(bool useAnim, bool destroyOnClose, Callback<> closedAction = {});
  void CloseWindow() { CloseWindow(true, true); }
  void Close() { CloseWindow(); }  // for close buttons
  bool IsTweening() const { return isTweening; }

  // Both move in real time, also while the game's speed is 0.
  void AnimateShowWindow(Vector2 position, std::function<void()> onComplete);
  void AnimateCloseWindow(std::function<void()> onComplete, std::function<void()> onDeactivate);

 private:
  bool isTweening = false;
};
