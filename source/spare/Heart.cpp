/*
 * Sets the opacity of one heart anew in each frame from the current profile's lives, and leaves it
 * alone while there is no profile.
 */
#include "spare/Heart.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "spare/CurrentUser.h"

template struct Registered<Heart>;

void Heart::Describe(Fields& f) { f("number", number); }
void Heart::OnCreate() { image = object->Get<Image>(); }

void Heart::OnFrame() {
  CurrentUser* user = CurrentUser::main();
  if (!user) return;
  const int lives = user->Item(ItemID::life);
  const bool isThere = user->lifeSystem->IsFull() || number < lives;
  // With 2 lives, hearts 0 and 1 are opaque, heart 2 shows the progress of the next life, and
  // hearts 3 and 4 are invisible.
  image->color.a = isThere ? 1 : number == lives ? user->lifeSystem->GetLifeProgression() : 0;
}
