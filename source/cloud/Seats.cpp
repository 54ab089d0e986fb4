#include "cloud/Seats.h"

#include <sys/socket.h>

#include <algorithm>

void Seats::Take(int socket, const std::string& address) {
  seats[socket] = {address, ++uses};
  addresses[address][Idle].emplace(uses, socket);
  if (seats.size() > most) MakeRoom();
}

void Seats::Leave(int socket) {
  const auto seat = seats.find(socket);
  if (seat == seats.end()) return;
  const auto address = addresses.find(seat->second.address);
  address->second[seat->second.kind].erase({seat->second.place, socket});
  if (!Count(address->second)) addresses.erase(address);
  seats.erase(seat);
}

void Seats::Use(int socket) { Move(socket, ++uses, Idle); }
void Seats::Wait(int socket) { Move(socket, ++uses, Waiting); }
// Their places are numbers of chance.
void Seats::BecomeStream(int socket) { Move(socket, chance(), Stream); }

void Seats::Move(int socket, std::uint64_t place, Kind kind) {
  const auto found = seats.find(socket);
  if (found == seats.end()) return;
  Seat& seat = found->second;
  Address& address = addresses[seat.address];
  address[seat.kind].erase({seat.place, socket});
  seat.place = place;
  seat.kind = kind;
  address[kind].emplace(place, socket);
}

std::size_t Seats::Count(const Address& address) {
  return address[Idle].size() + address[Waiting].size() + address[Stream].size();
}

void Seats::MakeRoom() {
  const auto fullest =
      std::ranges::max_element(addresses, {}, [](const auto& address) { return Count(address.second); });
  const auto& [idle, waiting, streams] = fullest->second;
  const auto& some = streams.size() > idle.size() ? streams : idle;
  if (some.empty()) return;  // all wait, and who comes from elsewhere finds some room beyond
  const int socket = some.begin()->second;
  shutdown(socket, SHUT_RDWR);
  Leave(socket);
}
