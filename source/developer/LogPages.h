#pragma once

#include <cstddef>
#include <deque>
#include <string>
#include <string_view>

#include "engine/Component.h"
#include "engine/Log.h"

class Text;

// The program's own log on the screen, page by page. It keeps the last 20000 characters. While it is hidden,
// nothing of it is laid out.
class LogPages final : public Component {
 public:
  static constexpr std::size_t MAX_CHARACTERS = 20000;

  void Describe(Fields& f) override;
  void OnEnable() override;

  void Append(Log::Level level, std::string_view message);
  void NextPage();
  void PreviousPage();
  std::size_t CharacterCount() const { return characters; }

  Ref<Text> text;
  Ref<Text> pageText;
  int rows = 24;  // of a page

 private:
  struct Entry {
    std::string text;
    Log::Level level;
    int rows = 0;  // as laid out; 0 before that
  };
  bool IsOnLastPage() const { return page >= static_cast<int>(pages.size()) - 1; }
  void DropOldest();
  void Turn(int newPage);
  void Cut();
  void Show();

  std::deque<Entry> entries;
  std::size_t characters = 0;
  std::deque<std::size_t> pages;  // the first entry of each
  int page = 0;
};
