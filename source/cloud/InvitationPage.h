#pragma once

#include <string>

class Tree;
struct Request;

// What a browser shows where an invitation leads: who invites, what a friend is good for, and the line that starts the
// game with it. Games only read the address. `host` is the cloud's, and `game` where the game is to be had, if it's
// known.
std::string InvitationPage(const Tree& tree, const Request& request, const std::string& host, const std::string& game);
