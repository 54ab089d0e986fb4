/*
 * Keeps the log as a queue of entries and shows it in pages. Append stores a message, Cut measures
 * entries and finds where pages begin, and Turn picks a page for Show to write. Cut measures in
 * the visible text field and overwrites it, so Turn has to follow.
 */
#include "developer/LogPages.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"

template struct Registered<LogPages>;

namespace {

struct Look {
  const char* title;
  const char* color;
};
// The level's number is the index, so the order must be that of Log::Level.
constexpr Look looks[]{{"LOG: ", "#FFFFFF"}, {"LOG: ", "#FFFFFF"}, {"WARNING: ", "#FFD84A"}, {"ERROR!: ", "#FF8A8A"}};
const Look& LookOf(Log::Level level) { return looks[static_cast<int>(level)]; }

}  // namespace

void LogPages::Describe(Fields& f) {
  f("text", text)("pageText", pageText)("rows", rows);
  f.Operation<&LogPages::NextPage>("next", this).Operation<&LogPages::PreviousPage>("previous", this);
}

// While it was hidden, entries came and went without new pages. So they are cut afresh, and the
// newest is shown.
void LogPages::OnEnable() {
  Cut();
  Turn(static_cast<int>(pages.size()) - 1);
}

// Long messages become several entries, so that each fits on a page.
void LogPages::Append(Log::Level level, std::string_view message) {
  constexpr std::size_t longest = 1000;
  std::string line = LookOf(level).title + std::string(message);
  // Asked before Cut, which may add pages and so change the answer.
  const bool isFollowing = IsOnLastPage();
  for (std::size_t at = 0; at < line.size(); at += longest) {
    // A line of 2500 characters becomes entries of 1000, 1000 and 500.
    entries.push_back({line.substr(at, longest), level});
    characters += entries.back().text.size();
  }
  const bool isShown = object->IsActiveInTree();
  // Someone reading an older page keeps it: nothing is dropped under them, and the limit is
  // enforced once they are back on the last page or the log is hidden.
  if (!isShown || isFollowing) DropOldest();
  if (!isShown) return;
  Cut();
  Turn(isFollowing ? static_cast<int>(pages.size()) - 1 : page);
}

void LogPages::DropOldest() {
  while (characters > MAX_CHARACTERS) {
    std::string& oldest = entries.front().text;
    // With 20300 characters and an oldest entry of 1000, its first 300 go. An entry of 200 would
    // go whole, and the next would lose 100.
    const std::size_t dropped = std::min(characters - MAX_CHARACTERS, oldest.size());
    characters -= dropped;
    oldest.erase(0, dropped);
    if (oldest.empty()) entries.pop_front();
  }
}

void LogPages::NextPage() { Turn(page + 1); }
void LogPages::PreviousPage() { Turn(page - 1); }

// Where each page begins. An entry is measured once.
void LogPages::Cut() {
  pages.assign(1, 0);
  int used = 0;
  for (std::size_t i = 0; i < entries.size(); ++i) {
    Entry& entry = entries[i];
    if (entry.rows == 0) {
      text->SetText(entry.text);
      entry.rows = text->LineCount();
    }
    // With 24 rows to a page, entries of 10, 10 and 10 put the third on a new page. An entry
    // taller than a page gets one of its own; without the first test an empty page would precede
    // it.
    if (used > 0 && used + entry.rows > rows) {
      pages.push_back(i);
      used = 0;
    }
    used += entry.rows;
  }
}

void LogPages::Turn(int newPage) {
  // Beyond either end the page stays at that end.
  page = std::clamp(newPage, 0, static_cast<int>(pages.size()) - 1);
  Show();
}

void LogPages::Show() {
  const std::size_t end = IsOnLastPage() ? entries.size() : pages[page + 1];
  std::string shown;
  for (std::size_t i = pages[page]; i < end; ++i)
    shown += std::string("<color=") + LookOf(entries[i].level).color + ">" + entries[i].text + "\n";
  text->SetText(shown);
  text->LineCount();  // faults in it are told now, while they are known to be the log's own
  pageText->SetText(std::to_string(page + 1) + " / " + std::to_string(pages.size()));
}
