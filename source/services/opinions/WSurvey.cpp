/*
 * Asks whether the player enjoys the game and, after a thumb down, goes through the pages one by
 * one. currentPage holds the state: -1 is the first question, 0 to 2 are the pages, and reaching 3
 * ends the survey. NextPage moves it on, and UpdateView draws what it points to. A thumb up or the
 * last answer leads to Complete, which saves completeSurvey and closes the window with thanks.
 */
#include "services/opinions/WSurvey.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "services/opinions/Opinions.h"
#include "shell/windows/WindowManager.h"

template struct Registered<WSurvey>;

namespace {

// Holds only the key and the fallback. The table of pages is built at program start, while the
// translation is looked up each time a text is shown.
struct Words {
  const char* key;
  const char* fallback;
  std::string Text() const { return outside->translate(key, fallback); }
};
struct Page {
  Words question;
  std::vector<Words> answers;
};
const std::vector<Page> pages{
    {{"game_hardto_understand", "Is this game too hard to understand?"},
     {{"dont_get_it", "I don't get it"}, {"its_boring", "It's boring"}, {"i_like_it", "I like it"}}},
    {{"too_much_talking", "Too much talking?"},
     {{"yes_too_much", "Yes, too much"}, {"no_its_alright", "No, it's alright"}}},
    {{"are_levels_hard", "Are the levels too easy?"}, {{"too_easy", "Too easy"}, {"its_alright", "It's Alright"}}},
};
constexpr Words first{"did_enjoy_the_game", "Did you enjoy the game?"};

}  // namespace

void WSurvey::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("content", content)("thumbs", thumbs)("answers", answers)("question", question)("page", page)("buttons", buttons);
}

void WSurvey::OnFirstFrame() {
  UpdateView();
  WrapperClass::LogEvent("Survey PopUp", {}, true);
}

void WSurvey::UpdateView() {
  const bool isAsking = currentPage >= 0;
  thumbs->SetActive(!isAsking);
  answers->SetActive(isAsking);
  page->SetActive(isAsking);
  if (!isAsking) return SetText(*question, first.Text());
  const Page& shown = pages.at(static_cast<std::size_t>(currentPage));
  SetText(*question, shown.question.Text());
  page->GetBelow<::Text>()->SetText(std::to_string(currentPage + 1) + " / " + std::to_string(pages.size()));
  // The same buttons serve each page, so they are switched both on and off: the first page uses
  // three, the other two pages use two.
  for (std::size_t i = 0; i < buttons.size(); ++i) {
    buttons[i]->SetActive(i < shown.answers.size());
    if (i < shown.answers.size()) SetText(*buttons[i]->GetBelow<::Text>(), shown.answers[i].Text());
  }
}

void WSurvey::OnButtonClick(std::string_view name) {
  if (isAnimating) return;
  if (name == "thumbs_up") {
    Complete();
    WrapperClass::LogEvent("Survey Like", {}, true);
  } else if (name == "thumbs_down") {
    NextPage();
    WrapperClass::LogEvent("Survey Dislike", {}, true);
  } else if (name.starts_with("button_")) {
    NextPage();
    WrapperClass::LogEvent("Survey " + std::to_string(currentPage + 1) + " opt " + std::string(name.substr(7)), {},
                           true);
  }
}

// Out to the left, and the next one in from the right.
void WSurvey::NextPage() {
  isAnimating = true;
  if (++currentPage == static_cast<int>(pages.size())) {
    Complete();
    return WrapperClass::LogEvent("Survey Complete", {}, true);
  }
  const float rest = content->Rect()->anchoredPosition.x;
  TweenAlpha(content, 0, 0.25f);
  // The fade takes 0.25 s and the slide 0.4 s, so the text changes while the content can't be
  // seen. From x = 0 it leaves to -500, jumps to 500 and comes back to 0.
  TweenAnchoredX(content, rest - 500, 0.4f).OnDone(this, [this, rest] {
    UpdateView();
    content->Rect()->anchoredPosition.x = rest + 500;
    TweenAlpha(content, 1, 0.25f);
    TweenAnchoredX(content, rest, 0.4f);
    isAnimating = false;
  });
}

void WSurvey::Complete() {
  // This stays set, so no later click can complete the survey again while the window closes.
  isAnimating = true;
  bool& isComplete = SaveManager::privateData().completeSurvey;
  isComplete = true;
  SaveManager::SaveGame();
  Windows().CloseActiveWindow(true, [] { Opinions::Thank(); });
}
