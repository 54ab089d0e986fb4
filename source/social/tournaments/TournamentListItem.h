#pragma once

#include <string>

#include "engine/Component.h"

class Image;
class MonthMedal;
class SocialProfilePicture;
class Text;
class TournamentData;
struct UserTournamentData;

// A row of a tournament's ranking.
class TournamentListItem final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(const TournamentData& tournament, const UserTournamentData& participant);
  // Of last month's three best players, once their list is here.
  void ShowLastTitle();

 private:
  void ShowRank(int rank, bool isOwn);
  void ShowLeague(const TournamentData& tournament, int rank);

  std::string userId;
  Ref<Image> background;
  Ref<Image> medal;
  Ref<Image> badge;
  Ref<Text> rank;
  Ref<SocialProfilePicture> face;
  Ref<Image> frame;
  Ref<Image> crown;
  Ref<SceneObject> room;  // tells that it can be visited
  Ref<Text> playerName;
  Ref<MonthMedal> lastTitle;
  Ref<Image> target;
  Ref<Text> progress;
  Ref<Image> league;
  Ref<Image> arrow;
  Ref<SceneObject> prize;
};
