/*
 * Runs the team window and its button on the home screen. Changes of the player's team or of the
 * connection, taps on the tabs and the end of a login all lead to UpdateView, which works out
 * afresh what may be seen. It checks in order whether teams are unlocked, whether the player's
 * team has been read, and which tab is chosen, and it hands exactly one page to ShowPage. The
 * first two tabs change their meaning with whether the player has a team.
 */
#include "social/teams/WTeam.h"

#include "backend/auth/BackendUser.h"
#include "backend/cloud/BackendManager.h"
#include "backend/config/ConnectionManager.h"
#include "economy/currencies/PriceButton.h"
#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/Tween.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/account/AccountFlow.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/leaderboard/Leaderboards.h"
#include "social/teams/TeamManager.h"
#include "vaza/home/HomeButton.h"

template struct Registered<WTeam>;

namespace {

// Label and badge are functions because this object is built with the program's static objects:
// language and news are looked up when somebody asks, not at that early moment.
const HomeButton button({.name = "Team",
                         .place = HomeButton::Below,
                         .order = 31,
                         .icon = "badge_1",
                         .isWanted = &TeamManager::IsOn,
                         .label = [] { return outside->translate("teams", "Teams"); },
                         .badge = [] { return OurTeam().HasNews() ? "!" : ""; },
                         .window = "Decor/WTeam",
                         .pressedAs = "team"});

}  // namespace

void WTeam::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("tabs", tabs)("firstTab", firstTab)("firstIcon", firstIcon)("secondTab", secondTab)("title", title)("requirement",
                                                                                                        requirement);
  f("badge", badge)("requirementPage", requirementPage)("noInternetPage", noInternetPage)("chatPage", chatPage);
  f("createPage", createPage)("myTeamPage", myTeamPage)("openPage", openPage)("searchPage", searchPage);
  f("friendsPage", friendsPage);
}

void WTeam::OnFirstFrame() {
  OurTeam().PlayerStatusChanged.Add(this, &WTeam::UpdateView);
  OurTeam().MyTeamInfoChanged.Add(this, &WTeam::UpdateView);
  // A connection that comes back grants a full set of tries again, before UpdateView spends the
  // first of them.
  Connections().BackendConnectionChanged.Add(this, [this](bool isThere) {
    if (isThere) triesLeft = mostTries;
    UpdateView();
  });
  OurTeam().SentAway.Add(this, [](const std::string& team) {
    const std::string text =
        outside->translate("team_sent_away", "You are no longer in {0}: its leader has sent you away.");
    Windows().ShowInfo(
        {.message = Utilities::Replace(text, "{0}", Utilities::TryFixArabicText(team)), .hasName = true});
  });
  // The leaders themselves aren't used here. Their arrival, or the lack of them, raises
  // MyTeamMembersChanged, so that whoever listens draws the members again.
  Leaderboards::Fetch(Leaderboards::LastMonth(), 3,
                      {this, [](std::optional<LeaderboardData>) { OurTeam().MyTeamMembersChanged(); }});
  UpdateView();
}

void WTeam::OnButtonClick(std::string_view name) {
  if (name == "connect") return Connect();
  if (name == "help") return void(Windows().ShowWindow("Decor/WTeamIntro"));
  // A name that is none of these falls to the first tab.
  tab = name == "team"     ? Tab::Team
        : name == "search" ? Tab::Search
        : name == "friend" ? Tab::Friends
                           : Tab::ChatOrCreate;
  UpdateView();
}

