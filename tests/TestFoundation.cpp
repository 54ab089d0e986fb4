/*
 * Tests the ground the game stands on: singletons, the event bus, cooldowns, and the helpers for
 * texts, numbers and chance. The first three run in a fixture that starts from fresh state, keeps
 * the log lines and prevents saving. Handlers of the event bus write into one shared string, so a
 * single comparison shows who was called and in which order. Cooldowns read a clock that the test
 * moves by hand. The helpers need no fixture and are mostly checked against tables of input and
 * expected result.
 */
#include <stdexcept>

#include "LogLines.h"
#include "Testing.h"
#include "engine/Json.h"
#include "engine/World.h"
#include "foundation/CooldownManager.h"
#include "foundation/EventBus.h"
#include "foundation/EventBusData.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Singleton.h"
#include "foundation/Utilities.h"

namespace {

// State is reset before and after each test, so neither what ran earlier nor what runs next can be
// affected. The player begins with empty data.
struct Fixture {
  Fixture() {
    RunStateBase::ResetAll();
    outside->canSave = [] { return false; };
    SaveManager::Init(PlayerData());
  }
  ~Fixture() {
    // The objects go first, and their pending removals are carried out at once, so none is left
    // when the state is reset.
    World::Clear(true);
    World::RunRemovals();
    RunStateBase::ResetAll();
  }

  LogLines heard;
  // Refers into the member above and must stay below it, since members are built in the order in
  // which they are declared.
  std::vector<std::string>& log = heard.lines;
};

struct Only final : Singleton<Only> {
  // Counts its calls, which lets the test see that asking for the instance again doesn't create it
  // again.
  void OnSingletonCreated() { ++made; }
  int made = 0;
};

using EventBusData::DailyRewardData;
using EventBusData::LevelCompleteData;

// Shared by all handlers and not reset by the fixture, so a test has to clear it before it
// listens.
std::string story;  // what the handlers heard, in order

struct Hearer : Component {
  // Takes the data by value and changes its copy. The handlers that follow must still see the old
  // id, which "c1" after "bad1" shows. The throw comes after the note, so the story also tells
  // that the failing handler was reached.
  void On(DailyRewardData data) {
    story += object->name + data.itemId + " ";
    data.itemId = "changed";
    if (object->name == "bad") throw std::runtime_error("broken");
  }
  // Has another data type than the event is triggered with. It is subscribed under the same name
  // and must stay silent.
  void OnLevel(const LevelCompleteData&) { story += "level "; }
};
void Hear(const DailyRewardData& data) { story += "function" + data.itemId + " "; }

Hearer* MakeHearer(const char* name) { return SceneObject::Make(name)->Add<Hearer>(); }

}  // namespace

TEST_CASE_FIXTURE(Fixture, "a singleton is made once and never again after its end") {
  Only* only = Only::Instance();
  CHECK(only->object->name == "(singleton) " + std::string(ClassName<Only>()));
  CHECK(only->object->IsPersistent());
  CHECK(Only::Instance() == only);
  CHECK(only->made == 1);
  // The end of the object is remembered: asking once more gives null and a log line, not a second
  // instance.
  only->object->DestroyNow();
  CHECK(Only::Instance() == nullptr);
  CHECK(log.back().ends_with("already destroyed on application quit. Won't create again - returning null."));
}

