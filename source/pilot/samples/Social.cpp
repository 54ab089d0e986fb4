#include "foundation/SaveManager.h"
#include "pilot/Sample.h"
#include "social/WProfile.h"

// A friend from near. The first who came is one of the neighbours.
static const Sample profile("profile", [] {
  const auto& friends = SaveManager::playerData().socialData.friends;
  if (!friends.empty()) WProfile::Open({.userId = friends.begin()->first});
});
