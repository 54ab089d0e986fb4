/*
 * Gives a player simulated friends in two ways: three at once through Welcome, or one some hours
 * after a link was made. Invite plans the newcomer work and Came cancels it; both ways end in
 * Befriend, which writes the entry and then starts the hearts. Marks under simulated/welcomed and
 * simulated/invited keep the letter and present to one time, and the newcomer to one plan a day.
 */
#include "cloud/simulated/Neighbours.h"

#include <algorithm>
#include <nlohmann/json.hpp>
#include <set>

#include "cloud/DueWork.h"
#include "cloud/Mailbox.h"
#include "cloud/functions/Friends.h"
#include "cloud/simulated/Chance.h"
#include "cloud/simulated/Hearts.h"
#include "cloud/simulated/People.h"
#include "cloud/simulated/Spans.h"

namespace {

constexpr std::size_t first = 3, most = 12;
// Whoever has the seat for 60 days or less never passes this.
constexpr std::int64_t stays = 60 * day;  // at least, so that friends aren't gone in a week

// Their ids; the list may be long.
nlohmann::json FriendsOf(const Tree& tree, const std::string& player) {
  return tree.ReadFields("users/" + player + "/social/e", {});
}

void Befriend(const Work& work, const std::string& player, const Person& person, bool cameByLink) {
  nlohmann::json entry = Friends::Describe(work.tree, person.Id());
  entry.update({{"d", work.now}, {"h", work.now}});
  if (cameByLink) entry["l"] = true;
  work.Write({{Friends::Entry(player, person.Id()), entry}, {"users/" + player + "/social/f", work.now}});
  Hearts::Begin(work, player, person);
}

// Who comes by a link is there some hours later.
const DueWork newcomer("newcomer", 6 * hour, [](const DueWork::Call& call) {
  // Judged when the work runs, not when the link was made, so friends gained in between count
  // towards the limit.
  const nlohmann::json friends = FriendsOf(call.tree, call.key);
  if (friends.size() >= most) return;
  const Person* newest = nullptr;
  const std::vector<Person> people = People::At(call.now);
  for (const Person& person : people)
    if (person.Leaves() > call.now + stays && !friends.contains(person.Id()) &&
        (!newest || person.FirstPlayed() > newest->FirstPlayed()))
      newest = &person;
  if (newest) Befriend(call, call.key, *newest, true);
});

}  // namespace

void Neighbours::Welcome(const Work& work, const std::string& player) {
  // Who was invited has a friend already. Those who have left stay friends, but are company no more.
  const nlohmann::json friends = FriendsOf(work.tree, player);
  // Find knows simulated ids alone, so a real friend doesn't end this.
  for (const auto& [id, entry] : friends.items())
    if (const auto person = Person::Find(id); person && person->Leaves() > work.now) return;
  const auto fits = [&](const Person& person) {
    const int levels = person.Levels(work.now);
    return levels >= 10 && levels <= 150 && person.Leaves() > work.now + stays;
  };
  std::set<std::string> faces;  // each has one of their own
  // Asks for as many as there are seats, since more than three may be needed to pass over faces
  // already taken. None of them is a friend yet: one who still plays would have ended the method
  // above.
  for (const Person& person : People::Some(Person::seats, player, work.now, fits))
    if (faces.size() < first && faces.insert(person.Face()).second) Befriend(work, player, person, false);
  const std::string path = "simulated/welcomed/" + player;
  if (work.tree.Has(path)) return;
  work.Write({{path, work.now}});
  Mailbox::Put(work, player, Mailbox::Letter,
               {{"c", "Vadiz"}, {"j", "neighbours_letter_title"}, {"k", "neighbours_letter"}});
  const std::int64_t aboveAllLetters = work.now - 30 * day;
  Mailbox::PutAt(work, player, Mailbox::Present,
                 {{"c", "Vadiz"}, {"j", "neighbours_present"}, {"d", {"50 money", "30 infinite_life"}}},
                 aboveAllLetters);
}

// The day's mark stays, so another link on that day plans nobody new.
void Neighbours::Came(const Work& work, const std::string& player) { newcomer.Cancel(work, player); }

void Neighbours::Invite(const Work& work, const std::string& player) {
  const std::string path = "simulated/invited/" + player;
  const std::int64_t today = work.now / day;
  if (work.tree.Read(path) == today || !work.tree.Has("users/" + player + "/public")) return;
  work.Write({{path, today}});
  // One to six hours from now: a chance of 0.4 gives 1 + 2 = 3 hours.
  newcomer.Plan(work, player, work.now + hour + static_cast<std::int64_t>(5 * hour * Chance(player, today)));
}