TEST_CASE_FIXTURE(Fixture, "the event bus") {
  story.clear();
  EventBus& bus = EventBus::Instance();
  Hearer *a = MakeHearer("a"), *bad = MakeHearer("bad"), *c = MakeHearer("c"), *late = MakeHearer("late");
  // The first hearer is subscribed twice and yet heard once, so a repeated subscription adds
  // nothing.
  for (Hearer* hearer : {a, bad, c, a}) bus.Subscribe<&Hearer::On>("bought", hearer);
  bus.Subscribe<&Hear>("bought");
  bus.Subscribe<&Hearer::OnLevel>("bought", a);

  bus.TriggerEvent("bought", DailyRewardData{.itemId = "1"});
  CHECK(story == "a1 bad1 c1 function1 ");
  CHECK(log.back() == "[EventBus] Event bought error. Error Count : 1. Ex : broken");

  // A new handler takes the place that was freed last; one whose object is gone isn't called.
  story.clear();
  bus.Unsubscribe<&Hearer::On>("bought", bad);
  bus.Subscribe<&Hearer::On>("bought", late);
  // Destroyed without unsubscribing, so the bus itself has to notice that the object is gone.
  a->object->DestroyNow();
  bus.TriggerEvent("bought", DailyRewardData{.itemId = "2"});
  CHECK(story == "late2 c2 function2 ");

  log.clear();
  bus.TriggerEvent("sold", DailyRewardData());
  bus.Unsubscribe<&Hear>("sold");
  bus.Unsubscribe<&Hearer::On>("bought", bad);
  // The trigger nobody listens to writes two lines, and each of the two vain unsubscriptions
  // writes one.
  REQUIRE(log.size() == 4);
  CHECK(log[0] == "[EventBus] Triggered Event Name : sold");
  CHECK(log[1] == "[EventBus] No Event subscribed : (Event:sold, Value:EventBusData::DailyRewardData)");
  CHECK(log[2] == "[EventBus] Event : EventBusData::DailyRewardData\n There is no event registered with this name");
  CHECK(log[3].ends_with("Hearer::On\n This delegate is not registered in EventBusData::DailyRewardData Event"));
}

TEST_CASE_FIXTURE(Fixture, "cooldowns") {
  DateTime now;
  // The clock reads the local variable by reference, so assigning to it moves the time for the
  // cooldowns.
  outside->now = [&] { return now; };
  auto* cooldowns = SceneObject::Make("cooldowns")->Add<CooldownManager>();
  constexpr CooldownID id{3};

  struct Case {
    DateTime start;
    float minutes;
    double passed;
    double left;
  };
  // Daily cooldowns end at the next midnight: 23:30 leaves 1800 seconds. Monthly ones end with the
  // month: noon on 31 January leaves 43200. Other lengths count in minutes, so 0.1 is 6 seconds.
  // What is left is rounded up and doesn't fall below zero: 599.2 of 600 seconds leave 1, and
  // 600.5 leave 0.
  const Case cases[] = {
      {DateTime(2026, 3, 1, 23, 30), CooldownManager::DAILY_COOLDOWN, 0, 1800},
      {DateTime(2026, 3, 1, 0, 10), CooldownManager::DAILY_COOLDOWN, 0, 85800},
      {DateTime(2026, 1, 31, 12), CooldownManager::MONTHLY_COOLDOWN, 0, 43200},
      {DateTime(2026, 2, 1), CooldownManager::MONTHLY_COOLDOWN, 0, 28 * 86400},
      {DateTime(2026, 3, 1), 0.1f, 0, 6},
      {DateTime(2026, 3, 1), 10, 599.2, 1},
      {DateTime(2026, 3, 1), 10, 600.5, 0},
  };
  for (const Case& one : cases) {
    CAPTURE(one.start.Iso());
    now = one.start;
    cooldowns->StartCooldown(id, one.minutes);
    now = now.AddSeconds(one.passed);
    CHECK(cooldowns->GetCooldown(id, true) == one.left);
    // Starting the same id again replaces its entry, so the list doesn't grow.
    CHECK(SaveManager::privateData().cooldowns.size() == 1);
  }
  // The last case has run out. Without the second argument that is told as -1 and not as 0, and
  // asking doesn't remove the entry, as the next line shows.
  CHECK(cooldowns->GetCooldown(id) == -1);
  CHECK(Json::Write(SaveManager::privateData().cooldowns) == R"([{"a":3,"b":1772323200000,"c":10}])");
  // The same text whichever way the list was changed.
  cooldowns->SetCooldownStartTime(id, now);
  // The start is kept in milliseconds, so it is larger by 600500 after the clock moved on by 600.5
  // seconds.
  CHECK(Json::Write(SaveManager::privateData().cooldowns) == R"([{"a":3,"b":1772323800500,"c":10}])");
  CHECK(cooldowns->IsOnCooldown(id, true));

  cooldowns->StartCooldown(CooldownID{4}, 1);
  cooldowns->StartCooldown(CooldownID{5}, 1);
  cooldowns->excludedFromClearUnused = {CooldownID{5}};
  now = now.AddMinutes(5);
  // Five minutes later id 3 still runs, as it lasts ten from its new start. Ids 4 and 5 are both
  // over, but 5 is excluded from clearing, so two entries stay.
  cooldowns->ClearUnusedCooldowns();
  CHECK(SaveManager::privateData().cooldowns.size() == 2);
  cooldowns->EndCooldown(id);
  CHECK(cooldowns->GetStartTime(id) == DateTime::Epoch());

  // Gives back the key with both placeholders, so the results show which key was chosen and which
  // values were filled in. Where there is only one value, "(y)" stays.
  outside->translate = [](const std::string& key, const std::string&) { return key + " (x) (y)"; };
  const auto text = CooldownManager::GetCooldownTextFromTimeLeft;
  // The two largest units are shown and the rest is dropped: 86399 seconds become 23 hours and 59
  // minutes. The flag chooses between the short keys and the long ones.
  CHECK(text(3 * 86400 + 5 * 3600, true) == "cooldown_d_h 3 5");
  CHECK(text(86399, true) == "cooldown_h_m 23 59");
  CHECK(text(3600, false) == "cooldown_long_h_m 1 0");
  CHECK(text(45, false) == "cooldown_long_s 45 (y)");
  CHECK(text(-1, true) == "cooldown_s -1 (y)");
  CHECK(CooldownManager::GetPeriodText(2 * 3600) == "cooldown_h 2 (y)");
  CHECK(CooldownManager::GetPeriodText(2 * 3600 + 300) == "cooldown_h_m 2 5");
}

