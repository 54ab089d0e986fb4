#pragma once

#include "engine/Component.h"

class ClientScrollViewCell;
class ClipPlayer;
class DecorController;
class Image;
class Text;

// The show when a room is finished: how it was before, the sketch of the plan, and then piece after
// piece, in the order in which the player bought them, how it became. A photo ends it, and the list of
// rooms opens the next one. Taps on its layer lead on.
class RoomTransformation final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  Routine<> Play();
  // The sketch comes down over the room for a while.
  Routine<> RollSketch();

 private:
  Routine<> ShowBefore();
  Routine<> ShowPlan();
  Routine<> Furnish();
  Routine<> Shine();
  Routine<> Photograph();
  Routine<> LeadToNextRoom();

  Routine<> Roll(std::string clip);
  Routine<> WaitForTap();
  void SetCaption(std::string_view key, std::string_view otherwise);
  void OnTap() { clicked = true; }

  // What lies over the room, from the back.
  Ref<ClipPlayer> sketch;
  Ref<Image> sketchImage;
  Ref<SceneObject> layer;
  Ref<Image> blackPanel;
  Ref<SceneObject> captionContainer;
  Ref<Text> caption;
  Ref<Text> tapToContinue;
  Ref<SceneObject> shine;

  Ref<DecorController> defaultDecorController;  // the room as it was, while the new pieces come
  bool clicked = false;
};
