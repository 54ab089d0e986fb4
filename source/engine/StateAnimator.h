#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"

struct Clip;
class ClipPlayer;
class Fields;

// Shows its object in one of several states, each with a clip. Code chooses the state, or pulls a
// trigger that leads from some state to another.
class StateAnimator final : public Component {
 public:
  struct State {
    std::string name;
    const Clip* clip = nullptr;
    std::string next;  // the state that follows when the clip has ended

    void Describe(Fields& f);
  };
  struct Trigger {
    std::string name;
    std::string from;  // empty for any state
    std::string to;

    void Describe(Fields& f);
  };

  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnFrame() override;

  // The first one plays when the object is shown.
  std::vector<State> states;
  std::vector<Trigger> triggers;

  // False when there is no such state.
  bool Play(std::string_view state);
  const std::string& Current() const { return current; }
  // 1 at the end of the clip, and while the object is hidden; counts on over loops.
  float NormalizedTime() const;
  void SetTrigger(std::string_view trigger);

 private:
  const State* Find(std::string_view name) const;
  ClipPlayer& Player() const;

  std::string current;
};