TEST_CASE("texts in other forms") {
  using Change = std::string (*)(std::string_view);
  struct Case {
    Change change;
    const char* from;
    const char* to;
  };
  // A word all in capitals keeps them, while "uSA" becomes "Usa". A letter after a digit counts as
  // the beginning of a word, one after an apostrophe doesn't. Doubled underscores leave no gap in
  // Pascal case.
  const Case cases[] = {
      {Utilities::ToTitleCase, "double_drill", "Double_Drill"},
      {Utilities::ToTitleCase, "event bypass USA uSA", "Event Bypass USA Usa"},
      {Utilities::ToTitleCase, "O'NEIL 3d", "O'neil 3D"},
      {Utilities::ToTitleCaseWithSpaces, "daily_reward", "Daily Reward"},
      {Utilities::ToTitleCaseWithSpaces, "ab_c", "Ab_c"},
      {Utilities::ToSentenceCase, "fireplace", "Fireplace"},
      {Utilities::TitleCaseToSnakeCase, "Double Drill", "double_drill"},
      {Utilities::PascalCaseToSnakeCase, "DailyReward", "daily_reward"},
      {Utilities::PascalCaseToSnakeCase, "ABC", "a_b_c"},
      {Utilities::SnakeCaseToPascalCase, "daily__reward", "DailyReward"},
      {Utilities::AddSpacesToSentence, "NoAdsOffer", "No Ads Offer"},
      {Utilities::AddSpacesToSentence, "A B", "A B"},
      {Utilities::RemoveSpacesAndAposthropes, "living_room's", "livingrooms"},
      {Utilities::GetIcon, "money", "<sprite name=\"money\">"},
  };
  for (const Case& one : cases) {
    CAPTURE(one.from);
    CHECK(one.change(one.from) == one.to);
    // An empty text stays empty in each form except the icon, which still gets its tag.
    CHECK(one.change("") == (one.change == Utilities::GetIcon ? "<sprite name=\"\">" : ""));
  }

  // The type decides about decimals: a double loses its fraction, a float shows two digits. The
  // sign isn't counted as a digit, so -123 gets no comma.
  CHECK(Utilities::AddCommas(12345) == "12,345");
  CHECK(Utilities::AddCommas(-1234567.4) == "-1,234,567");
  CHECK(Utilities::AddCommas(-123.0) == "-123");
  CHECK(Utilities::AddCommas(1234.5f) == "1,234.50");
  // A part that isn't a number becomes 0, while a wrong count of parts gives the zero vector.
  CHECK(Utilities::ToVector2("1.5,abc") == Vector2{1.5f, 0});
  CHECK(Utilities::ToVector2("1,2,3") == Vector2());
  CHECK(Utilities::Vector2ToString({1.5f, -0.25f}) == "1.5,-0.25");

  const DateTime day(2026, 3, 1);
  // A first time after the second reads as "ago", one before it as time still to go. Part of a
  // second counts as a whole one, but half a millisecond gives an empty text.
  CHECK(Utilities::TimeFrom(day, day) == "current");
  CHECK(Utilities::TimeFrom(day.AddDays(3.5), day) == "3d ago");
  CHECK(Utilities::TimeFrom(day.AddMinutes(125), day) == "2h 5m ago");
  CHECK(Utilities::TimeFrom(day, day.AddMinutes(90)) == "1h 30m");
  CHECK(Utilities::TimeFrom(day.AddSeconds(0.2), day) == "1s ago");
  CHECK(Utilities::TimeFrom(day.AddSeconds(0.0005), day) == "");
}

