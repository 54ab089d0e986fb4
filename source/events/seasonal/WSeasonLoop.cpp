/*
 * Opens the hint on where coupons come from, or the season's closing words once its time is up and
 * its room is known. Any button closes the hint and leads on: to play from the season's room, else
 * to the choice of rooms.
 */
#include "events/seasonal/WSeasonLoop.h"

#include "engine/Classes.h"
#include "events/seasonal/SeasonalManager.h"
#include "events/seasonal/WSeasonalAnnouncement.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/WCoreLoop.h"
#include "vaza/rooms/ClientRoomData.h"

template struct Registered<WSeasonLoop>;

void WSeasonLoop::Show() {
  // The announcement takes its title from the room's row, so that row must be there.
  if (Season().TimeLeft() <= 0 && Season().currentSeasonDataRow()) return WSeasonalAnnouncement::Show();
  Windows().ShowWindow("Decor/WSeasonLoop");
}

void WSeasonLoop::OnButtonClick(std::string_view) {
  Core& core = *Core::Instance();
  Windows().CloseActiveWindow(true, {&core, [] {
                                       if (ClientRoomData::Instance().isSeasonalRoom())
                                         WCoreLoop::LeadToPlay();
                                       else if (auto* home = DecorSceneController::Find())
                                         home->OnButtonClicked("changeroom");
                                     }});
}
