#pragma once

#include <functional>

#include "engine/Component.h"
#include "engine/Tween.h"

class Text;

// Base of the buttons at home that are there while an offer runs. Its time stands on their label.
class OfferButton : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDisable() override;
  virtual void OnClick() = 0;

  Ref<Text> timerText;

 protected:
  // Until the time is over.
  void ShowFor(std::function<double()> timeLeft);
  void Hide();
  // The time is over.
  virtual void OnEnded() { Hide(); }

 private:
  Tween pulse;
};
