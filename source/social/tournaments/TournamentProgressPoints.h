#pragma once

#include <memory>
#include <vector>

#include "engine/Component.h"
#include "engine/Tween.h"

class Slider;
class Text;
class TournamentData;

// The prizes for points on the way through a tournament, along a bar that fills before the player's eyes. Those that
// were reached are paid one after the other, also once the tournament is over.
class TournamentProgressPoints final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(std::shared_ptr<TournamentData> shown);

 private:
  std::size_t Claimed() const;
  void ShowPrizes();
  void FillBar();
  void ShowTarget();
  Routine<> PayReached();
  Tween Open(std::size_t next);
  void Rise(std::size_t earned);

  Ref<Slider> bar;
  Ref<Text> currentText;
  Ref<Text> targetText;
  Ref<SceneObject> prize, ring;
  std::vector<Ref<SceneObject>> prizes;
  std::shared_ptr<TournamentData> tournament;
};
