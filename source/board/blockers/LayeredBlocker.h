#pragma once

#include <string>

#include "board/IChip.h"

// Base of the blockers that show how many hits they still take: each layer is an object of its own.
// The top one of those that are left is seen, and lost ones leave a burst. Crate is the simplest.
//
// A new kind takes
//   - a class that says only what is its own. Its bases are LayeredBlocker, or IChip or IBlock with
//     IDestroyable, and its abilities: DamagedBeside, IAntiGravity and so on (Capabilities.h). What changes
//     after each move has a BlockerReaction
//   - a template below assets/templates/Board/Blockers, named like the kind, and its line in
//     assets/Board/Templates.txt. One with layers builds on "Board/Layered", others on "Board/Chip"
//   - its picture in assets/pictures/sprites.txt
//   - its boards in a test, drawn before and after (BlockerFixture.h)
//   - a place on a board of pilot/samples/Blockers.cpp, to be seen in the journey blockers.txt
// and before levels can have it
//   - a goal and its counter in assets/templates/Board/Goals, and their lines in Templates.txt
//   - what the help page says of it, in GameHelperData.cpp
//   - its rows in tools/levels/README.md: the generator reads there where it may lie and with what
class LayeredBlocker : public IChip, public ILayered, public IDestroyable, public INeedToBeSetup {
 public:
  void Describe(Fields& f) override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element, SlotContent& setting) override;

  void OnSetupByContentInfo(Slot* slot, SlotContent& info) override;
  void OnChangeLayer(int newLayer) override;
  Routine<> Destroying() override;
  int DestroyReward() const override { return 3; }

  // --- Of the template
  std::vector<Ref<SceneObject>> layerObjects;  // from the last that goes to the first
  Ref<IEffect> layerEffect;                    // the burst that each leaves
  int startLayer = 0;                          // 0: the level says it
  // What is heard when a layer goes, and in its place when it was the last.
  std::string layerSound;
  std::string lastLayerSound;

 protected:
  // What is heard and moves when a hit leaves so many layers.
  void AnswerHit(int left);
  void SetUpLayers(int start);
  void ShowLayers(int left);
  // Which of the layers that are left are seen; one that is lost bursts and goes.
  virtual bool IsLayerShown(int index, int left) const { return index == left - 1; }
  virtual void LoseLayer(Ref<SceneObject>& part);
};
