/*
 * Reads from a libmicrohttpd connection who sends a request and at which address and port it
 * reached the cloud. Address builds on the others: OtherEnd gives the socket's peer, and only if
 * that is this machine does NamedByProxy look into the headers and HomeOf shorten what it finds.
 * From any other peer the header is ignored.
 */
#include "cloud/Sender.h"

#include <arpa/inet.h>
#include <microhttpd.h>
#include <netdb.h>
#include <netinet/in.h>
#include <strings.h>

#include <algorithm>
#include <array>

namespace {

// A home with IPv6 has all addresses that begin with the same 64 bits.
std::string HomeOf(const std::string& address) {
  std::array<char, INET6_ADDRSTRLEN> text{};
  in6_addr place{};
  if (inet_pton(AF_INET, address.c_str(), &place) == 1) return address;
  // Text that is no address, an empty one too, falls under one common name, so all such senders
  // count as one.
  if (inet_pton(AF_INET6, address.c_str(), &place) != 1) return "somebody";
  if (IN6_IS_ADDR_LOOPBACK(&place)) return "127.0.0.1";
  // Bytes 12 to 15 hold the IPv4 address, so the mapped form gives the same text as the plain one.
  if (IN6_IS_ADDR_V4MAPPED(&place)) return inet_ntop(AF_INET, place.s6_addr + 12, text.data(), text.size());
  // Zeros in the last 8 of the 16 bytes leave the 64 bits that a home keeps, so all its devices
  // give one text.
  std::fill(place.s6_addr + 8, std::end(place.s6_addr), 0);
  return inet_ntop(AF_INET6, &place, text.data(), text.size());
}

}  // namespace

std::string Sender::OtherEnd() const {
  const sockaddr* address = MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CLIENT_ADDRESS)->client_addr;
  const in_addr other = reinterpret_cast<const sockaddr_in*>(address)->sin_addr;
  // Who asks this machine from its own address is on it.
  sockaddr_in own{};
  socklen_t size = sizeof own;
  getsockname(MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd,
              reinterpret_cast<sockaddr*>(&own), &size);
  if (own.sin_addr.s_addr == other.s_addr) return "127.0.0.1";
  std::array<char, INET_ADDRSTRLEN> text{};
  inet_ntop(AF_INET, &other, text.data(), text.size());
  return text.data();
}

std::string Sender::Address() const {
  const std::string address = OtherEnd();
  const auto named = address == "127.0.0.1" ? NamedByProxy() : std::nullopt;
  return named ? HomeOf(*named) : address;
}

// The last address of the last line, which the proxy adds itself: all before may be made up.
std::optional<std::string> Sender::NamedByProxy() const {
  std::optional<std::string> named;
  const auto look = [](void* last, MHD_ValueKind, const char* name, const char* value) {
    // Each matching line overwrites the one before, so the last one stays.
    if (!strcasecmp(name, "X-Forwarded-For")) *static_cast<std::optional<std::string>*>(last) = value ? value : "";
    return MHD_YES;
  };
  MHD_get_connection_values(connection, MHD_HEADER_KIND, look, &named);
  // For "a, b" the last separator is at 2, so 3 characters go and "b" stays. Without a separator
  // npos + 1 is 0 and nothing is cut.
  if (named) named->erase(0, named->find_last_of(", \t") + 1);
  return named;
}

std::string Sender::Place() const {
  sockaddr_storage own{};
  socklen_t size = sizeof own;
  getsockname(MHD_get_connection_info(connection, MHD_CONNECTION_INFO_CONNECTION_FD)->connect_fd,
              reinterpret_cast<sockaddr*>(&own), &size);
  std::array<char, INET6_ADDRSTRLEN> host{};
  std::array<char, 8> port{};
  getnameinfo(reinterpret_cast<sockaddr*>(&own), size, host.data(), host.size(), port.data(), port.size(),
              NI_NUMERICHOST | NI_NUMERICSERV);
  return std::string(host.data()) + ":" + port.data();
}

std::string Sender::Header(const char* name) const {
  const char* value = MHD_lookup_connection_value(connection, MHD_HEADER_KIND, name);
  return value ? value : "";
}
