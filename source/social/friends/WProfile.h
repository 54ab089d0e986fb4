#pragma once

#include <memory>
#include <string>

#include "shell/windows/WindowBase.h"

class CanvasGroup;
class Image;
class TeamItem;
class UserData;

// The player to show, with what the opener knows already.
struct WProfileData {
  std::string userId;
  std::string playerName;
  std::string playerLevel;
};

// Another player from near: picture, name, league, medals, and how far they are.
class WProfile final : public WindowBase {
 public:
  // Not for the player's own profile, and not while the cloud has profiles switched off: then it gives none.
  static WProfile* Open(const WProfileData& player);
  static bool OffersVisits();

  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;
  void OnButtonClick(std::string_view name) override;

  Ref<Text> playerName;
  Ref<Image> picture;
  Ref<Image> league;
  Ref<SceneObject> medals;  // gold, silver, bronze
  Ref<SceneObject> facts;   // rows of a label and a value
  Ref<SceneObject> visitButton;
  Ref<TeamItem> team;  // below all else, where there are teams
  Ref<CanvasGroup> content;
  Ref<SceneObject> spinner;

 private:
  void OnDataChanged(const UserData& player);
  void ShowName(const std::string& name);
  void ShowLeague(const std::string& name);
  void ShowMedals(const UserData& player);
  void ShowFact(std::string_view row, const std::string& label, const std::string& value);
  void FetchTeam(const std::string& id);

  std::shared_ptr<UserData> player;
  WProfileData data;
  bool isShown = false;
};
