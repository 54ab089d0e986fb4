#pragma once

#include <functional>
#include <vector>

#include "engine/Component.h"
#include "foundation/RegularData.h"

class ClipPlayer;
class LayoutGroup;

// A box that opens: its prizes jump out one after the other, each into its place in a row. Last comes the button that
// takes them.
class PrizeBox final : public Component {
 public:
  using Fill = std::function<void(SceneObject& cell, const RegularData& prize)>;

  void Describe(Fields& f) override;
  void Open(std::vector<RegularData> prizes, Fill fill);

 private:
  Routine<> Run(std::vector<RegularData> prizes, Fill fill);

  Ref<ClipPlayer> box;  // with the clips "Open" and "Jump"
  Ref<LayoutGroup> row;
  Ref<SceneObject> prize;
  Ref<SceneObject> button;
};
