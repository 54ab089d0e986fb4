#pragma once

#include <string>

class Person;
struct Work;

// Hearts between players and their simulated friends. Who is asked for one answers after a minute or within
// the hour, and one in five forgets it. Each friend also asks for one every third day, and mostly gives it back.
namespace Hearts {

// From now on this friend asks, too.
void Begin(const Work& work, const std::string& player, const Person& person);

}  // namespace Hearts
