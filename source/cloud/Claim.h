#pragma once

#include <nlohmann/json_fwd.hpp>
#include <string>
#include <vector>

#include "cloud/Work.h"

// Prizes that a game pays and whose mark lies here: a present in a mailbox, the prize of a race or a month.
// Each mark is taken once, and players can't write it in any other way. A game asks
//   POST /functions/Claim {"id": CLAIM, "mark": PATH, "values": {PATH: VALUE, ...}}
// with an id of its own making for each claim (up to 64 letters, no slash), and whatever else has to change
// together with the mark; "values" may be left out. The answers:
//   taken now     200 {"message": "success", "success": true, "data": DATA}   DATA is the feature's, or null
//   asked again   the same once more: an id that was answered with 200 gets that answer for half a year. Nothing is
//                 written again, so a game that heard no answer asks until it gets one.
//   refused       403 it isn't this player's, or not yet; 404 there is nothing to take; 409 it was taken by
//                 another claim; 400 it can't be read. Nothing was written, and nothing is to be paid.
// All else (no answer, 401, 408, 429, 5xx) says nothing about the claim.
//
// One object for each kind of mark, in the file of its topic in functions/, where "*" is any name and
// "$uid" the player:
//   const Claim present("users/$uid/social/g/*", Claim::Removes);
//   const Claim month("tournament/leaderboard/claimedPlayers/*/$uid", Claim::SetsTrue, &FindPrize);
class Claim {
 public:
  enum Mark {
    SetsTrue,  // taken when it's true
    Removes,   // taken when it isn't there
  };
  struct Call : Work {
    const std::string& player;
    const std::string& mark;                // its path
    const std::vector<std::string>& names;  // one for each "*"
  };
  // Gives what the game has to know, or throws a Refusal. The mark is still as it was.
  using Run = nlohmann::json (*)(const Call&);

  Claim(const char* marks, Mark mark, Run run = nullptr);
};
