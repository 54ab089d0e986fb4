/*
 * Shows a team that was handed over as data and then fetches its members. The facts appear at
 * once, while the rows and the score wait for the answer, which takes the spinner away or, on a
 * fault, closes the window.
 */
#include "social/teams/WSearchTeamInfo.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/RecycledList.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/language/RightToLeft.h"
#include "social/teams/TeamItem.h"
#include "social/teams/TeamManager.h"
#include "social/teams/TeamMemberItem.h"

template struct Registered<WSearchTeamInfo>;

void WSearchTeamInfo::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("list", list)("facts", facts)("description", description)("score", score)("spinner", spinner);
}

// The data must hold exactly a TeamInfo, or any_cast throws.
void WSearchTeamInfo::InitWithData(const std::any& data) {
  team = std::any_cast<TeamInfo>(data);
  facts->Show(team);
  // Where it comes from, if that country has a name here.
  if (const std::string country = outside->translate("country_" + Utilities::ToLower(team.country), "");
      !country.empty())
    facts->kind->SetText(Utilities::InReadingOrder({TeamItem::Kind(team.open), "  ·  ", country}));
  SetText(*description, Utilities::TryFixArabicText(team.description));
  // The listener stands before the fetch, so ShowList may also run while members is still empty.
  OurTeam().MyTeamMembersChanged.Add(this, &WSearchTeamInfo::ShowList);
  OurTeam().FetchSearchMembers(team.teamId, {this, [this](const std::string& fault, std::vector<TeamMember> found) {
                                               if (!fault.empty()) return CloseForNoData();
                                               spinner->SetActive(false);
                                               members = std::move(found);
                                               ShowList();
                                             }});
}

// Draws everything from the stored members, so it can run again at any change without another
// fetch. The score and the rows come from the same list, and ByLevel gives the order.
void WSearchTeamInfo::ShowList() {
  score->SetText(TeamMemberItem::ScoreOf(members));
  TeamMemberItem::ShowAll(*list, OurTeam().ByLevel(members), team);
}
