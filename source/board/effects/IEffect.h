#pragma once

#include "board/ContentAnimator.h"
#include "board/ContentSound.h"
#include "board/ItemColor.h"
#include "foundation/kit/ILiveContent.h"

// Base of the short things that show what happens on the board: bursts, beams, flying icons, scores.
// Made from a template, placed, started once; it goes by itself when it is complete.
//   IEffect* effect = Content::Emit(destroyingEffect);
//   effect->object->SetPosition(here);
//   effect->Play();
class IEffect : public ILiveContent {
 public:
  void Describe(Fields& f) override;
  void Initialize() override;
  void OnFirstFrame() override;

  virtual bool IsComplete() = 0;

  void Play();
  // Keeps how transparent its parts are.
  void Repaint(ItemColor color);

  bool killAfterLifetime = true;
  // A flying effect shows its "OnAwake" clip before it flies.
  bool shouldWaitForAwakeAnim = false;

 protected:
  virtual void Launch() = 0;

  Ref<ContentSound> sound;
  Ref<ContentAnimator> animator;
  bool isStarted = false;

 private:
  Routine<> KillTimer();
};
