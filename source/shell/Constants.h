/*
 * Gives shared texts one spelling, so that those who write a value and those who read it can't
 * drift apart. The constants are inline, so many sources may include them without clashing at link
 * time. Core uses some of them at the start, for the language and the price of rooms.
 */
#pragma once

// Names that several features share: currencies, links, keys of preferences and of variants.
namespace Constants {

inline constexpr const char* MONEY = "money";
inline constexpr const char* GEM = "gem";
// These schemes open a store's own app rather than a web page, so each needs its store on the
// device.
inline constexpr const char* LV_DESIGN_STORE_LINK_ANDROID = "market://details?id=com.kestrova.lorvane.app";
inline constexpr const char* LV_DESIGN_STORE_LINK_AMAZON = "amzn://apps/android?p=com.kestrova.lorvane.app.amazon";
inline constexpr const char* TITLE_NAME = "Lorvane";
inline constexpr const char* LV_HASHTAG = "#Lorvane";

// Core stores the short code here, such as "EN". The next key differs just by its capital letter
// and holds a name instead, so the case matters.
inline constexpr const char* PP_LANGUAGE = "language";
inline constexpr const char* PP_BOARD_LANGUAGE = "Language";  // of the board's phrases, by its English name
inline constexpr const char* PP_APPLE_USERID = "apple_userid";
inline constexpr const char* PP_AUDIOMOB_UNAVAILABLE = "audiomob_unavailable";
inline constexpr const char* PP_PASSED_GDPR = "passed_gdpr";

inline constexpr const char* AB_ROOMPRICE = "room_price";
inline constexpr const char* AB_DECOR_REPLACEMENT_PRICE = "decor_replacement_price";
inline constexpr const char* AB_AUDIOMOB = "audiomob_enabled";
inline constexpr const char* AB_MINI_TOURNAMENT_TUTORIAL = "mini_tournament_tutorial";
inline constexpr const char* AB_PRESTIGE_ROOM_1 = "prestige_room_1";
inline constexpr const char* AB_SHOP_DESIGN = "shop_design";
inline constexpr const char* AB_DAILY_BONUS = "daily_bonus";
inline constexpr const char* AB_LOYALTY = "loyalty_enabled";
inline constexpr const char* AB_ROUTINE_EVENT = "routine_event";
inline constexpr const char* AB_LEVELING = "leveling";
// The text differs from the constant's name, and a lookup goes by the text; renaming the constant
// is harmless, changing the text is not.
inline constexpr const char* AB_CONNECT_SOCIAL_GIFT = "connect_facebook_gift";
inline constexpr const char* AB_LEVELING_1_TO_50 = "leveling_1_to_50";
inline constexpr const char* AB_LEVELING_100_TO_200 = "leveling_100_to_200";
inline constexpr const char* AB_LEVELING_200_TO_300 = "leveling_200_to_300";
inline constexpr const char* AB_LEVEL_FAIL_GEM_COST = "level_fail_gem_cost";
inline constexpr const char* AB_TAVISSA = "tavissa_enabled";

// Like the others these are plain pointers: == would compare addresses, so make one side a
// std::string or string_view first.
inline constexpr const char* PUSH_ALL = "All";
inline constexpr const char* PUSH_TOURNAMENT_START = "TournamentStart";
inline constexpr const char* PUSH_TOURNAMENT_RANK = "TournamentRank";

inline constexpr int SUBMIT_VISIT_COOLDOWN = 15;

inline constexpr const char* COMPLETE_ONBOARDING = "complete_onboarding";
inline constexpr const char* PASSED_CORE = "passed_core";
inline constexpr const char* PASSED_BACKEND_DEPENDENCY = "passed_backend_dependency";
inline constexpr const char* PASSED_BACKEND_REMOTE_CONFIG = "passed_backend_remote_config";
inline constexpr const char* FIRST_INPUT_NAME = "first_input_name";
inline constexpr const char* FIRST_ENTER_CLIENT_ROOM = "first_enter_client_room";

}  // namespace Constants
