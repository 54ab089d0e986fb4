#pragma once

#include <array>
#include <cstddef>
#include <cstdint>
#include <map>
#include <optional>
#include <random>
#include <set>
#include <string>
#include <utility>

// The connections of a cloud, of which there are only so many. Who comes when all are taken gets one of the address
// that holds most, and there of those that rest, wait for an answer or are streams, whatever is most: the one that has
// done so longest, or any stream, at first of those that listen to nothing.
class Seats {
 public:
  explicit Seats(std::size_t most) : most(most) {}

  // Tells who has lost its seat to this one. It may be this one.
  std::optional<int> Take(int socket, const std::string& address);
  void Leave(int socket);
  bool Has(int socket) const { return seats.contains(socket); }
  // From now on it counts for that address.
  void GiveTo(int socket, const std::string& address);
  // It asks for something.
  void Use(int socket);
  void Wait(int socket);
  void BecomeStream(int socket);
  // The stream is used.
  void Listen(int socket);

 private:
  enum Kind { Idle, Waiting, Stream };
  struct Seat {
    std::string address;
    std::uint64_t place = 0;
    Kind kind = Idle;
  };
  using Address = std::array<std::set<std::pair<std::uint64_t, int>>, 3>;  // sockets of each kind by place
  void Add(int socket, const Seat& seat);
  void Move(int socket, std::uint64_t place, Kind kind);
  void Recount(const std::string& address, int more);
  int First() const;  // to leave

  const std::size_t most;
  std::uint64_t uses = 0;
  std::minstd_rand chance;
  std::map<int, Seat> seats;  // by socket
  std::map<std::string, Address> addresses;
  std::set<std::pair<std::size_t, std::string>> crowds;  // each address by its number of seats
};
