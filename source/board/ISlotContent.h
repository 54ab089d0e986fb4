#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "board/Capabilities.h"
#include "board/ContentAnimator.h"
#include "board/ContentSound.h"
#include "board/HitReason.h"
#include "board/Lockers.h"
#include "engine/Xml.h"

class IEffect;

// Base of everything that lies in a slot: chips, blocks and modifiers. It takes hits, and when one
// destroys it, it goes step by step, while others see it happen through the board's events.
class ISlotContent : public ILiveContent, public ISounded, public IAnimated {
 public:
  void Describe(Fields& f) override;
  void Initialize() override;
  void OnKill() override;

  // --- What classes decide for themselves
  virtual void OnPress();
  virtual void OnUnpress();
  virtual void OnStartDestroying() {}
  virtual void OnEndDestroying() {}
  // Gives the score.
  virtual int Hit(HitReason reason);
  std::vector<std::string> GetAnimationNames() const override;
  std::vector<std::string> GetSoundNames() const override;
  virtual void OnCreateDestroyingEffect(IEffect*) {}
  // Its state in the saved session, and back into its setting. Asked of templates too.
  virtual void Serialize(XmlElement) const {}
  virtual void Deserialize(XmlElement, SlotContent&) {}

  // While these aren't empty, nothing falls and no mode goes on; or no goal is checked.
  static inline RunState<Lockers> gravityLockers;
  static inline RunState<Lockers> targetCollectionLockers;

  // --- Its life in a slot
  Ref<Slot> slot;  // kept when it is detached
  bool IsActiveContent() const;
  // Lies down in a slot of a new board.
  void Setup(Slot* newSlot);
  // Takes another colour, if it has any, with all that is drawn in it.
  void Repaint(ItemColor color);
  // Puts its sprites into the drawing order of its slot: at the start and after each cell that it
  // falls. One with several sprites also says which of them lies on top.
  virtual void SetSorting();
  // Destroys it, step by step, unless it refuses and isn't forced.
  Routine<> _Destroying(bool force);
  // Goes at once and without a word.
  void Hide() { Kill(); }
  void OnGameMoveChanged();

  std::string shortName;
  // The match that made it; later hits of the same match don't reach it.
  int birthDate = -1;
  Ref<IEffect> destroyingEffect;
  HitReason hitReason = HitReason::Unknown;
  // It flies to a goal: its destroying effect leaves out the part "Remains".
  bool leavesWhole = false;
  bool destroying = false;
  bool IsChangingState = false;
  Ref<ContentAnimator> animator;
  Ref<ContentSound> sound;

 protected:
  // The sound and the clip of that name, where the template has them.
  void PlayCue(std::string_view name);
  // Shows a copy of an effect, if there is one, where a part of it lies.
  void EmitEffect(const Ref<IEffect>& effectTemplate, const SceneObject& part, ItemColor color);
  void EmitDestroyingEffect(ItemColor color) { EmitEffect(destroyingEffect, *object, color); }

 private:
  // What swallows it in place of its destruction, or none.
  ISlotContent* FindContainer();
  Routine<> ChangeState(int moves);
};
