/*
 * Draws one team and offers to join it or to look at it closely. Show keeps a copy of the team for
 * Join and View, and judges from the player's status, the team's size and its level whether the
 * button can be used. After an attempt to join, Show runs again on that copy.
 */
#include "social/teams/TeamItem.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "shell/language/RightToLeft.h"
#include "shell/windows/WindowManager.h"
#include "social/teams/TeamManager.h"

template struct Registered<TeamItem>;

void TeamItem::Describe(Fields& f) {
  f("badge", badge)("teamName", teamName)("kind", kind)("members", members)("joinButton", joinButton);
  f.Operation<&TeamItem::Join>("Join", this);
  f.Operation<&TeamItem::View>("View", this);
}

std::string TeamItem::Kind(bool isOpen) {
  return isOpen ? outside->translate("team_type_open", "Open") : outside->translate("team_type_close", "Closed");
}

// Why the player can't join stands in place of "Join".
void TeamItem::Show(const TeamInfo& shown) {
  team = shown;
  const TeamManager& manager = OurTeam();
  badge->sprite = Sprite::Find(team.badge);
  teamName->SetText(Utilities::TryFixArabicText(team.name));
  kind->SetText(Kind(team.open));
  members->SetText("<sprite name=create_team_icon> " + std::to_string(team.memberCount) + "/" +
                   std::to_string(TeamInfo::mostMembers));
  joinButton->object->SetActive(!manager.HasTeam() && TeamManager::IsUnlocked());
  // JoinTeam notes a sent request under the team's id, which turns the button to "Requested" at
  // the next Show.
  const bool isAsked = manager.MyTeamStatus().pendingTeams.contains(team.teamId);
  const bool isFull = team.memberCount >= TeamInfo::mostMembers;
  // Reaching the level is enough: 30 fits a team that asks for 30, 29 doesn't.
  const bool isTooHard = SaveManager::publicData().currentLevelPlayed < team.required_level;
  joinButton->SetInteractable(!isAsked && !isFull && !isTooHard);
  // The first reason that holds is shown, so a full team that also asks for too much says "Full".
  joinButton->object->GetBelow<Text>()->SetText(
      isAsked  ? outside->translate("team_requested", "Requested")
      : isFull ? outside->translate("team_full", "Full")
      : isTooHard
          ? Utilities::InReadingOrder({outside->translate("level", "Level"), " ", std::to_string(team.required_level)})
          : outside->translate("team_join", "Join"));
}

void TeamItem::Join() {
  // Locked while the request runs. JoinTeam calls back on failure and on a waiting time too, and
  // Show then decides anew.
  joinButton->SetInteractable(false);
  OurTeam().JoinTeam(team.teamId, {this, [this] { Show(team); }});
}

void TeamItem::View() { Windows().ShowWindow("Decor/WSearchTeamInfo", team); }
