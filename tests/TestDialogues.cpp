/*
 * Plays small dialogues through the real DialogueManager, with taps fed in as pointer input and
 * game events sent by name. The fixture puts a button in the middle of a canvas, so that a test
 * can tell whether a tap reached the game or was kept by the dialogue. Tell replaces the shared
 * tables with one dialogue and asks the manager to begin it; Tap and DialogueEvent then move it
 * on, while Line, actions and rings show what happened. Time passes through Frames alone, so each
 * step is followed by enough frames for it to settle.
 */
#include "GameFixture.h"
#include "engine/Button.h"
#include "engine/Canvas.h"
#include "engine/Image.h"
#include "engine/Input.h"
#include "engine/Rectangle.h"
#include "engine/Text.h"
#include "foundation/SaveManager.h"
#include "shell/Core.h"
#include "vaza/dialogues/DialogueData.h"
#include "vaza/dialogues/DialogueEventData.h"
#include "vaza/dialogues/DialogueManager.h"
#include "vaza/dialogues/DialogueMarks.h"
#include "vaza/rooms/ClientRoomData.h"

namespace {

// A small story of its own, with a button that it can mark.
struct Fixture : Game {
  Fixture() {
    Core::Instance()->Init();
    dialogues = Core::Instance()->dialogueManager;
    // Collects the actions in the order in which they are told, each followed by a space, so that
    // one comparison checks both names and order.
    dialogues->DialogueActionEvent.Add(dialogues.Get(), [this](std::string action) { actions += action + " "; });
    SceneObject* canvas = SceneObject::Make("Ground");
    canvas->Add<Canvas>();
    button = SceneObject::Make("Bell", canvas);
    // Centred on the origin it reaches 50 units up, so Tap() at its default height of 200 misses
    // it and Tap({0, 0}) hits it.
    button->Add<Rectangle>()->SetSize({200, 100});
    button->Add<Image>();
    button->Add<Button>()->clicked.Add(dialogues.Get(), [this] { ++rings; });
    Frames(0.1f);
  }

  // One dialogue; the table's lines are replaced.
  void Tell(std::vector<DialogueDataRow> lines, std::vector<std::string> requirement = {}) {
    DialogueData::Instance().Rows = std::move(lines);
    // The event names its lines from 1 up to and including the last, while Line() counts from 0:
    // three lines are 1 to 3 here and 0 to 2 there.
    const int last = static_cast<int>(DialogueData::Instance().Rows.size());
    DialogueEventData::Instance().Rows = {{0, "Test", std::move(requirement), 1, last}};
    // One entry for the one dialogue, marked as not yet shown, so that Tell can be called
    // repeatedly within a test.
    SaveManager::privateData().dialogueShowed.assign(1, false);
    dialogues->CheckForAvailableTutorial(false);
    Frames(0.3f);
  }
  void Tap(Vector2 place = {0, 200}) {
    Input::FeedPointer(place, true);
    // A frame passes between press and release, so that they come as two separate changes of the
    // pointer.
    Frames(0.05f);
    Input::FeedPointer(place, false);
    Frames(0.3f);
  }
  int Line() const { return dialogues->currentDialogueCounter; }

  Ref<DialogueManager> dialogues;
  SceneObject* button;
  std::string actions;
  int rings = 0;
};

}  // namespace

TEST_CASE_FIXTURE(Fixture, "a talk goes on by taps, tells what it asks of the screen, and is remembered") {
  Tell({{.Mode = "Dialog", .Char_1 = "Grandma", .Char_1_Exp = "happy", .Text = "Tea?", .HideAction = "pour"},
        {.Mode = "Dialog", .Char_1 = "Vadiz", .Char_1_Exp = "happy", .Text = "Gladly.", .ShowAction = "drink"}});
  CHECK(Line() == 0);
  Tap({0, 0});
  CHECK(rings == 0);  // all else is blocked
  CHECK(Line() == 1);
  // "pour" belongs to the end of the first line and "drink" to the start of the second, so one tap
  // brings both, in this order.
  CHECK(actions == "pour drink ");
  CHECK_FALSE(dialogues->IsDialogueShown(0));
  Tap();
  Tap();
  Frames(1);
  CHECK_FALSE(dialogues->IsShowing());
  // Counted as shown once it is over; after the first tap it wasn't yet.
  CHECK(dialogues->IsDialogueShown(0));
  CHECK_FALSE(Core::Instance()->BlockInput());
  Tap({0, 0});
  CHECK(rings == 1);
}

TEST_CASE_FIXTURE(Fixture, "a chat shows what was written and nothing else") {
  // Joins the texts of the active messages. Hidden ones are passed over, so the result is what a
  // player would read.
  const auto messages = [] {
    std::string texts;
    for (const SceneObject* list : DialogueManager::GetSceneObjects("Messages"))
      for (const SceneObject* message : list->Children())
        if (message->IsActive()) texts += message->FindBelow("Text")->Get<Text>()->text + " ";
    return texts;
  };
  // The second round would begin with the first one's messages if they weren't cleared away at the
  // end.
  for (int time = 0; time < 2; ++time) {
    Tell({{.Mode = "Dialog", .Char_1 = "Student", .Char_1_Exp = "happy", .Text = "@<<Hello?"},
          {.Mode = "Dialog", .Char_1 = "Vadiz", .Char_1_Exp = "happy", .Text = "@<<Hello!"}});
    // The leading "@<<" is a mark for the chat and isn't part of what is shown.
    CHECK(messages() == "Hello? ");
    Tap();
    CHECK(messages() == "Hello? Hello! ");
    Tap();
    Frames(1);
    CHECK(messages().empty());
  }
}

