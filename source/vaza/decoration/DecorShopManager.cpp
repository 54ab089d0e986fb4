#include "vaza/decoration/DecorShopManager.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "shell/PanelController.h"

static const Registered<DecorShopManager> registered;

void DecorShopManager::Describe(Fields& f) {
  f("decorShopPanel", decorShopPanel)("backPanel", backPanel)("coinPanel", coinPanel)("couponPanel", couponPanel);
}
