#pragma once

#include <string>
#include <vector>

#include "shell/windows/WindowBase.h"

class Button;
class FortuneBox;
class Image;
class Text;
class WheelPointer;

// The window of the fortune wheel. The winning slot is drawn before the wheel moves: it turns for some twelve
// seconds and comes to rest there.
class FortuneWheelController final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  // --- A film buys a spin
  void OnAdsButtonClick();
  void AdsGranted();
  // Spins, when that was paid: the film may also have been watched before this window came.
  void OnActionButtonClick();

  // Again each second: prices and waits change.
  void UpdateView();

  Ref<SceneObject> wheel;
  Ref<SceneObject> disc;
  Ref<SceneObject> slot;  // copied for each prize
  Ref<WheelPointer> pointer;
  Ref<SceneObject> light;  // over the slot that may win
  Ref<Button> adsButton;
  Ref<Text> descText;
  Ref<Text> timeLeftText;
  Ref<FortuneBox> box;

 private:
  void ShowPrizes();
  // Its picture comes as soon as it is downloaded.
  void ShowFurniture(Image* picture, const std::string& piece);
  void ShowWait(bool isOff);
  Routine<> SpinOnceSeen();
  Routine<> Spin(int target);
  // Clockwise, by so many degrees.
  void Turn(float speed, float degrees);
  void Tick(int peg, float speed);
  void OnSpinComplete();
  void SendSpark();
  bool IsBusy() const;

  // As they were drawn on the disc: a new day doesn't change them under the player's eyes.
  std::vector<std::string> rewards;
  std::vector<Ref<SceneObject>> slots;
  std::vector<double> lastTicks;
  bool isSpinning = false;
  bool isAdReady = false;
};
