/*
 * Fetches teams and lists them, either open to the player's level or matching a search. UpdateView
 * empties the page, numbers its question and asks the TeamManager; Show gets the answer if no
 * newer question was asked meanwhile.
 */
#include "social/teams/TeamListController.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/RecycledList.h"
#include "engine/SceneObject.h"
#include "engine/TextInput.h"
#include "social/teams/TeamItem.h"
#include "social/teams/TeamManager.h"

template struct Registered<TeamListController>;

void TeamListController::Describe(Fields& f) {
  f("list", list)("notFound", notFound)("spinner", spinner)("input", input);
  f.Operation<&TeamListController::UpdateView>("UpdateView", this);
}

void TeamListController::OnFirstFrame() {
  if (input) input->confirmed.Add(this, &TeamListController::UpdateView);
}

void TeamListController::OnDisable() {
  // Makes an answer still on its way outdated, so it doesn't fill a page that was left.
  ++questions;
  if (input) input->SetValue({});
}

void TeamListController::UpdateView() {
  notFound->SetActive(false);
  spinner->SetActive(true);
  list->Show(0, {});
  TeamManager& manager = OurTeam();
  // If question 1 is answered after question 2 was asked, questions is 2 and the late answer is
  // dropped.
  const auto onAnswer = [this, question = ++questions](std::string fault, std::vector<TeamInfo> teams) {
    if (question == questions) Show(std::move(fault), std::move(teams));
  };
  // Nothing but spaces counts as no search.
  if (input && input->Value().find_first_not_of(' ') != std::string::npos)
    manager.SearchTeam(input->Value(), {this, onAnswer});
  else
    manager.FetchOpenTeam({this, onAnswer});
}

void TeamListController::Show(std::string fault, std::vector<TeamInfo> teams) {
  spinner->SetActive(false);
  if (!fault.empty()) return TeamManager::TellFailure(fault);
  notFound->SetActive(teams.empty());
  // The lambda holds its own copy of the teams, so rows can still be filled after this method has
  // returned.
  list->Show(static_cast<int>(teams.size()), [teams](SceneObject& row, int index) {
    row.Get<TeamItem>()->Show(teams[static_cast<std::size_t>(index)]);
  });
}
