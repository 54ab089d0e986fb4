#pragma once

#include <string>

struct Work;

// What simulated people do in teams: they greet who comes, let in who asks, talk, give hearts and ask for some,
// and knock where a player leads. All of it only in teams that have a player.
namespace TeamPeople {

// Somebody wants to come into a full team: a player may have to give way. False when nobody does.
bool MakeRoom(const Work& work, const std::string& team);

void OnFounded(const Work& work, const std::string& team);
void OnJoined(const Work& work, const std::string& team, const std::string& player);
// Somebody wants to come in, or to have hearts: the line of the chat that says so.
void OnRequest(const Work& work, const std::string& team, const std::string& line);
void OnWish(const Work& work, const std::string& team, const std::string& line);

}  // namespace TeamPeople
