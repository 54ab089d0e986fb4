#pragma once

#include <string>
#include <string_view>

#include "engine/Component.h"
#include "engine/RunState.h"

// A panel of the board screen, with its clips for being shown and hidden.
class CPanel final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDestroy() override;

  // No panel moves right now.
  static bool AtRest() { return *uiAnimation <= 0; }

  std::string hide;
  std::string show;
  // A frozen panel stays through changes of the page, until it is shown anew.
  bool freez = false;

  void SetVisible(bool visible, bool immediate = false);
  void Play(std::string_view clip);
  // Moves in once more after so many seconds. Nobody waits for it.
  void ComeIn(float delay);
  bool IsPlaying() const { return isPlaying; }

 private:
  void SetPlaying(bool on);
  Routine<> PlayClip(std::string clip);
  bool isPlaying = false;
  static RunState<int> uiAnimation;  // how many panels move
};
