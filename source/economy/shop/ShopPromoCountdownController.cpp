/*
 * Shows how long the offer that ends next still runs, and hides the text while ShopRules::NextEnd
 * finds none.
 */
#include "economy/shop/ShopPromoCountdownController.h"

#include "economy/shop/ShopData.h"
#include "economy/shop/ShopRules.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/CooldownManager.h"
#include "shell/language/RightToLeft.h"

static const Registered<ShopPromoCountdownController> registered;

void ShopPromoCountdownController::Describe(Fields& f) { f("promoText", promoText); }

void ShopPromoCountdownController::UpdateView() {
  const double left = ShopRules::NextEnd();
  // 0 still counts as running; a value below hides the text.
  promoText->object->SetActive(left >= 0);
  if (left < 0) return;
  promoText->SetText(CooldownManager::GetCooldownTextFromTimeLeft(left));
  // Works on the text just set, so it follows SetText.
  Utilities::CheckArabicMultiline(promoText);
}
