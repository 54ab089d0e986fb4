#pragma once

#include "engine/Component.h"

class Image;
class MonthMedal;
class SocialProfilePicture;
class Text;
struct UserLeaderboardData;

// One player in the month's list: place, way up or down since yesterday, name, face, points, and the medal of whoever
// was among the first three last month.
class LeaderboardListItem final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(const UserLeaderboardData& player);

  Ref<Image> background;
  Ref<Image> medal;
  Ref<Text> rankText;
  Ref<SceneObject> change;  // with "Arrow" and "Amount"
  Ref<SceneObject> noChange;
  Ref<SocialProfilePicture> picture;
  Ref<Text> nameText;
  Ref<Text> progressText;
  Ref<MonthMedal> lastTitle;

 private:
  void ShowRank(int rank);
  void ShowChange(int rank, int prevRank);
};
