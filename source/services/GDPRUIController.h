#pragma once

#include "engine/Component.h"
#include "engine/Event.h"

// Asks a newcomer to agree to the use of data. The game stands still meanwhile, and there is no
// other way on.
class GDPRUIController final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;

  void ShowTOS();
  void ShowPrivacyPolicy();
  void Accept();
  Event<> GDPRAccept;
};