TEST_CASE_FIXTURE(Fixture, "a lesson waits for what it asks for") {
  Tell({{.Mode = "Tutorial", .Text = "Ring it.", .HideTrigger = "rung", .ForceClickObject = {"Bell"}},
        {.Mode = "Tutorial", .Text = "Well done.", .AppearTrigger = "window_opened", .HideTrigger = "bought"}});
  // This tap lands beside the bell that the line marks, so the lesson stays where it is.
  Tap();
  CHECK(Line() == 0);
  Tap({0, 0});
  CHECK(rings == 1);
  dialogues->DialogueEvent("window_opened");
  CHECK(Line() == 1);
  // The trigger of the line before comes late here and must not close the current line, which
  // waits for "bought".
  dialogues->DialogueEvent("rung");
  Frames(1);
  CHECK(dialogues->IsShowing());
  dialogues->DialogueEvent("bought");
  // Sent a second time when the first has already been answered; the repetition must do no harm.
  dialogues->DialogueEvent("bought");
  Frames(1);
  CHECK_FALSE(dialogues->IsShowing());
}

TEST_CASE_FIXTURE(Fixture, "where the thing isn't that a lesson marks, a tap goes on; where it comes late, it counts") {
  Tell({{.Mode = "Tutorial", .Text = "Open it.", .ForceClickObject = {"Chest"}},
        {.Mode = "Tutorial",
         .Text = "Ring it.",
         .AppearTrigger = "opened",
         .HideTrigger = "rung",
         .ForceClickObject = {"Late"}}});
  // No object is called "Chest", so waiting for a tap on it would never end; a tap anywhere goes
  // on instead.
  Tap();
  CHECK(Line() == 1);
  // From here the marked object exists. The next tap beside it no longer ends the lesson, and the
  // one on it reaches the button.
  button->name = "Late";
  Frames(0.1f);
  Tap();
  CHECK(dialogues->IsShowing());
  Tap({0, 0});
  CHECK(rings == 1);
}

TEST_CASE_FIXTURE(Fixture, "who skips a lesson gets no more of them, but hears the story") {
  const DialogueDataRow lesson{.Mode = "Tutorial", .Text = "Listen."};
  Tell({lesson, lesson});
  dialogues->OnButtonClick("skip");
  Frames(0.3f);
  // While the question about skipping is open, a tap must not move the lesson on.
  Tap();
  CHECK(Line() == 0);
  dialogues->OnButtonClick("skip_confirm");
  Frames(1);
  CHECK(SaveManager::playerData().skipTutorial);
  Tell({lesson, lesson});
  CHECK_FALSE(dialogues->IsShowing());
  // A skipped lesson is noted as shown although nobody saw it.
  CHECK(dialogues->IsDialogueShown(0));
  Tell({{.Mode = "Dialog", .Char_1 = "Grandma", .Char_1_Exp = "sad", .Text = "Where are you, Lor?"}});
  CHECK(dialogues->IsShowing());
}

TEST_CASE_FIXTURE(Fixture, "one that waits to be asked for begins only then") {
  const DialogueDataRow lesson{.Mode = "Tutorial", .Text = "Doubles help."};
  Tell({lesson}, {"CHECK_FROM_CODE", "game_level:>= 1"});
  dialogues->ShowDialogueIfMetRequirement(DialogueID::Game_Opening);
  CHECK_FALSE(dialogues->IsShowing());
  // Both conditions now hold: the code asks for the dialogue, and the level is at least 1.
  SaveManager::publicData().currentLevelPlayed = 1;
  dialogues->ShowDialogueIfMetRequirement(DialogueID::Game_Opening);
  CHECK(dialogues->IsShowing());
  CHECK_FALSE(dialogues->CheckForAvailableTutorial(true));  // one at a time
}

TEST_CASE_FIXTURE(Fixture, "an answer leads to any line, and one that waits for a room tells which") {
  const DialogueDataRow line{.Mode = "Dialog", .Char_1 = "Grandma", .Char_1_Exp = "happy", .Text = "Well?"};
  Tell({line, line, line}, {"CHECK_FROM_CODE", "force_decor:BEDROOM"});
  CHECK(dialogues->CheckForForceDecorRoom(0) == ClientRoomData::Instance().IndexOf("BEDROOM"));
  Tell({line, line, line});
  CHECK(dialogues->CheckForForceDecorRoom(0) == -1);
  // The jumps count lines from 1 and the last one wins, so "goto:3" ends at Line() 2. Only "wave"
  // is passed on to those who listen for actions.
  dialogues->ExecuteAction({"goto:2", "wave", "goto:3"});
  CHECK(Line() == 2);
  CHECK(actions == "wave ");
  // An answer without actions goes on to the next line; after the last one that is the end.
  dialogues->ExecuteAction({});
  Frames(1);
  CHECK_FALSE(dialogues->IsShowing());
}

TEST_CASE("Hands point from where there is room") {
  CHECK(DialogueMarks::GetArrowAutoPosition(-5, 0) == DialogueArrow::LEFT);
  // The greater distance decides the axis and its sign the side: 5 against 3 gives RIGHT, whereas
  // 1 against 3 gives UP.
  CHECK(DialogueMarks::GetArrowAutoPosition(5, 3) == DialogueArrow::RIGHT);
  CHECK(DialogueMarks::GetArrowAutoPosition(1, 3) == DialogueArrow::UP);
  CHECK(DialogueMarks::GetArrowAutoPosition(1, -3) == DialogueArrow::DOWN);
  CHECK(DialogueMarks::GetArrowAutoPosition(-1, 0) == DialogueArrow::LEFT);
}
