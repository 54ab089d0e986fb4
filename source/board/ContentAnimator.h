#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"

class ClipPlayer;
struct Clip;

// A component that may play these clips; templates are checked against the names.
struct IAnimated {
  virtual std::vector<std::string> GetAnimationNames() const = 0;
};

// Plays the clips of a board object by what happens to it: "Landing", "Destroying". A name that its
// template has no clip for does nothing.
class ContentAnimator final : public Component {
 public:
  struct Entry {
    std::string name;
    const ::Clip* clip = nullptr;

    void Describe(Fields& f);
  };

  void Describe(Fields& f) override;
  void OnCreate() override;

  void Play(std::string_view name);
  // To be awaited: lasts while the clip plays.
  While PlayAndWait(std::string_view name);
  void Stop(std::string_view name);
  // Lets the clip end its present round.
  void Complete(std::string_view name);
  // Plays it after what plays now.
  void CompleteAndPlay(std::string_view name);
  // This clip, or any.
  bool IsPlaying(std::string_view name) const;
  bool IsPlaying() const;
  void RemoveClip(std::string_view name);

  // All names that the object's components declare.
  std::vector<std::string> GetClipNames() const;

  std::vector<Entry> clips;
  bool ignoreTimeScale = false;

 private:
  const ::Clip* Find(std::string_view name) const;
  Routine<> FinishRound(std::string name);
  Routine<> PlayNext(std::string name);

  Ref<ClipPlayer> anim;
};
