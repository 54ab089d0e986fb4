#include "cloud/Seats.h"

#include <sys/socket.h>

#include <algorithm>

void Seats::Take(int socket, const std::string& address) {
  if (seats.size() >= most) CutOffOne();
  seats[socket] = {address, ++uses};
  addresses[address].emplace(uses, socket);
}

void Seats::Leave(int socket) {
  const auto seat = seats.find(socket);
  if (seat == seats.end()) return;
  const auto address = addresses.find(seat->second.address);
  address->second.erase({seat->second.place, socket});
  if (address->second.empty()) addresses.erase(address);
  seats.erase(seat);
}

void Seats::Use(int socket) { Move(socket, ++uses); }
void Seats::BecomeStream(int socket) { Move(socket, UINT64_MAX - ++uses); }

void Seats::Move(int socket, std::uint64_t place) {
  const auto seat = seats.find(socket);
  if (seat == seats.end()) return;
  auto& others = addresses[seat->second.address];
  others.erase({std::exchange(seat->second.place, place), socket});
  others.emplace(place, socket);
}

void Seats::CutOffOne() {
  const auto fullest = std::ranges::max_element(addresses, {}, [](const auto& each) { return each.second.size(); });
  const int socket = fullest->second.begin()->second;
  shutdown(socket, SHUT_RDWR);
  Leave(socket);
}
