#pragma once

#include <functional>
#include <string>
#include <string_view>
#include <vector>

class SceneObject;

// A button of the home screen. The feature behind it announces it from its own file:
//   static const HomeButton wheel({.name = "Wheel", .place = HomeButton::Left, .order = 30, .icon = "fortune_wheel",
//                                  .tap = [] { FortuneWheel::Instance().ShowSpinWheel(); }});
// The home asks it each second, and whenever something was closed or changed, whether it shows and what it says.
class HomeButton {
 public:
  // Presents stand left, what is on offer right, the player's own places below, other levels beside "Play". The fifth
  // at one side goes over to the other while that one has room; one more below would hide marks of furniture.
  enum Place { Left, Right, Below, BesidePlay };
  // Ready is for what can be had now: green, and its icon wobbles. The last hours are urgent: red.
  enum class Tone { Plain, Ready, Urgent };
  struct Label {
    Label(std::string text, Tone tone = Tone::Plain) : text(std::move(text)), tone(tone) {}
    Label(const char* text) : text(text) {}
    std::string text;
    Tone tone = Tone::Plain;
  };

  struct Looks {
    std::string_view name;  // of its object
    Place place = Right;
    int order = 0;  // the lowest stand at the top, in the corner and next to "Play"
    const char* icon = "";
    // Always, if none is said.
    std::function<bool()> isWanted;
    // Acts once nothing else is open.
    std::function<void()> tap;
    std::function<Label()> label;
    // "!", or the number of things that wait; nothing hides it.
    std::function<std::string()> badge;
    // Levels to win for it. It shows ten levels earlier, grey, and a tap tells when it opens.
    int opensAt = 0;
    // The key of what opens then, as the title of that.
    const char* title = "";
    // A red label on its upper edge; nothing hides it.
    std::function<std::string()> promo;
    // Instead of `tap`, a window to open.
    const char* window = nullptr;
    // By this name others press it, and tasks and lessons do: DecorSceneController::OnButtonClicked. Else by its own.
    std::string_view pressedAs;
    // One that looks different from its neighbours has a template of its own, and may change more than the above.
    const char* model = nullptr;
    std::function<void(SceneObject& button)> refresh;
  };
  explicit HomeButton(const Looks& looks);

  // Something has changed that buttons tell of. Does nothing away from home.
  static void RefreshAll();
  // What stands on the label of a thing that ends: red on the last day.
  static Label TimeLeft(double seconds);

  // --- For the home screen
  static const std::vector<Looks>& All();
  static std::string_view Press(const Looks& button) {
    return button.pressedAs.empty() ? button.name : button.pressedAs;
  }
  static const Looks* Find(std::string_view pressedAs);
  static bool IsShown(const Looks& button);
  static bool IsLocked(const Looks& button);
};
