/*
 * Fills the window of the current news and carries out what its button promises. The first frame
 * puts in rewards and texts from the manager's current entry. A click only closes the window:
 * tasks such as opening a link run in the closing callback, while a reward is paid in
 * OnWindowClosed, which also marks the news as seen.
 */
#include "events/announcements/WAnnouncement.h"

#include <map>

#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "events/announcements/AnnouncementManager.h"
#include "foundation/Outside.h"
#include "foundation/RewardTexts.h"
#include "foundation/Rewards.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Core.h"
#include "shell/widgets/RewardView.h"
#include "shell/windows/WindowController.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<WAnnouncement>;

namespace {

std::vector<RegularData> RewardOf(const AnnouncementData& news) {
  // For other tasks the list is empty, so no cards are filled and nothing is paid.
  if (news.buttonTaskString != "reward") return {};
  return Utilities::ParseRegular(news.buttonTaskParameter);
}

// What else the news' button can do.
const std::map<std::string_view, void (*)(const std::string&)> tasks{
    {"window", [](const std::string& path) { Windows().ShowWindow(path); }},
    {"link", [](const std::string& address) { Device::OpenLink(address); }},
    {"decor_action",
     [](const std::string& button) {
       if (auto* home = DecorSceneController::Find()) home->OnButtonClicked(button);
     }},
};

}  // namespace

void WAnnouncement::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("present", present);
}

// A text keeps what its template says when the news have nothing for it.
void WAnnouncement::OnFirstFrame() {
  if (present) FillRows(*present, RewardOf(Announcements().Current()), RewardView::Fill);
  const auto& texts = Announcements().Current().textDict;
  for (Text* text : object->GetAllBelow<Text>(true)) {
    const std::string& name = text->object->name;
    if (!texts.contains(name) && !texts.contains(name + "Fallback")) continue;
    // A text named "Title" takes its key from "Title" and its fallback from "TitleFallback". If
    // only the key is given, the template's own words serve as the fallback.
    const std::string key = texts.contains(name) ? texts.at(name) : "";
    const std::string fallback = texts.contains(name + "Fallback") ? texts.at(name + "Fallback") : text->text;
    SetText(*text, outside->translate(key, fallback));
  }
}

void WAnnouncement::OnButtonClick(std::string_view name) {
  if (name == "close") return CloseWindow();
  // Further taps while the window closes must not start the task twice.
  if (hasClickedAnnouncementButton) return;
  hasClickedAnnouncementButton = true;
  const AnnouncementData& news = Announcements().Current();
  const auto task = tasks.find(news.buttonTaskString);
  // The callback is bound to the Core and holds its own copy of the parameter, because this window
  // is closing when it runs. "reward" isn't among the tasks, so for it only the click is logged
  // here.
  Controller()->CloseWindow(true, true, {Core::Instance(), [task, parameter = news.buttonTaskParameter] {
                                           if (task != tasks.end()) task->second(parameter);
                                           WrapperClass::LogEvent("click_announcement");
                                         }});
}

// A reward is paid in one save with the mark that the news were seen.
void WAnnouncement::OnWindowClosed() {
  const SaveManager::Together together;
  const AnnouncementData news = Announcements().Current();
  Announcements().Close();
  // News closed without the button count as seen too, but pay nothing.
  if (!hasClickedAnnouncementButton) return WrapperClass::LogEvent("close_announcement");
  Utilities::AddRegular(RewardOf(news), true, {}, {.freeCollectionType = "announcement_reward"});
}
