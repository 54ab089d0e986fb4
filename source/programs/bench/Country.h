#pragma once

#include <string>

// A cloud with the players of a whole country, who race in rooms of forty and have teams of ten.
namespace Country {

struct Waited {
  double longest = 0;  // of all requests, in milliseconds
  std::string what;    // that one
  std::size_t requests = 0;
  double usual = 0, most = 0, nearlyAll = 0;  // half of them take less, 99 % and 99.9 %
};

// The data is a folder or the address of a database, which lie empty there.
void Settle(const std::string& data, int players);
// How long the first hundred of the month take while nothing else happens, in milliseconds.
double MonthsList(const std::string& data);
// So many clouds share it. Some players do what players do, one after the other, while all races end, a day and a month
// begin, and what was played is forgotten.
Waited Play(const std::string& data, int players, int clouds);

}  // namespace Country
