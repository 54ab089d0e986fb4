#pragma once

#include <string>
#include <vector>

#include "board/AmuletID.h"
#include "board/ContentAnimator.h"
#include "board/ContentSound.h"
#include "foundation/kit/ILiveContent.h"

struct Sprite;

// Base of the tools that the player owns and uses within a level. Each kind is a template; every use
// works on a copy of its own, which BoosterAssistant runs, charges and removes.
class IBooster : public ILiveContent, public ISounded, public IAnimated {
 public:
  void Describe(Fields& f) override;
  void Initialize() override;

  // Does the work; over when it is done or was cancelled. It leaves the board as it found it: taps go to
  // the rule again, and nobody is told of another mode.
  virtual Routine<> Logic() = 0;

  // --- Texts of the board's own phrases
  static constexpr const char* titleLocalizationKey = "booster/item/{0}/title";
  static constexpr const char* descriptionLocalizationKey = "booster/item/{0}/description";
  static constexpr const char* firstMessageKeyFormat = "booster/item/{0}/1message";
  // What a player reads who uses it for the first time.
  virtual std::string FirstMessage() const;
  std::string FirstMessageLocalizedKey() const { return KeyOf(firstMessageKeyFormat); }
  // All that it needs translated.
  virtual std::vector<std::string> RequriedLocalizationKeys() const;
  std::string Title() const { return localized ? PhraseOf(titleLocalizationKey) : title; }
  std::string Description() const { return localized ? PhraseOf(descriptionLocalizationKey) : description; }

  std::vector<std::string> GetAnimationNames() const override { return {}; }
  std::vector<std::string> GetSoundNames() const override { return {}; }

  bool localized = true;  // else it has the texts below
  std::string title;
  std::string description;
  AmuletID itemID = AmuletID::Hammer;  // of the owned boosters
  const Sprite* icon = nullptr;

 protected:
  std::string KeyOf(const char* format) const;

  Ref<ContentAnimator> animator;
  Ref<ContentSound> sound;

 private:
  std::string PhraseOf(const char* format) const;
};
