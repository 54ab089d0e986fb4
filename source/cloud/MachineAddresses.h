#pragma once

#include <string>
#include <vector>

// By which addresses other machines reach this one.
namespace MachineAddresses {

// As in "192.168.1.5"; none without a network.
std::vector<std::string> All();
// "localhost:8080" and the like lead everybody to their own machine: the same port at an address that others reach. Any
// other host stays, and so does that one without a network.
std::string ForOthers(const std::string& host);

}  // namespace MachineAddresses
