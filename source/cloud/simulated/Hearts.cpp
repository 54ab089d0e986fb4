#include "cloud/simulated/Hearts.h"

#include <nlohmann/json.hpp>

#include "cloud/DueWork.h"
#include "cloud/Mailbox.h"
#include "cloud/OnWrite.h"
#include "cloud/TreePath.h"
#include "cloud/functions/Friends.h"
#include "cloud/simulated/Chance.h"
#include "cloud/simulated/Person.h"
#include "cloud/simulated/Spans.h"

namespace {

constexpr int mostHearts = 4;  // in a box: with five nobody can be asked any more
constexpr int mostRequests = 2;

// "neighbour-7-3/PLAYER": the key of all that lies between two friends.
std::string Key(const std::string& person, const std::string& player) { return person + "/" + player; }
std::pair<std::string, std::string> Parts(const std::string& key) {
  const std::size_t end = key.find('/');
  return {key.substr(0, end), key.substr(end + 1)};
}

// Puts a mail of that kind into the player's box, unless enough of them wait there.
void Send(const DueWork::Call& call, Mailbox::Type type, int most) {
  const auto [id, player] = Parts(call.key);
  const auto person = Person::Find(id);
  if (person && Mailbox::Count(call.tree, player, type) < most)
    Mailbox::Put(call, player, type, {{"a", id}, {"c", person->Name()}, {"d", {"1 lives"}}});
}

const DueWork heart("heart", hour, [](const DueWork::Call& call) { Send(call, Mailbox::Heart, mostHearts); });
const DueWork thanks("thanks", day, [](const DueWork::Call& call) { Send(call, Mailbox::Heart, mostHearts); });

// Whoever has left, or is a friend no more, asks for nothing.
const DueWork wish("wish", 84 * hour, [](const DueWork::Call& call) {
  const auto [id, player] = Parts(call.key);
  const auto person = Person::Find(id);
  if (!person || person->Leaves() <= call.now || !call.tree.Has(Friends::Entry(player, id))) return;
  Send(call, Mailbox::Request, mostRequests);
  wish.Plan(call, call.key, call.now + Between(60 * hour, 84 * hour, Chance(call.key, call.now)));
});

// One friend answers at once; who else is asked meanwhile takes longer.
void Answer(const OnWrite::Call& call, const std::string& person) {
  const std::string path = "simulated/answers/" + call.writer, key = Key(person, call.writer);
  const nlohmann::json next = call.tree.Read(path);
  const bool isFirst = next.is_null() || next < call.now || next > call.now + hour;  // a clock may have been ahead
  const double chance = Chance(key, call.now);
  if (!isFirst && Chance(key + " forgets", call.now) < 0.2) return;
  const std::int64_t time =
      call.now + (isFirst ? Between(minute, 3 * minute, chance) : Between(5 * minute, hour, chance));
  if (isFirst) call.Write({{path, time}});
  heart.Plan(call, key, time);
}

// Simulated people read their mails at once, and nothing of them stays, nor the date that comes with them.
[[maybe_unused]] const bool forgetsDates = [] {
  OnWrite::AnywhereIn("users/*/social/a", [](const Work& work, const std::string& path) {
    if (Person::Find(std::string(TreePath::Split(path)[1]))) work.Write({{path, nullptr}});
  });
  return true;
}();

const OnWrite mail("users/*/social/g/*", [](const OnWrite::Call& call) {
  const std::string& person = call.names[0];
  if (call.value.is_null() || !Person::Find(person)) return;
  call.Write({{call.path, nullptr}});
  if (!call.value.is_object() || !call.tree.Has(Friends::Entry(call.writer, person))) return;
  const nlohmann::json type = call.value.value("e", nlohmann::json());
  if (type == static_cast<int>(Mailbox::Request)) Answer(call, person);
  const std::string key = Key(person, call.writer);
  if (type == static_cast<int>(Mailbox::Heart) && Chance(key + " thanks", call.now) < 2 / 3.0)
    thanks.Plan(call, key, call.now + Between(hour, day, Chance(key, call.now)));
});

}  // namespace

void Hearts::Begin(const Work& work, const std::string& player, const Person& person) {
  const std::string key = Key(person.Id(), player);
  wish.Plan(work, key, work.now + Between(day, 3 * day, Chance(key)));
}
