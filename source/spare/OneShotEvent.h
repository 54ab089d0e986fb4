#pragma once

// A challenge for players beyond level 800: who wins two levels on a Sunday or Monday gets coins, and coupons during
// a season. It counts what comes over the event bus as "one_shot_level_complete".
namespace OneShotEvent {

void Init();
// It can be won now.
bool IsActive();

}  // namespace OneShotEvent
