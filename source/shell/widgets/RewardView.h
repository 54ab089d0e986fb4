#pragma once

#include <string>

#include "engine/Component.h"

class Image;
class Text;
struct RegularData;

// A reward with its picture and amount, as "Common/Card" shows it. A list of them is one line:
//   FillRows(*card, rewards, RewardView::Fill);
class RewardView final : public Component {
 public:
  void Describe(Fields& f) override;
  void Show(const RegularData& reward);
  // Fills the view on the row or below it.
  static void Fill(SceneObject& row, const RegularData& reward);
  // "250" of a currency, "x2" of what is counted in pieces, "2h" of what lasts.
  static std::string AmountOf(const RegularData& reward);

  Ref<Image> icon;
  Ref<Text> amount;
  bool isAmountOnPicture = false;  // the sign of what lasts then makes room for its time
};
