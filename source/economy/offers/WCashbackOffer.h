#pragma once

#include "shell/windows/WindowBase.h"

class Image;
class Text;

// Tells which cheaper offer a purchase has opened.
class WCashbackOffer final : public WindowBase {
 public:
  void Describe(Fields& f) override;
  void InitWithData(const std::any& data) override;  // const ShopDataRow*
  void OnButtonClick(std::string_view name) override;

  Ref<Image> iconImage;
  Ref<Text> priceBefore;
  Ref<Text> priceAfter;
  Ref<Text> descText;
};
