#pragma once

#include <string>
#include <string_view>
#include <vector>

// What developers can give the player, by the names that the debug panel lists: money, boosters, hours on the
// game's clock.
namespace DeveloperItems {

std::vector<std::string> Names();
// What stands in the field for the amount when the item is chosen.
std::string_view UsualAmount(std::string_view item);
// The text is a number, or the id of a purchase. Another text changes nothing but the log.
void Add(std::string_view item, std::string_view typed);

}  // namespace DeveloperItems
