#pragma once

#include <functional>
#include <vector>

#include "engine/Component.h"

// Shows a long list in a ScrollView with as few rows as fill it: a row that leaves the view is filled anew for the
// next item. It sits beside the ScrollView; the content's column gives the spacing and the margins.
//   list->Show(friends.size(), [this](SceneObject& row, int index) { Fill(row, friends[index]); });
// What a row needs to remember, such as a tick, belongs to the item.
class RecycledList final : public Component {
 public:
  using Fill = std::function<void(SceneObject& row, int index)>;

  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnLateFrame() override;

  // Takes the place of what was shown; the list stays where it is.
  void Show(int count, Fill fill);
  // Fills what is in view anew: all, or one item.
  void Refresh();
  void Refresh(int index);
  // Rows are as high as the template's, unless told otherwise here. Heights return to that with Show.
  void SetHeight(int index, float height);
  float Height(int index) const;
  // How far below the list's beginning it lies.
  float Top(int index) const;
  // Moves the list until that item is its first in view, or as near as the end allows.
  void ScrollTo(int index, float seconds = 0.3f);
  // None while it is out of view.
  SceneObject* RowOf(int index) const;

  Ref<SceneObject> row;  // the template's row, below the content

 private:
  struct Shown {
    int index;
    Ref<SceneObject> row;
  };
  void Measure();
  void PutRows();
  SceneObject& TakeRow(int index);

  int count = 0;
  Fill fill;
  std::vector<float> heights;
  std::vector<float> tops;  // from the content's top; one more than there are items
  std::vector<Shown> shown;
  std::vector<Ref<SceneObject>> free;
};