// May run at any time and as often as needed: it reads the present state and sets each visible
// part from it. The early returns must keep their order, since the code below them relies on a
// team state that has been read.
void WTeam::UpdateView() {
  const bool isAllowed = TeamManager::IsUnlocked();
  tabs->SetActive(isAllowed && OurTeam().IsReady());
  // Who has no way in yet sees no tabs either, and the page stands in the middle.
  constexpr float besideTabs = 150;
  requirementPage->Parent()->Rect()->anchoredPosition.x = isAllowed ? besideTabs : 0;
  if (!isAllowed) {
    ShowPage(*requirementPage);
    // Who has an account and lacks just the levels gets the text without the button.
    requirementPage->FindBelow("Connect")->SetActive(!TeamManager::HasAccount());
    return SetText(*requirement,
                   Utilities::Replace(outside->translate("team_requirement",
                                                         "For a team you need {0} won levels and a connected account."),
                                      "{0}", std::to_string(TeamManager::levelsNeeded)));
  }
  if (!OurTeam().IsReady()) {
    // A try is spent only if no fetch is under way, as the left side is asked first. From 5 the
    // count allows five calls of Init; after that the page stays until the connection returns and
    // refills it.
    if (!OurTeam().isFetching && triesLeft-- > 0)
      OurTeam().Init({this, [this](bool isThere) {
                        if (isThere) return UpdateView();
                        // A failed try leads back here after five seconds, and that call starts
                        // the next one while any are left.
                        After(this, 5, [this] { UpdateView(); }).RealTime();
                      }});
    return ShowPage(*noInternetPage);
  }
  const bool hasTeam = OurTeam().HasTeam();
  // The exchange stores the new state and compares it with the old one in a single step, so the
  // jump to the first tab happens once for each change and later taps aren't undone.
  if (std::exchange(hadTeam, hasTeam) != hasTeam) tab = Tab::ChatOrCreate;
  // The saved flag is cleared when the intro closes. Until then hasShownIntro keeps further calls
  // of UpdateView from opening it again.
  if (SaveManager::privateData().firstTimeUnlockTeam && !std::exchange(hasShownIntro, true))
    Windows().ShowWindow("Decor/WTeamIntro");
  firstTab->SetText(hasTeam ? outside->translate("team_chat", "Chat") : outside->translate("create", "Create"));
  firstIcon->sprite = Sprite::Find(hasTeam ? "chat_icon" : "create_team_icon");
  secondTab->SetText(hasTeam ? outside->translate("my_team", "My Team")
                             : outside->translate("team_open_list", "Open Team"));
  SceneObject* myTeam = *BackendManager::IsOnline ? myTeamPage.Get() : noInternetPage.Get();  // it would be an old one
  // The order must be that of the enum Tab, whose value is the index below. The children of tabs
  // follow the same order.
  SceneObject* pages[] = {hasTeam ? chatPage.Get() : createPage.Get(), hasTeam ? myTeam : openPage.Get(),
                          searchPage.Get(), friendsPage.Get()};
  // Of the others only the pictures look out.
  const std::vector<SceneObject*>& buttons = tabs->Children();
  for (std::size_t i = 0; i < buttons.size(); ++i) {
    const bool isChosen = i == static_cast<std::size_t>(tab);
    buttons[i]->Rect()->anchoredPosition.x = isChosen ? -122 : -215;
    buttons[i]->FindBelow("Label")->SetActive(isChosen);
    PriceButton::SetLook(*buttons[i]->Get<Button>(), isChosen ? "YellowButton" : "CreamButton");
  }
  // The page offline in place of My Team is also in the list that ShowPage goes through, so it
  // needs no case of its own.
  ShowPage(*pages[static_cast<std::size_t>(tab)]);
}

// Hides every page but the given one, comparing by address, and then brings the header up to date.
// A new page must join this list, or it would stay visible beside the others.
void WTeam::ShowPage(SceneObject& shown) {
  for (const Ref<SceneObject>* page :
       {&requirementPage, &noInternetPage, &chatPage, &createPage, &myTeamPage, &openPage, &searchPage, &friendsPage})
    (*page)->SetActive(page->Get() == &shown);
  // The first try leaves 4 of 5, which isn't below 4, so a first load looks like plain waiting.
  // From the second try on, with 3 left, the hint appears even if the device counts as online.
  noInternetPage->Find("Offline")->SetActive(!*BackendManager::IsOnline || triesLeft < mostTries - 1);
  // UpdateView also comes here before the team has been read, hence IsReady is asked first.
  const bool hasTeam = OurTeam().IsReady() && OurTeam().HasTeam();
  badge->object->SetActive(hasTeam);
  if (hasTeam) badge->sprite = Sprite::Find(OurTeam().MyTeamInfo().badge);
  title->SetText(hasTeam ? Utilities::TryFixArabicText(OurTeam().MyTeamInfo().name)
                         : outside->translate("teams", "Teams"));
}

// GetOrAdd keeps a second tap from adding a second AccountFlow to the window.
void WTeam::Connect() { object->GetOrAdd<AccountFlow>()->LoginFromHome({this, &WTeam::UpdateView}); }
