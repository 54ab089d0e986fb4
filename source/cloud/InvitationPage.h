#pragma once

#include <string>

class Tree;
struct Request;

// What a browser shows where an invitation leads: who invites, and the line that starts the game with it. Games only
// read the address.
std::string InvitationPage(const Tree& tree, const Request& request);
