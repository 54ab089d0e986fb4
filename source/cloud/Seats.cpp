/*
 * Seats sockets and, when there are too many, names one that has to leave: from the address with
 * the most sockets, in its longest list, the one with the lowest place. The maps mirror each
 * other, so Add, Leave and Move change them together.
 */
#include "cloud/Seats.h"

#include <algorithm>

std::optional<int> Seats::Take(int socket, const std::string& address) {
  // The newcomer is seated first, so it counts too and can be the one that leaves.
  Add(socket, {address, ++uses});
  if (seats.size() <= most) return {};
  const int leaving = First();
  Leave(leaving);
  return leaving;
}

void Seats::Add(int socket, const Seat& seat) {
  seats[socket] = seat;
  addresses[seat.address][seat.kind].emplace(seat.place, socket);
  Recount(seat.address, 1);
}

void Seats::GiveTo(int socket, const std::string& address) {
  const auto found = seats.find(socket);
  if (found == seats.end() || found->second.address == address) return;
  Seat seat = found->second;
  Leave(socket);
  seat.address = address;
  Add(socket, seat);
}

void Seats::Leave(int socket) {
  const auto found = seats.find(socket);
  if (found == seats.end()) return;
  const Seat seat = found->second;
  addresses[seat.address][seat.kind].erase({seat.place, socket});
  Recount(seat.address, -1);
  seats.erase(found);
}

// The count only grows, so whoever was used longest ago is first to leave in its list.
void Seats::Use(int socket) { Move(socket, ++uses, Idle); }
void Seats::Wait(int socket) { Move(socket, ++uses, Waiting); }
// Their places are numbers of chance, behind them those of whoever listens.
void Seats::BecomeStream(int socket) { Move(socket, chance(), Stream); }
void Seats::Listen(int socket) { Move(socket, std::uint64_t{1} + decltype(chance)::max() + chance(), Stream); }

void Seats::Move(int socket, std::uint64_t place, Kind kind) {
  const auto found = seats.find(socket);
  if (found == seats.end()) return;
  Seat& seat = found->second;
  Address& address = addresses[seat.address];
  // The entry is found by its old place and kind, so it goes before they change. The address keeps
  // its total, so crowds stays as it is.
  address[seat.kind].erase({seat.place, socket});
  seat.place = place;
  seat.kind = kind;
  address[kind].emplace(place, socket);
}

void Seats::Recount(const std::string& address, int more) {
  const auto& [idle, waiting, streams] = addresses[address];
  const std::size_t count = idle.size() + waiting.size() + streams.size();
  // The former count finds the old entry: when one has left and 2 remain, 2 - (-1) = 3.
  crowds.erase({count - static_cast<std::size_t>(more), address});
  if (count)
    crowds.emplace(count, address);
  else
    addresses.erase(address);
}

int Seats::First() const {
  const Address& fullest = addresses.at(crowds.rbegin()->second);
  // Of equally long lists the first counts.
  return std::ranges::max_element(fullest, {}, [](const auto& places) { return places.size(); })->begin()->second;
}
