/*
 * Fills the rows of a list of team members, and lets the leader send somebody away from a row.
 * ShowAll gives each row its member, Show keeps a copy of it and sets every part of the row, and
 * Kick later works from that copy. Names, levels and who is online come from the team manager at
 * the moment of showing, so a row changes only when it is shown again. ScoreOf stands apart and
 * sums up a whole team in one line of text.
 */
#include "social/teams/TeamMemberItem.h"

#include <algorithm>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/RecycledList.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/PlayerView.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/leaderboard/MonthMedal.h"
#include "social/teams/TeamManager.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<TeamMemberItem>;

namespace {

std::string LevelText(int won) {
  return Utilities::InReadingOrder({outside->translate("level", "Level"), " ", std::to_string(won)});
}

}  // namespace

void TeamMemberItem::Describe(Fields& f) {
  f("plate", plate)("player", player)("place", place)("role", role)("helps", helps)("level", level)("title", title)(
      "online", online);
  f("kickButton", kickButton);
  f.Operation<&TeamMemberItem::Kick>("Kick", this);
}

void TeamMemberItem::ShowAll(RecycledList& list, const std::vector<TeamMember>& members, const TeamInfo& team) {
  // Members and team are captured by copy, so the function doesn't depend on the caller's objects
  // if the list calls it later. Places count from 1: index 0 shows as 1.
  list.Show(static_cast<int>(members.size()), [members, team](SceneObject& row, int index) {
    row.Get<TeamMemberItem>()->Show(members[static_cast<std::size_t>(index)], index + 1, team);
  });
}

std::string TeamMemberItem::ScoreOf(const std::vector<TeamMember>& members) {
  int levels = 0;
  std::size_t hearts = 0;
  for (const TeamMember& member : members) {
    // The pointer returned here is a temporary; the reference stays valid because the manager
    // keeps the data.
    const PublicData& player = OurTeam().GetUserData(member.id)->PlayerPublicData();
    // A level below zero means that it isn't known and counts as nothing: 120, -1 and 30 make 150.
    levels += std::max(player.currentLevelPlayed, 0);
    hearts += member.helps.size();
  }
  if (levels == 0) return {};  // nobody has come yet
  return "<sprite name=star> " + Utilities::AddCommas(levels) + "   <sprite name=send_lives_icon> " +
         std::to_string(hearts);
}

// Both outcomes of each condition are set, never just one, because a row may have shown another
// member before.
void TeamMemberItem::Show(const TeamMember& shown, int number, const TeamInfo& team) {
  member = shown;
  TeamManager& manager = OurTeam();
  const std::shared_ptr<UserData> data = manager.GetUserData(member.id);
  plate->color = Color::Parse(member.id == outside->userId() ? "#D9EDB0" : "#FFFFFF", {});
  player->Show(data);
  player->SetPlace(number);
  place->SetText(std::to_string(number));
  const bool isLeader = team.leader == member.id;
  role->SetText(isLeader ? "<sprite name=leader_icon> " + outside->translate("team_leader", "Leader")
                         : outside->translate("team_member", "Member"));
  helps->SetText("<sprite name=send_lives_icon> " + std::to_string(member.helps.size()));
  const int won = data->PlayerPublicData().currentLevelPlayed;
  // An unknown level leaves the text empty, while 0 is shown as a level.
  level->SetText(won < 0 ? "" : LevelText(won));
  title->Show(member.id);
  // The manager knows who is online only in the player's own team, so members of other teams never
  // get the mark.
  online->SetActive(team.teamId == manager.MyTeamInfo().teamId && manager.IsOnline(member.id));
  // Seen only by the leader, only in their own team, and not on their own row.
  kickButton->SetActive(manager.IsLeader() && team.teamId == manager.MyTeamInfo().teamId && !isLeader);
  // The button stays visible but can't be pressed while an answer about this member is on its way.
  kickButton->Get<Button>()->SetInteractable(!manager.IsAwaited(member.id));
}

void TeamMemberItem::Kick() {
  // There may be two of that name.
  const PublicData& player = OurTeam().GetUserData(member.id)->PlayerPublicData();
  // Somebody called Fox at level 42 reads as "Fox (Level 42)"; an unknown level is given as 0.
  const std::string name = Utilities::InReadingOrder({Utilities::TryFixArabicText(player.playerName), " ",
                                                      "(" + LevelText(std::max(player.currentLevelPlayed, 0)) + ")"});
  // Nothing is sent until the player confirms. The id is copied when the window opens, so the
  // choice holds even if this row has since been given to another member.
  Windows().ShowInfo(
      {.message = Utilities::Replace(outside->translate("team_kick_sure", "Send {0} away?"), "{0}", name),
       .posButtonText = outside->translate("team_kick", "Send away"),
       .posAction = {this,
                     [id = member.id] {
                       OurTeam().KickMember(id, {Core::Instance(), [](std::string fault) {
                                                   if (!fault.empty())
                                                     HomePopUp::Tell("kick_failed", "That didn't work. Try once more.");
                                                 }});
                     }},
       .hasCloseButton = true,
       .hasName = true});
}
