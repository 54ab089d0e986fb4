#pragma once

#include "session/rules/LevelRule.h"

class Line;

// The player draws a chain through neighbours of one colour. A long chain takes all of that colour.
class MatchChainRule final : public LevelRule {
 public:
  void Describe(Fields& f) override;
  void Initialize() override;

  Routine<> SessionModes(PlayingMode playingMode) override;
  void Control(bool isBegan, bool isPress, bool isOverUI, Vector2 point) override;
  void LetGo() override;
  bool IsThereAnyMoves() override;
  std::vector<Vector2> FindEasyMove() const override;
  void Serialize(XmlElement element) const override;
  void Deserialize(XmlElement element) override;

  // --- The chain, also without a finger
  void StartFillingStack();
  void AddSlotToStack(Slot* slot);
  void ReleaseStack();
  bool IsFillingStack() const { return filling; }
  ItemColor GetStackColor() const { return stackColor; }

  Ref<Line> line;
  int maxStackSize = 7;  // makes a long line

 private:
  bool CanFollow(const Slot& slot) const;
  bool IsInStack(const Slot* slot) const;
  ItemColor ColorOfStack() const;
  void ShowStack();
  void ClearStack();
  Routine<> ReleaseStackRoutine();
  void OnStackSizeChanged();
  void OnAllTargetsIsReached() { longLineTrick = 0; }

  std::vector<Ref<Slot>> slot_stack;
  ItemColor stackColor = ItemColor::Unknown;
  bool filling = false;
  bool releasing = false;  // the board waits for the last hit
  int longLineTrick = 0;   // long lines in a row
};
