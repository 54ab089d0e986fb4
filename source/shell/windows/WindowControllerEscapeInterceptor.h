#pragma once

#include <string>

#include "engine/Component.h"

// On a window that answers Escape in its own way instead of closing: calls="OnButtonClick(neg)".
class WindowControllerEscapeInterceptor final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnEscapePressed() const;

  std::string calls;
};
