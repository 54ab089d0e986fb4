#pragma once

#include <functional>
#include <string>

#include "shell/windows/WindowBase.h"

class Image;
class Text;
struct ShopDataRow;

// Base of the windows that show what one row of the shop holds, and for how long it is sold.
class OfferWindow : public WindowBase {
 public:
  void Describe(Fields& f) override;

  Ref<Image> iapImage;
  Ref<Text> itemNameText;
  Ref<Text> mainItemText;         // the first thing in it
  Ref<SceneObject> itemTemplate;  // copied for each of the others
  Ref<Text> offerEndText;

 protected:
  // Picture and contents.
  void ShowOffer(const ShopDataRow& row);
  // Closes the window when the time is over.
  void CloseAfter(std::string words, std::function<double()> timeLeft);

 private:
  Routine<> CloseOnceOpen();
};
