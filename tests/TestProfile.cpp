/*
 * Checks a profile's lives, levels, items and stored forms, and the conditions that are computed
 * from them. The fixture Profile replaces the game's clock with its own field: a test sets now and
 * calls TrueTime::Tick, and the life system of the main user catches up. References and
 * comparisons ask that main user, too, so SetMain has to come before them where lives matter.
 */
#include "Testing.h"
#include "engine/World.h"
#include "foundation/kit/Content.h"
#include "spare/Comparer.h"
#include "spare/CurrentUser.h"
#include "spare/Reference.h"
#include "spare/SDSMask.h"

namespace {

// A profile with 2 of 5 lives, at noon.
struct Profile {
  Profile() {
    // Has to come first, or it could wipe the items and the clock that are set below.
    RunStateBase::ResetAll();
    *CurrentUser::firstItems = {{ItemID::life, 5}, {ItemID::lifeslot, 5}};
    outside->isServerTimeKnown = [] { return true; };
    // Reads the field at each call, so a new value of now is the new time at once.
    outside->now = [this] { return now; };
    user->SetItem(ItemID::life, 2);
  }

  DateTime now{2026, 3, 1, 12};
  std::shared_ptr<CurrentUser> user = std::make_shared<CurrentUser>();
  // Refers into user, which therefore has to be declared above it.
  LifeSystemTask& lives = *user->lifeSystem;
};

}  // namespace

TEST_CASE_FIXTURE(Profile, "lives come back with time") {
  lives.nextLifeTime = now.AddMinutes(10);
  CurrentUser::SetMain(user);
  // A life takes 30 minutes; with 10 to go, 20 of 30 have passed.
  CHECK(lives.GetLifeProgression() == doctest::Approx(2 / 3.));
  CHECK(lives.GetTimer() == "00:10:00");

  // The lives were due at 12:10, 12:40 and 13:10, and it is 13:15: 2 + 3 = 5, which is full.
  now = now.AddMinutes(75);  // 65 minutes too late
  TrueTime::Tick();
  CHECK(user->Item(ItemID::life) == 5);
  CHECK(lives.IsFull());
  CHECK(lives.GetTimer() == "...");

  lives.BurnLife();
  now = now.AddSeconds(2);
  TrueTime::Tick();
  // The half hour counts from the tick that noticed the missing life, not from the moment it was
  // burnt.
  CHECK(lives.nextLifeTime == now.AddMinutes(30));
  lives.SetUnlimitedLives(26);
  lives.BurnLife();
  // One life was burnt above, so 5 means that unlimited lives fill the count and that burning then
  // costs none.
  CHECK(user->Item(ItemID::life) == 5);
  CHECK(lives.GetTimer() == "26:00:00");
  CHECK(Reference::Get("UnlimitedLifesSpan") == 26);
  now = now.AddHours(27);
  TrueTime::Tick();
  CHECK(Reference::Get("UnlimitedLifesSpan") == 0);

  // Another profile ends the refill of this one.
  user->SetItem(ItemID::life, 1);
  CurrentUser::SetMain(std::make_shared<CurrentUser>());
  now = now.AddHours(9);
  TrueTime::Tick();
  CHECK(user->Item(ItemID::life) == 1);
}

TEST_CASE_FIXTURE(Profile, "levels and items of a profile, and its stored forms") {
  CHECK(user->level() == 1);
  user->sessions = {{1, {500, 1}}, {2, {0, 2, 0, 2}}, {3, {120, 4, 1, 2, 1}}};
  CHECK(user->level() == 4);
  CHECK(user->GetScore(9) == 0);
  CHECK_THROWS(user->Item(ItemID::saw));
  CHECK_FALSE(user->IsEmpty());
  CHECK(CurrentUser().IsEmpty());

  user->name = "Mia <3";
  user->SetItem(ItemID::lifeslot, 5);
  lives.nextLifeTime = now;
  const auto all = CurrentUser::Deserialize(user->Serialize());
  CHECK(all->Serialize() == user->Serialize());
  // The second number of each session counts: 1 + 2 + 4 = 7.
  CHECK(all->sessionCount == 7);
  CHECK(all->CompareTo(*user));
  const auto scores = CurrentUser::DeserializeJSON(user->SerializeJSON());
  CHECK(scores->SerializeJSON() == user->SerializeJSON());
  // The JSON form leaves the counts out, unlike the other one.
  CHECK(scores->sessions[3].totalCount == 0);

  // An unreadable level yields an empty profile here, whereas the JSON form throws.
  CHECK(CurrentUser::Deserialize("<user id='1'><sessions><session level='x'/></sessions></user>")->IsEmpty());
  CHECK_THROWS(CurrentUser::DeserializeJSON("{\"score\":3}"));
}

TEST_CASE_FIXTURE(Profile, "references, comparisons and masks") {
  CHECK(Reference::Get("HasLife") == 0);  // no profile yet
  CHECK(Reference::Get("TimeIsKnown") == 1);
  CHECK(Reference::Get("Weather") == 0);
  CHECK(Reference::Keys().size() == 4);

  CurrentUser::SetMain(user);
  CHECK(Reference::Get("HasLife") == 1);
  Comparer comparer;
  // The same two values fail with the default operator and pass with EqualLess.
  CHECK_FALSE(comparer.GetResult());
  comparer.comparionOperator = Comparer::ComparisonOperator::EqualLess;
  CHECK(comparer.GetResult());
  comparer.valueA.source = Comparer::Value::ComparisonSource::Item;
  comparer.valueA.compareItemID = ItemID::life;
  CHECK_FALSE(comparer.GetResult());

  const auto mask = [](std::vector<std::string> needs) {
    SceneObject* object = SceneObject::Make("masked");
    // The mask must not wake before its requirements are set, so the object is inactive until
    // then.
    object->SetActive(false);
    object->Add<SDSMask>()->requirements = std::move(needs);
    object->SetActive(true);
    return object->IsDoomed();
  };
  CHECK_FALSE(mask({"adverts"}));  // nobody to ask
  SceneObject::Make("registry")->Add<Content>()->SDSymbols = {"adverts", "cloud"};
  CHECK_FALSE(mask({}));
  CHECK_FALSE(mask({"cloud", "adverts"}));
  // One missing symbol is enough to doom the object.
  CHECK(mask({"cloud", "shop"}));
  World::Clear(true);
}
