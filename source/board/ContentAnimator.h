#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"

class ClipPlayer;

// A component that may play these clips; templates are checked against the names.
struct IAnimated {
  virtual std::vector<std::string> GetAnimationNames() const = 0;
};

// Plays the clips of a board object by what happens to it: "Landing", "Destroying". They stand in the
// clip player on the same object. A name that has no clip there does nothing.
class ContentAnimator final : public Component {
 public:
  void Describe(Fields& f) override;

  void Play(std::string_view name);
  // To be awaited: lasts while the clip plays.
  While PlayAndWait(std::string_view name);
  void Stop(std::string_view name);
  // Lets the clip end its present round.
  void Complete(std::string_view name);
  // Plays it after what plays now, unless it is completed before that.
  void CompleteAndPlay(std::string_view name);
  // This clip, or any.
  bool IsPlaying(std::string_view name) const;
  bool IsPlaying() const;
  void RemoveClip(std::string_view name);

  // All names that the object's components declare.
  std::vector<std::string> GetClipNames() const;

  // Goes on while the game's speed is 0.
  bool ignoreTimeScale = false;

 private:
  ClipPlayer* Player() const;
  Routine<> FinishRound(std::string name);
  Routine<> PlayNext();

  std::string next;
  mutable Ref<ClipPlayer> anim;
};
