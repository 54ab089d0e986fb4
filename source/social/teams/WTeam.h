#pragma once

#include "shell/windows/WindowBase.h"

class Image;

// Teams: found one, find one, talk in it, and see who is there; friends have a page beside. Who isn't far enough, or
// has no linked account, reads what is missing.
class WTeam final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void OnFirstFrame() override;
  void OnButtonClick(std::string_view name) override;

  Ref<SceneObject> tabs;
  Ref<Text> firstTab, secondTab, title, requirement;
  Ref<Image> firstIcon, badge;
  Ref<SceneObject> requirementPage, noInternetPage, chatPage, createPage, myTeamPage, openPage, searchPage, friendsPage;

 private:
  enum class Tab { ChatOrCreate, Team, Search, Friends };

  void UpdateView();
  void ShowPage(SceneObject& page);
  void Connect();

  Tab tab = Tab::ChatOrCreate;
  static constexpr int mostTries = 5;  // to read the player's team, with each connection
  int triesLeft = mostTries;
  bool hasShownIntro = false;
  bool hadTeam = false;  // who joins or leaves begins with the first page again
};
