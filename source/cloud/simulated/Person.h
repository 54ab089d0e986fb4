#pragma once

#include <cstdint>
#include <optional>
#include <string>
#include <vector>

// One of the people who keep a small cloud alive. Each sits in one of 200 seats for three weeks to two years,
// plays fast at first and then slower, and makes room for somebody new. All follows from the seat, from how
// many sat there before, and from the time. Who has left stays as they were, so that friends stay for good.
class Person {
 public:
  static constexpr int seats = 200;
  static constexpr int lastLevel = 500;  // of the normal ones; challenges follow

  // Who sits there at that time, in milliseconds since 1970.
  static Person In(int seat, std::int64_t now);
  Person Before() const { return {seat, number - 1}; }  // who sat there before
  // None when the id is that of a real player.
  static std::optional<Person> Find(const std::string& id);

  std::string Id() const;
  std::string Name() const;  // nobody else has it at that time
  std::string Face() const;
  std::string Country() const;

  int Levels(std::int64_t now) const;       // won so far, challenges too
  double Progress(std::int64_t now) const;  // the same with the part of the next one
  int Room(std::int64_t now) const;         // that goes with so many levels
  std::int64_t FirstPlayed() const;         // when they came
  std::int64_t Leaves() const;              // when somebody else takes the seat
  std::int64_t LastPlayed(std::int64_t now) const;
  std::vector<int> Medals(std::int64_t now) const;  // races won, second and third places

 private:
  // What everybody in a seat has in common: levels won in the end, and days until then.
  struct Habits {
    double levels, days;
  };
  static Habits Of(int seat);

  Person(int seat, std::int64_t number) : seat(seat), number(number) {}
  double Start() const;  // in days since 1970

  int seat;
  std::int64_t number;  // of those who sat there
};
