#pragma once

#include <nlohmann/json_fwd.hpp>
#include <set>
#include <string>

#include "cloud/Work.h"

// What happens in teams, whoever does it: each change keeps the number of members and tells it in the chat.
// The records are those of the game: `TeamInfo`, `TeamMember`, `PlayerTeamStatus` and `TeamChat`.
namespace Teams {

constexpr int mostMembers = 50, mostHearts = 5, mostLines = 100;

// Lines of the chat, and what the notices among them tell.
enum LineType { Message, RequestLives, RequestJoin, Notice };
enum NoticeType { UserKicked, UserAccepted, UserRejected, UserJoined, UserLeft, LeaderChanged };

std::string InfoPath(const std::string& team);
std::string MemberPath(const std::string& team, const std::string& player);
std::string StatusPath(const std::string& player);
std::string LinePath(const std::string& team, const std::string& line);

// The team of a player; empty without one.
std::string Of(const Tree& tree, const std::string& player);
std::string NameOf(const Tree& tree, const std::string& player);
std::set<std::string> Members(const Tree& tree, const std::string& team);

bool IsFrom(const nlohmann::json& line, const std::string& player, LineType type);
// Gives the line's key, which is its time.
std::string Say(const Work& work, const std::string& team, const std::string& player, LineType type,
                nlohmann::json line);
// Said while a clock was ahead, that line would stay below all others until then.
void PutRight(const Work& work, const std::string& team, const std::string& line, const nlohmann::json& said);
void Tell(const Work& work, const std::string& team, const std::string& player, NoticeType what,
          const std::string& by = {});

// By which open teams are ordered: the level that they ask for, then the time.
std::int64_t OpenIndex(int level, std::int64_t time);

// Whether the player may come in without asking.
bool IsOpenTo(const Tree& tree, const std::string& team, const std::string& player);
// From now on the player has to ask also in an open team, until somebody lets them in again.
void CloseTo(const Work& work, const std::string& team, const std::string& player);
// Asks to come in. Gives the line's key; empty when that was asked before. Who asks very many teams withdraws the
// oldest requests.
std::string Ask(const Work& work, const std::string& team, const std::string& player);
// The leader answers the line that asked.
void Answer(const Work& work, const std::string& team, const std::string& line, const std::string& leader,
            bool isAccepted);
// The player has no other team; what they asked of others is withdrawn.
void Enter(const Work& work, const std::string& team, const std::string& player);
// Whoever has been there longest leads then, and the last one closes the team.
void Leave(const Work& work, const std::string& team, const std::string& player);
// A letter from the team: its texts are the game's, LETTER_title and LETTER.
void SendLetter(const Work& work, const std::string& team, const std::string& player, const std::string& letter);
// Who decided that is named in the chat.
void SendAway(const Work& work, const std::string& team, const std::string& player, const std::string& by,
              const std::string& letter);
// From now on that member leads.
void Promote(const Work& work, const std::string& team, const std::string& player);
// A heart for whoever asked for some, as from a friend.
void GiveHeart(const Work& work, const std::string& team, const std::string& line, const std::string& player);

}  // namespace Teams
