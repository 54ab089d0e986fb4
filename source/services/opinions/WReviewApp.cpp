/*
 * Lets the player pick one to five stars and, on submit, opens the store's page or a letter.
 * RenderStar stores the count that Submit reads later. A submit, or a close with the check set,
 * ends in Remember, which saves appReviewed.
 */
#include "services/opinions/WReviewApp.h"

#include "board/Project.h"
#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Sprite.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "services/opinions/Opinions.h"
#include "shell/Constants.h"
#include "shell/Settings.h"

template struct Registered<WReviewApp>;

void WReviewApp::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("stars", stars)("checkIcon", checkIcon);
}

void WReviewApp::OnFirstFrame() { checkIcon->SetActive(disableChecked); }

void WReviewApp::RenderStar(int starCount) {
  currentStarCount = starCount;
  // Places count from 0, so a count of 3 lights stars 0, 1 and 2.
  for (int i = 0; i < static_cast<int>(stars.size()); ++i)
    stars[static_cast<std::size_t>(i)]->Get<Image>()->sprite = Sprite::Find(i < starCount ? "star" : "star_inactive");
}

void WReviewApp::OnButtonClick(std::string_view name) {
  if (name == "submit") return Submit();
  // The flag is flipped inside the call, so the icon gets the new value. Nothing is saved until
  // the window closes.
  if (name == "check") return checkIcon->SetActive(disableChecked = !disableChecked);
  // Only a single digit passes, so '3' - '0' gives 3 and the count stays within 1 to 5.
  if (name.size() == 1 && name[0] >= '1' && name[0] <= '5') RenderStar(name[0] - '0');
}

void WReviewApp::Submit() {
  constexpr int likesIt = 4;
  // The count starts at 5, so a submit without a tap on a star leads to the store.
  if (currentStarCount >= likesIt)
    Device::OpenLink(Settings::Get().targetPlatform == TargetPlatform::Amazon ? Constants::LV_DESIGN_STORE_LINK_AMAZON
                                                                              : Project::InternalAppLink());
  else
    Opinions::Write("Lorvane - Rating " + std::to_string(currentStarCount) + "★",
                    "Our aim is to provide the best for our players. Please tell us what you dislike from our game. We "
                    "would also be very pleased if you also provide us improvements and features we can add to this "
                    "game.");
  Remember();
  WrapperClass::LogEvent("Review App", {{"star", std::to_string(currentStarCount)}});
  CloseWindow();
}

void WReviewApp::OnWindowClosed() {
  if (disableChecked) Remember();
}

void WReviewApp::Remember() {
  bool& isReviewed = SaveManager::privateData().appReviewed;
  isReviewed = true;
  SaveManager::SaveGame();
}
