/*
 * Registers four samples under names, each a function that shows one piece of the social
 * interface. Three go through windows and one builds a template straight on the overlay canvas;
 * the texts and rewards are written here, while the profile comes from the saved data.
 */
#include "engine/Templates.h"
#include "events/WEventHelp.h"
#include "foundation/SaveManager.h"
#include "pilot/Sample.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "social/friends/WProfile.h"
#include "social/inbox/Presents.h"
#include "social/inbox/WClaimGift.h"

// A friend from near. The first who came is one of the neighbours.
static const Sample profile("profile", [] {
  const auto& friends = SaveManager::playerData().socialData.friends;
  // begin() may not be read when the map is empty, so without friends nothing opens.
  if (!friends.empty()) WProfile::Open({.userId = friends.begin()->first});
});

static const Sample friends("friends", [] { Templates::Make("Samples/Friends", Core::Instance()->overlayCanvas); });

static const Sample gift("gift link", [] {
  Windows().ShowWindow("Decor/WClaimGift",
                       WClaimGiftData{.description = "Thank you for reading our news!",
                                      .rewards = Presents::RewardsOf({"50 gem", "2 hammer", "60 infinite_life"})});
});

static const Sample help("event help", [] {
  WEventHelp::Open("Tournament", "Collect points with each level you win. At the end the best three get a prize.",
                   {1530, 800});
});
