/*
 * Lists the IPv4 addresses of running network interfaces, without loopback, and puts the first of
 * them in place of a host that means this very machine.
 */
#include "cloud/MachineAddresses.h"

#include <ifaddrs.h>
#include <net/if.h>
#include <netdb.h>
#include <netinet/in.h>

#include <algorithm>
#include <array>

std::vector<std::string> MachineAddresses::All() {
  std::vector<std::string> all;
  ifaddrs* first = nullptr;
  if (getifaddrs(&first)) return all;
  for (const ifaddrs* each = first; each; each = each->ifa_next) {
    const bool isUp = each->ifa_flags & IFF_RUNNING, isOwn = each->ifa_flags & IFF_LOOPBACK;
    std::array<char, 64> text{};
    // An interface may have no address at all, so the pointer is tested before the family.
    if (isUp && !isOwn && each->ifa_addr && each->ifa_addr->sa_family == AF_INET &&
        !getnameinfo(each->ifa_addr, sizeof(sockaddr_in), text.data(), text.size(), nullptr, 0, NI_NUMERICHOST))
      all.emplace_back(text.data());
  }
  freeifaddrs(first);
  return all;
}

static bool LeadsHome(const std::string& host) {
  const std::string name = host.substr(0, host.rfind(':'));
  return name == "localhost" || name == "[::1]" || name == "0.0.0.0" || name.starts_with("127.");
}

std::string MachineAddresses::ForOthers(const std::string& host) {
  const std::vector<std::string> all = LeadsHome(host) ? All() : std::vector<std::string>();
  return all.empty() ? host : all.front() + host.substr(std::min(host.rfind(':'), host.size()));
}
