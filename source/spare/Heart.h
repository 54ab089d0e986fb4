#pragma once

#include "engine/Component.h"

class Image;

// One heart of a row that shows the lives of the board kit's profile. The one that comes next fills while it comes.
class Heart final : public Component {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFrame() override;

  int number = 0;  // its place in the row

 private:
  Ref<Image> image;
};
