// The news that players read at home: one piece a month.

#include <array>
#include <nlohmann/json.hpp>

#include "cloud/EachDay.h"

namespace {

struct Piece {
  const char* name;    // of its texts: "news_gift_title" and so on
  const char* window;  // one with a present shows it
  const char* task;
  const char* parameter;
};
constexpr std::array pieces{
    Piece{"gift", "News Present", "reward", "100 money|1 hammer"},
    Piece{"rooms", "News Card", "decor_action", "changeroom"},
    Piece{"helpers", "News Present", "reward", "1 double_bomb|1 double_drill"},
};

// The key is new each month: what was seen once doesn't come again.
nlohmann::json Record(const Schedule::Days& shown) {
  const std::chrono::year_month_day date = shown.first;
  const int month = static_cast<int>(date.year()) * 12 + static_cast<int>(static_cast<unsigned>(date.month()));
  const Piece& piece = pieces[static_cast<std::size_t>(month) % pieces.size()];
  const std::string texts = std::string("news_") + piece.name;
  return {{"news_" + std::to_string(month),
           {{"prefabName", piece.window},
            {"requirement", "game_level:>= 30"},
            {"textDict", {{"Title", texts + "_title"}, {"Text", texts + "_text"}, {"Label", texts + "_button"}}},
            {"buttonTaskString", piece.task},
            {"buttonTaskParameter", piece.parameter},
            {"startDate", Schedule::Text(shown.first)},
            {"endDate", Schedule::Text(shown.end)},
            {"minVersionGooglePlay", "1.0.0"},
            {"showDaily", false}}}};
}

const EachDay monthlyNews("news", [](const EachDay::Call& call) {
  const auto shown = Schedule::News(call.today);
  const std::string record = shown ? Record(*shown).dump() : "{}";
  call.Write({{"remoteConfiguration/announcement_v2", record}, {"remoteConfiguration/announcement_v2_debug", record}});
});

}  // namespace
