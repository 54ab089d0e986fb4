/*
 * Builds the home's buttons from the announced list and keeps them in step with what their
 * features say. OnCreate makes a hidden object for each entry and stores the two together. Refresh
 * then asks the entries again, redraws tone, lock and wobble where the answer has changed, and
 * shares the buttons out between the two sides. A tap goes to DecorSceneController under the
 * entry's press name.
 */
#include "vaza/home/HomeButtons.h"

#include <algorithm>
#include <ranges>
#include <utility>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/ObjectUtilities.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<HomeButtons>;

namespace {

using Tone = HomeButton::Tone;

// The part is hidden while there is nothing to say.
void Say(const SceneObject& button, const char* part, const std::string& text) {
  SceneObject* object = button.FindBelow(part);
  object->SetActive(!text.empty());
  if (!text.empty()) object->GetBelow<Text>()->SetText(text);
}

void Colour(const SceneObject& button, Tone tone) {
  // The tone's number is the index, so a new tone needs its plate at the same position here.
  constexpr const char* plates[]{"text_bg", "green_bg", "red_label"};  // as in Tone
  auto* plate = button.FindBelow("Plate")->Get<Image>();
  plate->sprite = Sprite::Find(plates[static_cast<int>(tone)]);
  // An earlier pulse is stopped before the scale is reset, or it would go on changing the scale
  // and add to a new one.
  Tweens::Kill(plate->object);
  plate->object->SetLocalScale(1);
  if (tone == Tone::Ready) Utilities::TweenPunchScaleButton(plate->object);
}

void Wobble(SceneObject* icon, bool isOn) {
  Tweens::Kill(icon);
  icon->SetLocalScale(1);
  icon->SetLocalRotation(0);
  if (isOn) PunchRotation(icon, 5, 0.8f, 5).Loop(true);
}

// What is on offer draws attention three times when it comes, then rests.
void Greet(SceneObject* icon) { TweenScale(icon, 1.1f, 0.45f).Delay(1).Ease(Ease::InOutSine).Loop(true, 6); }

}  // namespace

void HomeButtons::Describe(Fields& f) { f("left", left)("right", right)("below", below)("besidePlay", besidePlay); }

void HomeButtons::OnCreate() {
  // Indexed by the place's number, so the order has to match the enum.
  SceneObject* const places[]{left, right, below, besidePlay};  // as in HomeButton::Place
  for (const HomeButton::Looks& looks : HomeButton::All()) {
    const bool isAtSide = looks.place == HomeButton::Left || looks.place == HomeButton::Right;
    const char* model = looks.model ? looks.model : isAtSide ? "DecorScene/SideButton" : "DecorScene/CornerButton";
    SceneObject* button = Templates::Make(model, places[looks.place]);
    button->name = looks.name;
    // The list comes with the lowest order first. Putting each one in front of those before it
    // leaves the lowest at the end of the row.
    if (looks.place == HomeButton::BesidePlay) button->PutFirst();
    if (*looks.icon) button->FindBelow("Icon")->Get<Image>()->sprite = Sprite::Find(looks.icon);
    // Starting hidden makes the first Refresh see a newly shown button, which is what Greet
    // depends on.
    button->SetActive(false);
    button->Get<Button>()->clicked.Add(
        this, [name = HomeButton::Press(looks)] { DecorSceneController::Find()->OnButtonClicked(name); });
    // The address of the list's entry is kept. The list is a vector, so announcing another button
    // after this could move the entries and leave the pointers dangling.
    buttons.push_back({&looks, button});
  }
}

void HomeButtons::Refresh() {
  for (Shown& button : buttons) Refresh(button);
  ShareSides();
}

// More than four crowd a side: the last of them goes over to the other one while there is room.
void HomeButtons::ShareSides() {
  constexpr int most = 4;
  SceneObject* const sides[]{left, right};  // as in HomeButton::Place
  std::vector<SceneObject*> columns[2];
  int shown[2]{};
  for (const Shown& button : buttons) {
    const int side = button.looks->place;
    // Left and Right are 0 and 1 and serve as indexes here; the places after them take no part in
    // the sharing.
    if (side > HomeButton::Right) continue;
    columns[side].push_back(button.object);
    shown[side] += button.object->IsActive();
  }
  // With 6 shown on the left and 3 on the right, one goes over. That makes 5 and 4, and it ends
  // there because the right side is full.
  for (const int side : {0, 1})
    for (const int other = 1 - side; shown[side] > most && shown[other] < most; --shown[side], ++shown[other]) {
      // Hidden buttons take up no room, so the last visible one is moved. base() of a reverse
      // iterator points one past its element, hence the - 1.
      const auto last = std::ranges::find_if(columns[side] | std::views::reverse, &SceneObject::IsActive).base() - 1;
      columns[other].push_back(*last);
      columns[side].erase(last);
    }
  const auto stands = [&](int side) {
    return std::ranges::all_of(columns[side], [&](SceneObject* button) { return button->Parent() == sides[side]; });
  };
  // The columns start from each button's own side at every call, so one that was moved returns
  // when there is room again. If all the parents are already right, nothing is touched.
  if (stands(0) && stands(1)) return;
  for (const int side : {0, 1})
    for (SceneObject* button : columns[side]) {
      // All are attached again in column order, not just the moved ones, so that the order among
      // the children matches the columns.
      button->SetParent(sides[side], SceneObject::Keeping::Local);
      button->PutLast();
    }
}

void HomeButtons::Refresh(Shown& button) {
  const HomeButton::Looks& looks = *button.looks;
  SceneObject* object = button.object;
  SceneObject* icon = object->FindBelow("Icon");
  // Read before SetActive, to tell a button that has just appeared from one that was there
  // already.
  const bool wasShown = object->IsActive();
  object->SetActive(HomeButton::IsShown(looks));
  // A hidden button isn't asked for its label, badge or promo, and keeps its remembered state
  // until it shows again.
  if (!object->IsActive()) return;

  const HomeButton::Label label = looks.label ? looks.label() : HomeButton::Label("");
  const std::string badge = looks.badge ? looks.badge() : "";
  Say(*object, "Label", label.text);
  Say(*object, "Badge", badge);
  Say(*object, "Promo", looks.promo ? looks.promo() : "");
  // exchange stores the new tone and returns the old one. Colour therefore runs on a change, and a
  // pulse isn't restarted at each refresh.
  if (std::exchange(button.tone, label.tone) != label.tone) Colour(*object, label.tone);
  const bool isLocked = HomeButton::IsLocked(looks);
  if (std::exchange(button.isLocked, isLocked) != isLocked)
    isLocked ? Utilities::AddGrayScaleToAllChild(object) : Utilities::RemoveGrayScaleToAllChild(object);
  // A badge makes the icon wobble whatever the tone is.
  const bool isCalling = label.tone == Tone::Ready || !badge.empty();
  if (std::exchange(button.isCalling, isCalling) != isCalling) Wobble(icon, isCalling);
  // An icon that already wobbles isn't greeted as well.
  if (!wasShown && !isCalling && looks.place == HomeButton::Right) Greet(icon);
  // Comes last, so that a button's own changes aren't overwritten by the common ones above.
  if (looks.refresh) looks.refresh(*object);
}

// Looks for the name of the entry, not the one it is pressed as. Returns null when no such button
// was announced.
SceneObject* HomeButtons::Get(std::string_view name) const {
  for (const Shown& button : buttons)
    if (button.looks->name == name) return button.object;
  return nullptr;
}
