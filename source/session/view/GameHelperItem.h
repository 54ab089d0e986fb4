#pragma once

#include "engine/Component.h"

class Image;
class Text;

// One entry of the help page: the obstacle at this place of the level's list.
class GameHelperItem final : public Component {
 public:
  void Describe(Fields& f) override;
  void ScrollCellIndex(int index);

  Ref<Image> helperImage;
  Ref<Text> helperText;
};
