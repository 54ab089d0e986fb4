#pragma once

#include <string>

#include "engine/Component.h"

// Hands a text, or a picture with a text, to other apps. On a desktop the text is copied, and the
// player is told where the picture lies.
class ShareApp final : public Component {
 public:
  void ShareText(const std::string& subject, const std::string& message);
  void ShareImage(const std::string& path, const std::string& subject, const std::string& message);
  // The link has a line of its own, if there is one.
  static std::string WithLink(const std::string& message, const std::string& link);

 private:
  void Share(const std::string& message, const std::string& note);
  bool isProcessing = false;  // one at a time: others are dropped until the player is back
};
