/*
 * Opens the game's page at a tap and pays 10 gems when the player comes back. The tap arms
 * hasGoneToPage; the next gain of focus uses it up, pays and closes the window.
 */
#include "social/friends/WJoinPage.h"

#include <utility>

#include "economy/currencies/GemsManager.h"
#include "engine/Classes.h"
#include "engine/Device.h"
#include "engine/Setup.h"
#include "foundation/SaveManager.h"
#include "vaza/home/DecorSceneController.h"

template struct Registered<WJoinPage>;

void WJoinPage::OnButtonClick(std::string_view name) {
  if (name != "go" || blockClick) return;
  hasGoneToPage = blockClick = true;
  Device::OpenLink(Setup::Text("page.address"));
}

// On a phone the game sleeps meanwhile; at a desk it only lies behind the page.
void WJoinPage::OnFocus(bool focused) {
  if (!focused || !std::exchange(hasGoneToPage, false)) return;
  Thank();
  CloseWindow();
}

void WJoinPage::Thank() {
  constexpr int gems = 10;
  const SaveManager::Together together;
  bool& hasLikedPage = SaveManager::privateData().hasLikedPage;
  // The mark lies in the save, so another visit to the page later pays nothing, though the window
  // still closes.
  if (std::exchange(hasLikedPage, true)) return;
  Gems().Add(gems, true, {}, {}, "join_fb_page");
  SaveManager::SaveGame();
  if (DecorSceneController* home = DecorSceneController::Find()) home->UpdateView();
}
