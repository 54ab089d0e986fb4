#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <random>
#include <set>
#include <string>
#include <utility>

// The connections of a cloud, of which there are only so many. Who comes when all are taken gets one of the address
// that holds most: the one that was used least lately, or any of its streams where these are more. Who waits for an
// answer stays, since its connection would stay open till then, too; where all do, nobody else comes from there.
class Seats {
 public:
  explicit Seats(std::size_t most) : most(most) {}

  // May cut off another one, or this one.
  void Take(int socket, const std::string& address);
  void Leave(int socket);
  // It asks for something.
  void Use(int socket);
  void Wait(int socket);
  void BecomeStream(int socket);

 private:
  enum Kind { Idle, Waiting, Stream };
  struct Seat {
    std::string address;
    std::uint64_t place = 0;
    Kind kind = Idle;
  };
  using Address = std::array<std::set<std::pair<std::uint64_t, int>>, 3>;  // sockets of each kind by place
  static std::size_t Count(const Address& address);
  void Move(int socket, std::uint64_t place, Kind kind);
  void MakeRoom();

  const std::size_t most;
  std::uint64_t uses = 0;
  std::minstd_rand chance;
  std::map<int, Seat> seats;  // by socket
  std::map<std::string, Address> addresses;
};
