/*
 * Gives publishers and subscribers one spelling for each event. The bus compares the text itself
 * together with the data type, so both sides must agree on both: the same name with another type
 * reaches no handler, and only a debug line tells of it.
 */
#pragma once

// The names of the events on the bus.
namespace EventBusType {

inline constexpr const char* LEVEL_COMPLETE = "level_complete";
inline constexpr const char* WEEKEND_LEVEL_COMPLETE = "weekend_level_complete";
inline constexpr const char* BUY_MONTHLY_PASS = "buy_monthly_pass";
inline constexpr const char* PURCHASE_DAILY_REWARD_ITEM = "purchase_daily_reward_item";
inline constexpr const char* ONE_SHOT_LEVEL_COMPLETE = "one_shot_level_complete";
inline constexpr const char* ADD_CURRENCY_POINTS = "add_currency_points";
// The text is shorter than the constant's name, so don't derive one from the other.
inline constexpr const char* SUBSTRACT_CURRENCY_POINTS = "sub_currency_points";
inline constexpr const char* LOCALIZE_FORTUNE_WHEEL_REWARD = "localize_fortune_wheel_reward";
inline constexpr const char* LOGIN_EVENT = "login_event";
inline constexpr const char* PAYMENT_EVENT = "payment_event";
inline constexpr const char* GAME_ACTION_EVENT = "game_action_event";
inline constexpr const char* FREE_CURRENCY_EVENT = "free_currency_event";
inline constexpr const char* ADD_COMMIT_ID = "add_commit_id";

}  // namespace EventBusType
