#pragma once

#include <string>

#include "engine/Component.h"

class Image;

// The medal that last month's first three players wear in all lists; a tap explains it.
class MonthMedal final : public Component {
 public:
  void Describe(Fields& f) override;
  // Their place, 1 to 3. All others have 0 and no medal.
  int Show(const std::string& player);
  void Explain() const;

  Ref<Image> image;

 private:
  int place = 0;
};
