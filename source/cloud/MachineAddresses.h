#pragma once

#include <string>
#include <vector>

// By which addresses other machines reach this one.
namespace MachineAddresses {

// As in "192.168.1.5"; none without a network.
std::vector<std::string> All();
// "localhost:8080" and the like lead everybody to their own machine.
bool IsOwn(const std::string& host);
// The port of such a host, as in ":8080", at an address that others reach; the host itself if there is none.
std::string ForOthers(const std::string& host);

}  // namespace MachineAddresses
