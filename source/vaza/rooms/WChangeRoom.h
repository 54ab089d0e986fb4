#pragma once

#include <string>
#include <string_view>
#include <vector>

#include "shell/windows/WindowBase.h"
#include "vaza/rooms/ClientRoomDataRow.h"

class ClientScrollViewCell;
class ClientScrollViewController;

// The rooms of all clients, of the season and of the player: a list of cards under three tabs.
class WChangeRoom final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnCreate() override;
  void OnFirstFrame() override;
  void OnWindowClosed() override;

  // "close", "regular", "seasonal", "free_decor".
  void OnButtonClick(std::string_view name) override;
  // Without an index it shows the room that the player is in, or where the tab was left.
  void OnDecorRoomTabButtonClick(std::string_view roomType, int jumpToIdx = -1);

  // The card of a client's room, or none.
  ClientScrollViewCell* ShowRoom(int roomIdx);

  Ref<ClientScrollViewController> scrollViewController;

 private:
  void GatherRooms();
  void ShowNews();
  void ShowTabs();
  void ShowFirstTab();
  void ShowTab(std::string_view roomType);
  const std::vector<ClientRoomDataRow>& ShownRooms() const;  // of the open tab
  void AnimateShowWindow();
  void AnimateCloseWindow();
  void OnDialogueActionTriggered(std::string action);

  Ref<SceneObject> buttonContainer;
  Ref<SceneObject> closeButton;

  std::vector<ClientRoomDataRow> regDatas, seasonDatas, ownDatas;
  std::string currentRoomType;

  int idxSeason = 0, idxFreeDecor = 0;
};
