// The news that players read at home: one piece a month.

#include <array>
#include <nlohmann/json.hpp>

#include "cloud/EachDay.h"
#include "engine/Log.h"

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

bool IsMonthly(const std::string& key) {
  return key.starts_with("news_") && key.find_first_not_of("0123456789", 5) == key.npos;
}

// Whoever runs the cloud may have written others beside them.
nlohmann::json Others(const nlohmann::json& text) {
  nlohmann::json news = nlohmann::json::parse(text.is_string() ? text.get<std::string>() : "{}", nullptr, false);
  if (!news.is_object()) {
    Log::Error("[News] This is no news: " + text.dump());
    return nlohmann::json::object();
  }
  std::erase_if(news.get_ref<nlohmann::json::object_t&>(), [](const auto& piece) { return IsMonthly(piece.first); });
  return news;
}

const EachDay monthlyNews("news", [](const EachDay::Call& call) {
  const auto shown = Schedule::News(call.today);
  for (const char* place : {"remoteConfiguration/announcement_v2", "remoteConfiguration/announcement_v2_debug"}) {
    nlohmann::json news = Others(call.tree.Read(place));
    if (shown) news.update(Record(*shown));
    call.Write({{place, news.dump()}});
  }
});

}  // namespace
