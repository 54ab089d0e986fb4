#pragma once

#include <cstddef>
#include <cstdint>
#include <map>
#include <random>
#include <set>
#include <string>
#include <utility>

// The connections of a cloud, of which there are only so many. Who comes when all are taken gets one of the address
// that holds most: the one that was used least lately, or any of its streams where these are more.
class Seats {
 public:
  explicit Seats(std::size_t most) : most(most) {}

  // These may cut off another one.
  void Take(int socket, const std::string& address);
  void Leave(int socket);
  // It asks for something.
  void Use(int socket);
  void BecomeStream(int socket);

 private:
  struct Seat {
    std::string address;
    std::uint64_t place;
    bool isStream = false;
  };
  using Sockets = std::set<std::pair<std::uint64_t, int>>;  // by place
  struct Address {
    Sockets streams, others;
  };
  Sockets& Around(const Seat& seat);
  void Move(int socket, std::uint64_t place, bool isStream);
  void CutOffOne();

  const std::size_t most;
  std::uint64_t uses = 0;
  std::minstd_rand chance;
  std::map<int, Seat> seats;  // by socket
  std::map<std::string, Address> addresses;
};
