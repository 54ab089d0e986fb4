#pragma once

// What a cloud answers those who want a team. Games tell by these words what has happened, older ones too: they stay
// as they are.
namespace TeamAnswers {

constexpr const char* hasJoined = "join success";
constexpr const char* hasAsked = "request has been sent";

// Refusals
constexpr const char* isMember = "already joined this team";
constexpr const char* isElsewhere = "you are in another team";
constexpr const char* isGone = "there is no such team";
constexpr const char* isFull = "this team is full";
constexpr const char* wantsHigherLevel = "this team asks for a higher level";
constexpr const char* tooManyCame = "too many came into this team from there today";
constexpr const char* tooManyFounded = "too many teams were founded there today";

}  // namespace TeamAnswers
