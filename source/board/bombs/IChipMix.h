#pragma once

#include "board/ContentAnimator.h"
#include "board/ContentSound.h"
#include "foundation/kit/ILiveContent.h"
#include "foundation/kit/int2.h"

class IChip;
class IEffect;

// Base of what two combined bombs become: one larger blast, which runs on its own once the bombs
// have gone. The rule waits until it no longer exists.
class IChipMix : public ILiveContent {
 public:
  void Describe(Fields& f) override;
  void Initialize() override;

  virtual void OnCreateDestroyingEffect(IEffect*) {}
  // Learns what it needs of the two bombs while they are still there.
  virtual void Prepare(IChip* firstChip, IChip* secondChip) = 0;
  virtual void SetEmitPosition(int2 cell) = 0;
  virtual Routine<> Destroying() = 0;

  void Activate() { StartRoutine(Process()); }

  Ref<IEffect> mixEffect;  // template
  Ref<ContentAnimator> animator;
  Ref<ContentSound> sound;

 private:
  Routine<> Process();
};
