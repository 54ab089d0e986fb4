#pragma once

#include <string>

#include "engine/Component.h"
#include "engine/Pointer.h"
#include "vaza/rooms/ClientRoomDataRow.h"

class Image;
class Text;
enum class Phase;  // of a contest
struct VotingSetting;

// The card of one room in the list of rooms: who lives there, how far it is furnished, and the button
// that enters it, or downloads it first. A card that is drawn unlocks its room once the room is open.
class ClientScrollViewCell final : public Component, public IPointerHandler {
 public:
  void Describe(Fields& f) override;
  void OnEnable() override;
  void OnDestroy() override;
  void OnClick(const PointerEvent&) override;

  void UpdateContent(const ClientRoomDataRow& row);
  // From the middle of the list, in cards.
  void UpdatePosition(float newDistance);
  // The lock goes; it stands still until it is let go.
  void PlayUnlock(float speed);

  int index = 0;

 private:
  enum class State { Placeholder, ComingSoon, Locked, Download, Update, Enter };
  State FindState() const;
  bool IsOpen() const;
  const VotingSetting* Contest() const;
  Phase ContestPhase() const;
  bool IsOtherPhase() const;
  void Show(State state);
  void FollowTime();
  void ShowPictures();
  void ShowProgress();
  void ShowPieces();
  void ShowPrizes();
  void ShowTimeLeft();
  void Unlock();

  // --- The widgets of this kind of room
  SceneObject& Widget(std::string_view name) const;
  void SetLabel(std::string_view widget, const std::string& text) const;
  void SetBar(const std::string& text, float share) const;

  void OnButtonClick(std::string_view name);
  void OnDownloadClick();
  void OnEnterRoomClick();
  void OnLockIconClick();
  void EnterRoom();
  void OnDecorDataBundleDownload(int roomIdx, float progress);
  // What tells how much of the room is there; none when it's unknown.
  Event<int, float>* Download() const;

  ClientRoomDataRow clientData;
  State state = State::Placeholder;
  Phase phase{};
  float distance = 0;

  Ref<Image> roomBG;
  Ref<Image> clientImage;
  Ref<Text> roomName;
  Ref<Image> titleBG;
  Ref<Image> titleBGExt;
  Ref<Text> desc;
  Ref<SceneObject> regularWidgets;
  Ref<SceneObject> seasonalWidgets;
  Ref<SceneObject> prize;
  Ref<SceneObject> unlockEffect;
};
