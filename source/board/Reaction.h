#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "engine/Classes.h"
#include "engine/Routine.h"

// When a reaction is due: after each move, or also after actions that cost none.
enum class ReactionType { Move = 1, Match = 2 };

// What follows once it has run.
enum class ReactionResult {
  Gravity,            // done; chips fall before anything else
  GravityAndRepeate,  // chips fall, then it runs again
  Complete,           // done; the next one runs at once
};

// What the board does by itself between two moves: foam spreads, safes open and close. A reaction
// runs only in levels that hold its blocker, an object named like it without "Reaction", or its goal.
//   static const ReactionKind<FoamReaction> kind;      // in its own source file
class Reaction {
 public:
  virtual ~Reaction() = default;

  virtual int GetPriority() const = 0;  // the lowest runs first
  virtual Routine<ReactionResult> React() = 0;
  virtual ReactionType GetReactionType() const = 0;
  virtual bool IsSuitable() const { return true; }

  // A new one of each suitable kind, in the order of their priority.
  static std::vector<std::unique_ptr<Reaction>> GetReactions();

  std::string name;  // of its class

 private:
  template <class T>
  friend struct ReactionKind;
  static void AddKind(std::string_view name, std::function<std::unique_ptr<Reaction>()> make);
};

// Enters a kind of reaction into the list from which each level takes those that suit it.
template <class T>
struct ReactionKind {
  ReactionKind() {
    Reaction::AddKind(ClassName<T>(), [] { return std::make_unique<T>(); });
  }
};
