#pragma once

#include <memory>

#include "board/Status.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "session/FieldEvents.h"

class Image;
class Text;
class TournamentData;

// Shows in a level what it counts for the player's tournament.
class TournamentCounter final : public Component, public ExplainsItself {
 public:
  void Describe(Fields& f) override;
  void Show(std::shared_ptr<TournamentData> shown);
  bool ExplainOnce() override;  // beginners only

 private:
  void OnStatus(Status status, int value);
  void OnMoves(int left);
  void Explain();
  Routine<> Praise();

  Ref<Text> amount;
  Ref<Image> target;
  Ref<SceneObject> bonus;
  std::shared_ptr<TournamentData> tournament;
  Status counted = Status::earn_points;
  bool isPraising = false;
  int lastPraised = 0;
};