TEST_CASE("numbers, versions and chance") {
  CHECK(Utilities::TestBinaryIntValue(5, 2));
  // Negative numbers count as having no bits set, here and in BitCount. Positions wrap at 32, so
  // setting bit 33 sets bit 1, which is the value 2.
  CHECK_FALSE(Utilities::TestBinaryIntValue(-1, 31));
  CHECK(Utilities::SetBinaryIntValue(0, 33) == 2);
  CHECK(Utilities::BitCount(7) == 3);
  CHECK(Utilities::BitCount(-1) == 0);
  CHECK(Utilities::Approximately(1, 1.5, 0.5));
  const Box box{{0, 0}, {2, 1}};
  // Both boxes have an area of 2 and share an area of 1, hence 50.
  CHECK(Utilities::IntersectionPercentage(box, {{1, 0}, {3, 1}}) == 50);
  CHECK(Utilities::IntersectionPercentage(box, {{5, 5}, {6, 6}}) == 0);

  CHECK(Utilities::IsCurrentVersionEnough("1.0"));
  CHECK_FALSE(Utilities::IsCurrentVersionEnough("99.0.0"));
  for (const char* wrong : {"", "1", "1.x", "1.0.", "1.2.3.4.5"})
    CHECK_THROWS_AS_MESSAGE(Utilities::IsCurrentVersionEnough(wrong), std::invalid_argument, wrong);

  CHECK(Utilities::GetAmountFromRange("5") == 5);
  bool found[2] = {};
  // Amounts 2 and 3 land at index 0 and 1. Both ends of the range belong to it, and a hundred
  // draws make it practically certain that each turns up.
  for (int i = 0; i < 100; ++i) found[Utilities::GetAmountFromRange("2-3") - 2] = true;
  CHECK((found[0] && found[1]));
  for (const char* wrong : {"", "-5", "2-", "many", "99999999999"})
    CHECK_THROWS_AS_MESSAGE(Utilities::GetAmountFromRange(wrong), std::invalid_argument, wrong);

  std::vector<int> leftover;
  std::vector<int> drawn = Utilities::GetRandomIndex({1, 2, 3, 4}, 3, &leftover);
  CHECK(drawn.size() == 3);
  // What was drawn and what was left over must together be the whole list, so nothing is drawn
  // twice or lost.
  drawn.insert(drawn.end(), leftover.begin(), leftover.end());
  std::sort(drawn.begin(), drawn.end());
  CHECK(drawn == std::vector{1, 2, 3, 4});
  CHECK_THROWS_WITH(Utilities::GetRandomIndex({1}, 2), "Cannot get elements more than the list size!");
  // An element with chance 0 is never drawn, so the only one with a chance always is.
  for (int i = 0; i < 100; ++i) CHECK(Utilities::GetRandomElementWithChancesFromList<int>({7, 8, 9}, {0, 1, 0}) == 8);
}
