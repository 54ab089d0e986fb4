/*
 * Runs the wheel's window: it draws the prizes on the disc, sells a spin for a film and turns the
 * disc to the slot that was drawn. The path is OnAdsButtonClick, AdsGranted, SpinOnceSeen,
 * OnActionButtonClick, Spin and OnSpinComplete; a tap on the wheel enters it at
 * OnActionButtonClick. FortuneWheel keeps the rules and the record, while this class keeps its own
 * copy of the prizes. From the draw to the end isSpinning blocks the buttons and closing by back.
 */
#include "events/daily/FortuneWheelController.h"

#include <algorithm>
#include <cmath>

#include "board/GameStatus.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "events/daily/FortuneBox.h"
#include "events/daily/FortuneWheel.h"
#include "events/daily/WheelPointer.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/ObjectUtilities.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/SaveManager.h"
#include "freedecor/FreeDecorData.h"
#include "services/WrapperClass.h"
#include "shell/AudioManager.h"
#include "shell/Core.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WConfirmation.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/ShootParticleAnim.h"

template struct Registered<FortuneWheelController>;

namespace {

// A full turn shared by eight slots. It has to change with their number.
constexpr float slotAngle = 45;

FortuneWheel& Wheel() { return FortuneWheel::Instance(); }

}  // namespace

void FortuneWheelController::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("wheel", wheel)("disc", disc)("slot", slot)("pointer", pointer)("light", light)("adsButton", adsButton);
  f("descText", descText)("timeLeftText", timeLeftText)("box", box);
}

void FortuneWheelController::OnFirstFrame() {
  ShowPrizes();
  light->SetActive(false);
  Repeat(this, 0, 1, [this] { UpdateView(); }).RealTime();
  box->UpdateBoxFill();
}

void FortuneWheelController::ShowPrizes() {
  rewards = Wheel().Rewards();
  lastTicks.assign(rewards.size(), 0);
  FillRows(*slot, rewards, [this](SceneObject& made, const std::string& text) {
    // The number of slots made so far is the index of this one: the third lies at -90 degrees.
    // Spin relies on this when it turns the disc to 45 degrees times the index.
    made.SetLocalRotation(-slotAngle * static_cast<float>(slots.size()));
    const RegularData reward = Utilities::ParseRegular(text).at(0);
    RewardView::Fill(made, reward);
    // The text after the first space is the id of the piece.
    if (reward.type == RegularType::FreeDecor)
      ShowFurniture(made.Find("Picture")->Get<Image>(), text.substr(text.find(' ') + 1));
    slots.push_back(&made);
  });
}

// Calls itself again after the download, and then finds the picture in the catalogue. When the
// download doesn't work out, it starts over a second later.
void FortuneWheelController::ShowFurniture(Image* picture, const std::string& piece) {
  FreeDecorData& catalogue = *FreeDecorData::Instance();
  const std::string preview = piece + "_preview";
  if (const Sprite* sprite = catalogue.Picture(preview)) return void(picture->sprite = sprite);
  const auto show = [this, picture, piece] { ShowFurniture(picture, piece); };
  const Callback<> tryAgain{picture, [this, show] { After(this, 1, show); }};
  catalogue.DownloadFreeDecorAsset({preview, piece + "_data"}, {picture, show}, tryAgain, tryAgain, false);
}

// --- What can be done now

