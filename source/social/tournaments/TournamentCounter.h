#pragma once

#include <memory>

#include "board/Status.h"
#include "engine/Component.h"
#include "engine/Routine.h"
#include "session/FieldEvents.h"

class Image;
class Text;
class TournamentData;

// Shows in a level what it counts for the player's tournament. When that ends meanwhile, it says so and goes.
class TournamentCounter final : public Component, public ExplainsItself {
 public:
  void Describe(Fields& f) override;
  void OnFrame() override;
  // What the level is worth: less with each try. It counts also for a race that the cloud tells of later.
  static void NoteWorth();
  void Show(std::shared_ptr<TournamentData> shown);
  bool ExplainOnce() override;  // beginners only

  Ref<Text> amount;
  std::shared_ptr<TournamentData> tournament;

 private:
  void OnStatus(Status status, int value);
  void OnMoves(int left);
  void Explain();
  Routine<> Praise();

  Ref<Image> target;
  Ref<SceneObject> bonus;
  Status counted = Status::earn_points;
  bool isPraising = false;
  int lastPraised = 0;
};
