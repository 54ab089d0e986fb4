// Each Friday Vadiz writes to everybody. The texts are the game's, "friday_letter_1" and so on.
// Older letters go, or newcomers would find a pile of them.

#include <nlohmann/json.hpp>

#include "cloud/EachDay.h"

namespace {

constexpr int letters = 8;  // then the first comes again

const EachDay friday("letters", [](const EachDay::Call& call) {
  const Schedule::Day day = call.today - (std::chrono::weekday(call.today) - std::chrono::Friday);
  const auto number = day.time_since_epoch().count();
  const std::string text = "friday_letter_" + std::to_string(number / 7 % letters + 1), mails = "content/admin/mails";
  Tree::Values values{{"content/admin/lastUpdateMails", Schedule::Start(day)}};
  for (const std::string& id : call.tree.Names(mails))  // whoever runs the cloud may have written others
    if (id.starts_with("friday_")) values[mails + "/" + id] = nullptr;
  values[mails + "/friday_" + std::to_string(number)] = {
      {"c", "Vadiz"}, {"e", 0}, {"h", Schedule::Start(day)}, {"j", text + "_title"}, {"k", text}};
  call.Write(values);
});

}  // namespace