// While a film runs nobody asks for the next one: that would end it.
void FortuneWheelController::UpdateView() {
  const bool isWatched = Wheel().hasWatchedAds, isRested = Wheel().WheelCooldownIsOver();
  // During a film the last answer is kept. Otherwise a film is asked for only when it could buy a
  // spin now: none is paid for yet and the wheel has rested.
  if (!*WrapperClass::isWatchingAds)
    isAdReady = !isWatched && isRested && WrapperClass::IsAdReady(AdsID::Neutral, AdsTarget::SpinWheel);
  // A film already watched is a spin in hand, even if it was the last one for today.
  const bool hasSpins = isWatched || WrapperClass::AdsAvailableCount(AdsTarget::SpinWheel) > 0;
  // Grey when no spin is left, or when the wheel has rested but no film is ready. While it only
  // rests it keeps its colours and shows the time.
  const bool isOff = !hasSpins || (!isWatched && isRested && !isAdReady);
  isOff ? Utilities::AddGrayScaleToAllChild(wheel) : Utilities::RemoveGrayScaleToAllChild(wheel);
  SetText(*descText, hasSpins ? outside->translate("spin_special_reward", "Spin the wheel: every slot wins!")
                              : outside->translate("comeback_spin", "No more spins today. Come back tomorrow!"));
  adsButton->SetInteractable(isAdReady && !isSpinning);
  ShowWait(isOff);
  Controller()->closableByPressingBack = !IsBusy();
}

// Hidden during a spin. Otherwise it shows the time while the wheel rests, and the plain refusal
// when time isn't what is missing.
void FortuneWheelController::ShowWait(bool isOff) {
  const double left = Wheel().GetNextSpinTime();
  timeLeftText->object->Parent()->SetActive(!isSpinning && (isOff || left > 0));
  if (left > 0)
    SetText(*timeLeftText, Utilities::Replace(outside->translate("next_spin_in", "Next spin in {0}"), "{0}",
                                              CooldownManager::GetCooldownTextFromTimeLeft(left)));
  else
    SetText(*timeLeftText, outside->translate("no_spin_available", "No spin right now"));
}

bool FortuneWheelController::IsBusy() const { return isSpinning || box->IsOpening(); }

void FortuneWheelController::OnButtonClick(std::string_view name) {
  if (IsBusy()) return;
  if (name == "ads") OnAdsButtonClick();
  if (name == "wheel") OnActionButtonClick();
  if (name == "box") box->Open();
  if (name == "close") CloseWindow();
}

// --- A spin is bought

void FortuneWheelController::OnAdsButtonClick() {
  const auto watch = [this] {
    // Set before the film starts, so that the grant finds its receiver.
    WrapperClass::SetOnRewardGranted({this, &FortuneWheelController::AdsGranted});
    WrapperClass::ShowAd(AdsID::Neutral, AdsTarget::SpinWheel);
    GameStatus::Instance().Add(Status::spin_fortune_wheel, 1);
  };
  Windows().ShowWindow(
      "AllScene/WAdsConfirmation",
      WConfirmationData{.title = outside->translate("fortune_wheel", "Fortune Wheel"),
                        .description = outside->translate("watch_ad_free_spin", "Watch a short film for a free spin?"),
                        .confirmAction = {this, watch}});
}

void FortuneWheelController::AdsGranted() {
  Wheel().hasWatchedAds = true;
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Watch FortuneWheel Ad");
  StartRoutine(SpinOnceSeen());
}

// The film's page may still cover the wheel.
Routine<> FortuneWheelController::SpinOnceSeen() {
  // Waits until input is free again. If the player has tapped the wheel by then, the checks in
  // OnActionButtonClick prevent a second spin.
  co_await While([] { return Core::Instance()->BlockInput(); });
  OnActionButtonClick();
}

void FortuneWheelController::OnActionButtonClick() {
  if (isSpinning || !Wheel().WheelIsReady()) return;
  // Set before UpdateView, which turns off the film button and hides the wait because of it.
  isSpinning = true;
  UpdateView();
  const int target = FortuneWheel::RandomSpinReward();
  // Taken from the window's own copy, so the player gets what the disc shows even if the day's set
  // has changed since.
  FortuneWheel::NotePrize(rewards[static_cast<std::size_t>(target)]);
  StartRoutine(Spin(target));
}

// --- A spin

