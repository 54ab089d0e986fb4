#pragma once

// Why a slot or a content is hit.
enum class HitReason {
  Unknown,        // boosters, and blockers that a match next to them damages
  Matching,       // it belongs to the player's match
  BombExplosion,  // bombs and their mixes
  Reaction,
  Vacuum,  // the vacuum cleaner takes everything, at once and below blocks too
};
