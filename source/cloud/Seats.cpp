#include "cloud/Seats.h"

#include <sys/socket.h>

#include <algorithm>

Seats::Sockets& Seats::Around(const Seat& seat) {
  Address& address = addresses[seat.address];
  return seat.isStream ? address.streams : address.others;
}

void Seats::Take(int socket, const std::string& address) {
  if (seats.size() >= most) CutOffOne();
  seats[socket] = {address, ++uses};
  addresses[address].others.emplace(uses, socket);
}

void Seats::Leave(int socket) {
  const auto seat = seats.find(socket);
  if (seat == seats.end()) return;
  Around(seat->second).erase({seat->second.place, socket});
  const auto address = addresses.find(seat->second.address);
  if (address->second.streams.empty() && address->second.others.empty()) addresses.erase(address);
  seats.erase(seat);
}

void Seats::Use(int socket) { Move(socket, ++uses, false); }
// Their places are numbers of chance.
void Seats::BecomeStream(int socket) { Move(socket, chance(), true); }

void Seats::Move(int socket, std::uint64_t place, bool isStream) {
  const auto seat = seats.find(socket);
  if (seat == seats.end()) return;
  Around(seat->second).erase({seat->second.place, socket});
  seat->second.place = place;
  seat->second.isStream = isStream;
  Around(seat->second).emplace(place, socket);
}

void Seats::CutOffOne() {
  const auto fullest = std::ranges::max_element(addresses, {}, [](const auto& each) {
    return each.second.streams.size() + each.second.others.size();
  });
  const auto& [streams, others] = fullest->second;
  const int socket = (streams.size() > others.size() ? streams : others).begin()->second;
  shutdown(socket, SHUT_RDWR);
  Leave(socket);
}
