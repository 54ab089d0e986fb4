#include "vaza/decoration/DecorBoughtEffect.h"

#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "engine/Tween.h"

void DecorBoughtEffect::Show(Vector2 position) {
  SceneObject* sparkles = Templates::Make("Effects/Decor Bought Particles");
  sparkles->SetPosition(position);
  After(sparkles, 2, [sparkles] { sparkles->Destroy(); }).RealTime();
}
