#pragma once

#include <memory>
#include <vector>

#include "engine/Component.h"

class Slider;
class Text;
class TournamentData;

// The prizes for points on the way through a tournament, along a bar. Those that were reached are paid one after the
// other when the player looks.
class TournamentProgressPoints final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(std::shared_ptr<TournamentData> shown);

 private:
  void ShowBar();
  void ShowPrizes();
  void PayNext();
  Routine<> Rise(Ref<SceneObject> earned);

  Ref<Slider> bar;
  Ref<Text> currentText;
  Ref<Text> targetText;
  Ref<SceneObject> prize;
  std::vector<Ref<SceneObject>> prizes;
  std::shared_ptr<TournamentData> tournament;
  bool isPaying = false;
};
