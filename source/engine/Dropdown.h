#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"
#include "engine/Event.h"
#include "engine/Pointer.h"

class Text;

// A choice out of a list that opens when it is tapped.
class Dropdown final : public Component, public IPointerHandler {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnFrame() override;
  void OnClick(const PointerEvent&) override;

  std::vector<std::string> options;
  // Also raised when code sets the value.
  Event<int> changed;
  int Value() const { return value; }
  void SetValue(int newValue);
  void Open();
  void Close();

  Ref<Text> text;
  // Holds one hidden button with a text: the pattern of the rows.
  Ref<SceneObject> list;

 private:
  void Choose(std::string_view option);
  void PutInFront();
  void Show();
  int value = 0;
};
