#pragma once

#include <string>

#include "engine/Component.h"

class Text;

// Shows the text of a key on its object, and follows the player's language. The text that the template
// gives is the one for languages that lack the key.
class LocalizedText final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnEnable() override { Refresh(); }

  std::string key;  // none: the text stays as it is

 private:
  void Refresh();
  std::string fallback;
  bool wasRight = false;
};