// Up to full speed, then three more turns, slower and slower, to the slot.
Routine<> FortuneWheelController::Spin(int target) {
  constexpr float fullSpeed = 500, fullTurn = 360;
  AudioManager::PlayEffect("wheel_start");
  light->SetActive(true);
  float speed = 0;
  // Speed grows by 500 degrees a second each second, so it is full after about one; only then do
  // the two seconds at full speed count.
  for (float atFullSpeed = 0; atFullSpeed < 2; co_await NextFrame()) {
    const float seconds = Clock::RealFrameTime();
    if (speed < fullSpeed)
      speed = std::min(fullSpeed, speed + fullSpeed * seconds);
    else
      atFullSpeed += seconds;
    Turn(speed, speed * seconds);
  }
  // The way from here, clockwise, to the rotation that brings the target to the pointer. From -100
  // degrees to slot 2 place is -190; floor lifts it to 170, and with three turns 1250 are left.
  // That ends at -1350, the same as 90, or 2 * 45.
  const float place = disc->LocalRotation() - slotAngle * static_cast<float>(target);
  float left = 3 * fullTurn + place - fullTurn * std::floor(place / fullTurn);
  for (; left > 0; co_await NextFrame()) {
    const float seconds = Clock::RealFrameTime(), wanted = std::min(fullSpeed, left + 1);
    // Near the end the speed is the degrees left plus one: 100 a second with 99 to go. Without the
    // one the disc would creep up to the slot and hardly arrive.
    speed = std::max(wanted, speed - (speed + 5) * seconds);
    const float step = std::min(left, speed * seconds);
    Turn(speed, step);
    left -= step;
  }
  // Removes the rounding errors that the many small steps have added up.
  disc->SetLocalRotation(slotAngle * static_cast<float>(target));
  SceneObject* won = slots[static_cast<std::size_t>(target)]->Find("Picture");
  const Tween pulse = TweenScale(won, 1.25f, 0.25f).Ease(Ease::InOutSine).Loop(true).RealTime();
  co_await RealSeconds(1.5f);
  // The pulse loops without end, so it has to be stopped before the scale is put back.
  Tweens::Kill(won);
  won->SetLocalScale(1);
  OnSpinComplete();
}

void FortuneWheelController::Turn(float speed, float degrees) {
  // Pegs lie halfway between slots, at 22.5 degrees, 67.5 and so on: going from 23 to 22 passes
  // one. If a long frame passes several, they make a single tick.
  const auto pegAt = [](float rotation) { return static_cast<int>(std::floor(rotation / slotAngle - 0.5f)); };
  const float before = disc->LocalRotation(), after = before - degrees;
  disc->SetLocalRotation(after);
  if (pegAt(before) != pegAt(after)) Tick(pegAt(after), speed);
}

// Each peg bends the pointer, but is heard at most once a second.
void FortuneWheelController::Tick(int peg, float speed) {
  pointer->Kick(speed);
  TweenAlpha(light, 0.2f, 0.3f).RealTime();
  const auto count = static_cast<int>(lastTicks.size());
  // The peg's number may be negative, and so may its remainder: -3 of 8 becomes 5.
  double& last = lastTicks[static_cast<std::size_t>((peg % count + count) % count)];
  // At full speed a peg comes round every 0.72 seconds, so it is heard at every second pass.
  if (Clock::RealTime() - last < 1) return;
  last = Clock::RealTime();
  AudioManager::PlayEffect("wheel_tick");
}

void FortuneWheelController::OnSpinComplete() {
  AudioManager::PlayEffect("win_prize");
  // Asked before the spin is counted. After the fifth spin the box is full, and that spin would
  // get no spark.
  const bool fillsBox = !Wheel().BoxCanClaim();
  // Ends the film's credit and starts the rest, so UpdateView has to come later.
  Wheel().OnSpinComplete(disc->Position());
  isSpinning = false;
  light->SetActive(false);
  if (fillsBox) SendSpark();
  UpdateView();
  SaveManager::SaveGame();
  WrapperClass::LogEvent("Complete SpinWheel");
}

void FortuneWheelController::SendSpark() {
  auto* spark = Templates::Make("Effects/Prestige Particle")->Get<ShootParticleAnim>();
  spark->SetSourceAndTarget(pointer->object->Position(), box->object->Position());
  // The bar moves only when the spark is done; until then it shows fewer spins than are saved.
  spark->Play({this, [this] { box->UpdateBoxFill(); }});
}
