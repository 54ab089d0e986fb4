/*
 * Shows the player's own team and draws the whole page anew whenever OurTeam() reports a change of
 * members, facts or presence. UpdateView also starts the listeners that bring such changes in.
 * Leaving is confirmed in a dialog first, and editing has its own window.
 */
#include "social/teams/MyTeamController.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/RecycledList.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/CooldownManager.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/teams/TeamItem.h"
#include "social/teams/TeamManager.h"
#include "social/teams/TeamMemberItem.h"

template struct Registered<MyTeamController>;

void MyTeamController::Describe(Fields& f) {
  f("list", list)("facts", facts)("score", score)("leaveButton", leaveButton)("editButton", editButton);
  f.Operation<&MyTeamController::Leave>("Leave", this);
  f.Operation<&MyTeamController::Edit>("Edit", this);
}

void MyTeamController::OnFirstFrame() {
  OurTeam().MyTeamMembersChanged.Add(this, &MyTeamController::UpdateView);
  OurTeam().MyTeamInfoChanged.Add(this, &MyTeamController::UpdateView);
  OurTeam().MyTeamOnlineMemberChanged.Add(this, &MyTeamController::UpdateView);
  UpdateView();
}

void MyTeamController::UpdateView() {
  // LeaveTeam clears the team before the members event is raised, so this call also comes when
  // there is no team left to draw.
  if (!OurTeam().HasTeam()) return;
  // Asked for at each redraw: TeamManager::Listen does nothing while a members listener is there,
  // and begins a new one after a change of team.
  OurTeam().BeginListenMyTeamMembers();
  OurTeam().BeginListeningToTeamPresence();
  const TeamInfo& team = OurTeam().MyTeamInfo();
  constexpr const char* gap = "   ·   ";
  facts->SetText(Utilities::InReadingOrder(
      {TeamItem::Kind(team.open), gap, outside->translate("team_required_level", "Required level"), ": ",
       std::to_string(team.required_level), gap, "<sprite name=create_team_icon> ",
       std::to_string(team.memberCount) + "/" + std::to_string(TeamInfo::mostMembers)}));
  // LeaveTeam has "leave" noted as awaited until the answer comes. The members event is raised at
  // both ends, which locks and frees the button here.
  leaveButton->SetInteractable(!OurTeam().IsAwaited("leave"));
  editButton->SetActive(OurTeam().IsLeader());
  const std::vector<TeamMember> members = OurTeam().MyMembers();
  score->SetText(TeamMemberItem::ScoreOf(members));
  TeamMemberItem::ShowAll(*list, members, team);
}

void MyTeamController::Leave() {
  // This counts the leave that is only being considered. With three leaves already today, a fourth
  // means 30 minutes, and the question says so.
  const double wait = OurTeam().SecondsAfterLeaving();
  const std::string question =
      wait > 0 ? Utilities::Replace(
                     outside->translate("leave_team_confirmation", "Leave this team? You can join another one in {0}."),
                     "{0}", CooldownManager::GetCooldownTextFromTimeLeft(wait, false))
               : outside->translate("team_leave_sure", "Leave this team?");
  // The answer to leaving is bound to Core, not to this page, so a failure can be told when the
  // page is gone.
  Windows().ShowInfo({.message = question,
                      .posButtonText = outside->translate("leave", "Leave"),
                      .posAction = {this, [] { OurTeam().LeaveTeam({Core::Instance(), &TeamManager::TellFailure}); }},
                      .hasCloseButton = true});
}

void MyTeamController::Edit() { Windows().ShowWindow("Decor/WEditTeamInfo"); }
