#pragma once

// Rewards bought for a number of days. None are sold yet.
namespace DailyReward {
inline void SubscribeToEventBus() {}
}
