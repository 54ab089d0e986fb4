#pragma once

#include <set>
#include <string>
#include <vector>

#include "shell/windows/WindowBase.h"

class Button;
class RecycledList;

// Asks friends for a life. Those who can be asked now are listed, all ticked at first.
class WAskLives final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;
  // Ticks belong to friends: rows change hands while the list is scrolled.
  void Tick(const std::string& id, bool isTicked);

  Ref<RecycledList> list;
  Ref<Text> description;  // why nobody is listed
  Ref<Button> askButton;

 private:
  void LoadFriends();
  void ShowRow(SceneObject& row, int index);
  void Ask();

  std::vector<std::string> availableFriends;
  std::set<std::string> unticked;
};
