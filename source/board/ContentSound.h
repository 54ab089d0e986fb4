#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "engine/Component.h"

// A component that may play these sounds; templates are checked against the names.
struct ISounded {
  virtual std::vector<std::string> GetSoundNames() const = 0;
};

// Plays the sounds of a board object by what happens to it. Unknown names are silent.
class ContentSound final : public Component {
 public:
  struct Entry {
    std::string name;
    std::string clip;  // name of the effect

    void Describe(Fields& f);
  };

  void Describe(Fields& f) override;
  void Play(std::string_view name);
  // All names that the object's components declare.
  std::vector<std::string> GetClipNames() const;

  std::vector<Entry> clips;
  bool onlyDuringSession = true;
};
