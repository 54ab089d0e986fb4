#pragma once

#include <string_view>

class Button;

// Buttons that tell at once whether the player can pay what they ask.
namespace PriceButton {

// Green, or red when the price is too high.
void SetAffordable(Button& button, bool isAffordable);
// Another colour: "YellowButton".
void SetLook(Button& button, std::string_view look);

}  // namespace PriceButton
