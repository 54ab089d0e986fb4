/*
 * Restyles a button after a template button; the look must name a template below "Common/" that
 * has a Button.
 */
#include "economy/currencies/PriceButton.h"

#include "engine/Button.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"

void PriceButton::SetAffordable(Button& button, bool isAffordable) {
  SetLook(button, isAffordable ? "GreenButton" : "RedButton");
}

void PriceButton::SetLook(Button& button, std::string_view look) {
  button.LookLike(*Templates::Find("Common/" + std::string(look))->Get<Button>());
}
