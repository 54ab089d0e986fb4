/*
 * Checks lists, a countdown and day arithmetic against fixed expectations, with time moved on by
 * Frames or by a replaced outside->now. The list cases share Column: Show fills the list through a
 * callback that counts in filled, and Shown reads back which rows exist. The counter also runs
 * during Show, so a case that measures it must set it to zero first.
 */
#include "GameFixture.h"
#include "engine/Clock.h"
#include "engine/Engine.h"
#include "engine/Input.h"
#include "engine/LayoutGroup.h"
#include "engine/Rectangle.h"
#include "engine/RecycledList.h"
#include "engine/ScrollView.h"
#include "engine/Templates.h"
#include "engine/Text.h"
#include "foundation/Days.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/widgets/Countdown.h"

namespace {

// A list of the usual template, 500 high, with rows of 88 that stand 100 apart.
struct Column : Game {
  Column() {
    Core::Instance()->Init();
    SceneObject* object = Templates::Make("Common/ScrollList", Core::Instance()->overlayCanvas);
    scroll = object->Get<ScrollView>();
    SceneObject* row = SceneObject::Make("Row", scroll->content);
    row->Add<Rectangle>()->SetSize({800, 88});
    row->Add<Text>();
    list = object->Add<RecycledList>();
    list->row = row;
  }
  void Show(int count) {
    list->Show(count, [this](SceneObject& row, int index) {
      row.Get<Text>()->SetText(std::to_string(index));
      ++filled;
    });
    Frames(0.02f);
  }
  // The numbers in view, from top to bottom, each checked for its place.
  std::string Shown() const {
    std::string shown;
    // RowOf gives null for a row out of view, so the whole range is asked; 1000 is the largest
    // count shown here. Comparing text with index finds a reused row that still has its former
    // number.
    for (int index = 0; index < 1000; ++index)
      if (const SceneObject* row = list->RowOf(index)) {
        CHECK(row->IsActive());
        CHECK(row->Get<Text>()->text == std::to_string(index));
        shown += std::to_string(index) + " ";
      }
    return shown;
  }

  Ref<ScrollView> scroll;
  Ref<RecycledList> list;
  int filled = 0;
};

}  // namespace

TEST_CASE_FIXTURE(Column, "A long list has rows only for what is in view") {
  Show(1000);
  // Row 4 spans 400 to 488 and row 5 would begin at 500, just at the lower edge, so five rows are
  // in view.
  CHECK(Shown() == "0 1 2 3 4 ");
  list->ScrollTo(500, 0);
  Frames(0.02f);
  CHECK(Shown() == "500 501 502 503 504 ");
  list->ScrollTo(999, 0.1f);
  Frames(0.3f);
  CHECK(Shown().ends_with(" 995 996 997 998 999 "));
  CHECK(scroll->content->Children().size() <= 8);

  // Fewer than before: the list comes back to its end.
  Show(3);
  Frames(1);
  CHECK(Shown() == "0 1 2 ");
  Show(0);
  CHECK(Shown() == "");
}

TEST_CASE_FIXTURE(Column, "A row may grow, and those below make room") {
  Show(10);
  // Row 1 begins at 100 and now ends at 488, which pushes row 2 from 200 to 500 and out of view.
  list->SetHeight(1, 388);
  CHECK(Shown() == "0 1 ");
  CHECK(list->RowOf(1)->Rect()->Size().y == 388);
  list->SetHeight(1, 88);
  CHECK(Shown() == "0 1 2 3 4 ");
  filled = 0;
  list->Refresh(2);
  list->Refresh(9);  // out of view
  CHECK(filled == 1);
}

TEST_CASE_FIXTURE(Column, "A thousand rows scroll and change, and only those in view are filled") {
  Show(1000);
  filled = 0;
  constexpr int frames = 200;
  for (int i = 0; i < frames; ++i) {
    list->ScrollTo(i * 4, 0);
    // After the first round the row that grows lies above the view: at i = 50 the list stands at
    // row 200.
    list->SetHeight(i, 120);
    list->Refresh();
    Frames(0.01f);
  }
  CHECK(filled > frames);
  CHECK(filled < 20 * frames);
}

TEST_CASE_FIXTURE(Column, "A list flies on when it's thrown, and stays when it was held still") {
  Show(1000);
  Vector2 finger;
  const auto pull = [&finger] {
    for (int i = 0; i < 10; ++i) {
      finger.y += 10;
      Input::FeedPointer(finger, true);
      Engine::Frame(1 / 60.f);
    }
  };
  const auto wayAfterRelease = [&] {
    Input::FeedPointer(finger, false);
    Engine::Frame(1 / 60.f);
    const float before = scroll->ScrolledDown();
    Frames(1);
    return std::abs(scroll->ScrolledDown() - before);
  };
  pull();
  CHECK(wayAfterRelease() > 100);
  // Puts the lifted finger back where the first pull began, so both pulls cover the same way.
  finger.y -= 100;
  pull();
  Frames(0.5f);
  CHECK(wayAfterRelease() < 1);
}

TEST_CASE_FIXTURE(Game, "A countdown goes on while the game stands still, and tells its end once") {
  Core::Instance()->Init();
  DateTime now(2026, 3, 1, 12);
  outside->now = [&] { return now; };
  auto* text = SceneObject::Make("Time", Core::Instance()->overlayCanvas)->Add<Text>();
  static int ends = 0;
  ends = 0;
  Countdown::On(*text).ShowUntil(now.AddSeconds(90), [] { ++ends; }, "Ends in");
  CHECK(text->text == "Ends in 1m 30s");
  Clock::SetSpeed(0);
  // Game time stands still, so only this counts: 90 - 31 leaves 59 seconds.
  now = now.AddSeconds(31);
  Frames(1.1f);
  CHECK(text->text == "Ends in 59s");
  now = now.AddSeconds(60);
  Frames(3);
  CHECK(ends == 1);
}

TEST_CASE("Days begin at midnight") {
  RunStateBase::ResetAll();
  outside->now = [] { return DateTime(2026, 3, 2, 0, 0, 1); };
  CHECK(Days::Today() == DateTime(2026, 3, 2));
  CHECK(Days::Since(DateTime(2026, 3, 2, 23, 59)) == 0);
  // Only 61 seconds ago, but on the date before: dates count, not spans of 24 hours.
  CHECK(Days::Since(DateTime(2026, 3, 1, 23, 59)) == 1);
  CHECK(Days::Since(DateTime(2026, 3, 4)) == -2);
  CHECK(Days::IsNewSince(DateTime()));
  CHECK_FALSE(Days::IsNewSince(DateTime(2026, 3, 3)));
}
