// Each Friday Vadiz writes to everybody. The texts are the game's, "friday_letter_1" and so on.

#include <nlohmann/json.hpp>

#include "cloud/EachDay.h"

namespace {

constexpr int letters = 8;  // then the first comes again
constexpr int shown = 3;

const EachDay friday("letters", [](const EachDay::Call& call) {
  using std::chrono::days;
  const Schedule::Day newest = call.today - (std::chrono::weekday(call.today) - std::chrono::Friday);
  nlohmann::json mails = nlohmann::json::object();
  for (int i = 0; i < shown; ++i) {
    const Schedule::Day day = newest - days(7 * i);
    const std::string name = "friday_letter_" + std::to_string(day.time_since_epoch().count() / 7 % letters + 1);
    mails["friday_" + std::to_string(day.time_since_epoch().count())] = {
        {"c", "Vadiz"}, {"e", 0}, {"h", Schedule::Start(day)}, {"j", name + "_title"}, {"k", name}};
  }
  call.Write({{"content/admin", {{"lastUpdateMails", Schedule::Start(newest)}, {"mails", mails}}}});
});

}  // namespace
