#pragma once

#include <string>

// A name as searches compare it, in all alphabets: "DIE FÜNF" finds "Die Fünf". What capitals are written without, as
// Greek accents, doesn't count. Players' games and the cloud have to do the same.
std::string SearchKey(const std::string& name);
