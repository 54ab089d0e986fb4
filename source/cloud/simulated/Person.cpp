/*
 * Works out a simulated player from seat, number and time, with nothing stored. Of gives the
 * habits of a seat, In turns a time into a number and Start turns that back into a day. Progress
 * builds on these, and rooms, last play and medals on its levels. Other constants or questions to
 * Chance would change people who are already friends.
 */
#include "cloud/simulated/Person.h"

#include <algorithm>
#include <array>
#include <charconv>
#include <cmath>

#include "cloud/simulated/Chance.h"
#include "cloud/simulated/Names.h"
#include "cloud/simulated/Spans.h"

namespace {

constexpr std::string_view prefix = "neighbour-";
constexpr double slowing = 0.7;  // levels grow by this power of the days played

constexpr std::array faces{"animal1_face",  "animal2_face",  "animal3_face",  "animal4_face", "animal5_face",
                           "animal6_face",  "animal7_face",  "animal8_face",  "animal9_face", "animal10_face",
                           "animal11_face", "animal12_face", "animal13_face", "grandma_face", "carpenter_face",
                           "musician_face", "student_face",  "captain_face"};

// The rooms before are complete with so many levels won.
constexpr std::array roomOpensAt{42, 88, 145};

}  // namespace

// --- Who there is

Person::Habits Person::Of(int seat) {
  const double levels = 60 * std::pow(15, Chance("levels", seat));                    // 60 to 900
  // A seat of 60 levels takes 20 to 240 days, one of 900 takes 60 to 720.
  return {levels, std::max(20.0, levels / 15) * std::pow(12, Chance("days", seat))};  // a third of a level to 15 a day
}

// The chance shifts the seats against each other, so they don't change hands together. With 100
// days, a chance of 0.25 and day 20080, 200.8 + 0.25 gives number 201, who came on day (201 -
// 0.25) * 100 = 20075.
Person Person::In(int seat, std::int64_t now) {
  return {seat, static_cast<std::int64_t>(
                    std::floor(static_cast<double>(now) / day / Of(seat).days + Chance("start", seat)))};
}

double Person::Start() const { return (static_cast<double>(number) - Chance("start", seat)) * Of(seat).days; }

// Parsing is lenient, because the comparison with Id() at the end refuses whatever isn't written
// exactly so: "neighbour-07-3" reads as seat 7 but gives "neighbour-7-3".
std::optional<Person> Person::Find(const std::string& id) {
  if (!id.starts_with(prefix)) return {};
  int seat = 0, number = 0;
  const char* end = id.data() + id.size();
  const char* dash = std::from_chars(id.data() + prefix.size(), end, seat).ptr;
  if (dash != end) std::from_chars(dash + 1, end, number);
  const Person person(seat, number);
  return seat >= 0 && seat < seats && number >= 0 && person.Id() == id ? std::optional(person) : std::nullopt;
}

std::string Person::Id() const { return std::string(prefix) + std::to_string(seat) + "-" + std::to_string(number); }

// --- What they are

// Two names belong to each seat, so nobody shares one. Every second time it comes with an initial.
std::string Person::Name() const {
  const std::string name(Names::At(2 * seat + static_cast<int>(number % 2)).name);
  // Numbers 0 and 1 have an initial, 2 and 3 none, 4 and 5 have one again.
  if (number / 2 % 2) return name;
  return name + " " + static_cast<char>('A' + static_cast<int>(20 * Chance("initial", seat, number))) + ".";
}

// Has to use the same index as Name, or the two wouldn't match.
std::string Person::Country() const { return std::string(Names::At(2 * seat + static_cast<int>(number % 2)).country); }

std::string Person::Face() const {
  return faces[static_cast<std::size_t>(static_cast<double>(faces.size()) * Chance("face", seat, number))];
}

// --- How they get on

double Person::Progress(std::int64_t now) const {
  const Habits habits = Of(seat);
  // Clamped, so who has left keeps their final levels. With 200 levels in 100 days, day 50 gives
  // 200 * 0.5^0.7, about 123.
  const double age = std::clamp(static_cast<double>(now) / day - Start(), 0.0, habits.days);
  return habits.levels * std::pow(age / habits.days, slowing);
}

int Person::Levels(std::int64_t now) const { return static_cast<int>(Progress(now)); }

int Person::Room(std::int64_t now) const {
  return static_cast<int>(std::count_if(roomOpensAt.begin(), roomOpensAt.end(),
                                        [levels = Levels(now)](int least) { return levels >= least; }));
}

std::int64_t Person::FirstPlayed() const { return static_cast<std::int64_t>(Start() * day); }

std::int64_t Person::Leaves() const { return static_cast<std::int64_t>((Start() + Of(seat).days) * day); }

// When the last level was won.
std::int64_t Person::LastPlayed(std::int64_t now) const {
  const Habits habits = Of(seat);
  // The inverse of Progress for whole levels: 123 of 200 in 100 days were reached after about 49.9
  // days.
  const double age = habits.days * std::pow(Levels(now) / habits.levels, 1 / slowing);
  return std::min(now, FirstPlayed() + static_cast<std::int64_t>(age * day));
}

std::vector<int> Person::Medals(std::int64_t now) const {
  const double weeks = std::max(0.0, static_cast<double>(LastPlayed(now) - FirstPlayed()) / day / 7);
  const double skill = Chance("skill", seat, number);
  std::vector<int> medals;
  for (const double place : {1, 2, 3})
    medals.push_back(static_cast<int>(weeks * std::pow(skill, 5 - place) * 0.4 + Chance("medals", seat, number) * 0.5));
  return medals;
}
