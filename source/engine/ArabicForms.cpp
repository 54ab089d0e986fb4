/*
 * Finds the letters behind a joined form by counting through a table whose entries take up
 * consecutive code points. The place within an entry tells which sides join.
 */
#include "engine/ArabicForms.h"

namespace {

// In the order of their forms: alone, at the end, then, if there are four, at the start and within.
struct Letter {
  const char32_t* letters;
  int forms;
};
constexpr Letter all[] = {
    {U"\u0621", 1}, {U"\u0622", 2}, {U"\u0623", 2}, {U"\u0624", 2}, {U"\u0625", 2}, {U"\u0626", 4}, {U"\u0627", 2},
    {U"\u0628", 4}, {U"\u0629", 2}, {U"\u062A", 4}, {U"\u062B", 4}, {U"\u062C", 4}, {U"\u062D", 4}, {U"\u062E", 4},
    {U"\u062F", 2}, {U"\u0630", 2}, {U"\u0631", 2}, {U"\u0632", 2}, {U"\u0633", 4}, {U"\u0634", 4}, {U"\u0635", 4},
    {U"\u0636", 4}, {U"\u0637", 4}, {U"\u0638", 4}, {U"\u0639", 4}, {U"\u063A", 4}, {U"\u0641", 4}, {U"\u0642", 4},
    {U"\u0643", 4}, {U"\u0644", 4}, {U"\u0645", 4}, {U"\u0646", 4}, {U"\u0647", 4}, {U"\u0648", 2}, {U"\u0649", 2},
    {U"\u064A", 4}, {U"\u0644\u0622", 2}, {U"\u0644\u0623", 2}, {U"\u0644\u0625", 2}, {U"\u0644\u0627", 2},
};
// The table's order has to match the code points from here on, as nothing else links them.
constexpr char32_t first = 0xFE80;

}  // namespace

ArabicForm ArabicForm::Of(char32_t character) {
  if (character < first) return {};
  int form = static_cast<int>(character - first);
  for (const auto& [letters, forms] : all) {
    // U+FE8B is form 11: the first six entries use up 9, leaving 2 for U+0626, which joins after.
    if (form < forms) return {letters, form == 1 || form == 3, form >= 2};
    form -= forms;
  }
  return {};
}
