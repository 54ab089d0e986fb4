// To be looked at in a journey (pilot/Sample.h).

#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "pilot/Sample.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "spare/CurrentUser.h"
#include "spare/Heart.h"
#include "spare/WHelper.h"

// Of the board kit's profile: two are there, and the third one comes.
static const Sample hearts("hearts", [] {
  const auto user = std::make_shared<CurrentUser>();
  user->SetItem(ItemID::lifeslot, 5);
  user->SetItem(ItemID::life, 2);
  user->lifeSystem->nextLifeTime = TrueTime::Now().AddMinutes(10);
  CurrentUser::SetMain(user);
  for (int i = 0; i < 5; ++i) {
    SceneObject* place = Templates::Make("Shop/Heart", Core::Instance()->overlayCanvas);
    place->SetLocalPosition({140.f * static_cast<float>(i - 2), 0});
    place->Find("Heart")->Add<Heart>()->number = i;
  }
});

static const Sample helper("helper", [] {
  Windows().ShowWindow("Decor/WHelper", WHelperData{.spriteName = "saw", .description = "A saw for your next level?"});
});
