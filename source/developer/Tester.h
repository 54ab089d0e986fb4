#pragma once

#include <string>
#include <string_view>

// People of ours who test on a device of ours, the setting "tester.device". A name alone opens nothing: anybody can
// take it.
namespace Tester {

bool HasDevice();
// On such a device, and called by the word that this setting holds. An empty one is nobody's.
bool IsCalled(std::string_view setting);
// The player's name has the marker, on whatever device.
bool HasMarker();
// What stands behind it.
std::string AfterMarker();

}  // namespace Tester
