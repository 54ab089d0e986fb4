/*
 * Plays the opening of a box and lets its prizes fly from it into a row, then brings up the
 * button. Open hides the button and starts Run, which does the rest in timed steps; the caller's
 * Fill decides what each cell shows.
 */
#include "shell/widgets/PrizeBox.h"

#include <utility>

#include "engine/Classes.h"
#include "engine/ClipPlayer.h"
#include "engine/Fields.h"
#include "engine/LayoutGroup.h"
#include "engine/Rows.h"
#include "engine/Tween.h"
#include "shell/AudioManager.h"

template struct Registered<PrizeBox>;

void PrizeBox::Describe(Fields& f) { f("box", box)("row", row)("prize", prize)("button", button); }

void PrizeBox::Open(std::vector<RegularData> prizes, Fill fill) {
  button->SetLocalScale(0);
  StartRoutine(Run(std::move(prizes), std::move(fill)));
}

Routine<> PrizeBox::Run(std::vector<RegularData> prizes, Fill fill) {
  box->Play("Open");
  co_await Seconds(1);
  AudioManager::PlayEffect("starbox_open");
  co_await While([this] { return box->IsPlaying("Open"); });

  std::vector<Ref<SceneObject>> cells;
  FillRows(*prize, prizes, [&](SceneObject& cell, const RegularData& reward) {
    fill(cell, reward);
    cells.push_back(&cell);
  });
  // The layout needs a frame to place the new cells. It's then switched off, so that it doesn't
  // pull them back while they fly.
  co_await NextFrame();  // the row finds their places
  row->SetEnabled(false);
  const Vector2 source = box->object->Position();
  for (std::size_t i = 0; i < cells.size(); ++i) {
    const float delay = 0.4f * static_cast<float>(i);
    // The place in the row must be read before the cell is moved to the box, or the target would
    // be lost.
    const Vector2 place = cells[i]->LocalPosition();
    cells[i]->SetPosition(source);
    cells[i]->SetLocalScale(0);
    TweenScale(cells[i], 1, 0.7f).Delay(delay);
    TweenPosition(cells[i], place, 1).Delay(delay).Ease(Ease::InBack);
    After(this, delay, [this] {
      box->Play("Jump");
      AudioManager::PlayEffect("prize_tween");
    });
  }
  // Each cell starts 0.4 seconds after the one before and flies for 1. With three cells the last
  // lands after 1.8 seconds, and the button follows at 2.2.
  co_await Seconds(0.4f * static_cast<float>(cells.size()) + 1);
  TweenScale(button, 1, 0.8f).Ease(Ease::OutBack);
}
