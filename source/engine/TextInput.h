#pragma once

#include <string>
#include <string_view>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Pointer.h"

class Text;

// A line that players type into.
class TextInput final : public Component, public IPointerHandler {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnFrame() override;
  void OnDisable() override;
  void OnClick(const PointerEvent&) override;

  Event<std::string> changed;
  // Return or a tap elsewhere.
  Event<std::string> ended;
  // Return alone, after that.
  Event<> confirmed;

  const std::string& Value() const { return value; }
  void SetValue(std::string newValue);
  void Focus();
  void Unfocus();

  Ref<Text> text;
  Ref<Text> placeholder;
  // How values are drawn, for letters that join; as they are, if there is none.
  static inline std::string (*shape)(std::string_view) = nullptr;
  int limit = 0;  // characters; 0 is no limit
  bool interactable = true;
  bool isSecret = false;  // shows a dot for each character

 private:
  void Show();
  std::string value;
  bool focused = false;
};
