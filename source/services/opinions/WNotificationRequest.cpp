/*
 * Shows the question about a reminder for the Daily Bonus and logs both that it was asked and that
 * the player agreed.
 */
#include "services/opinions/WNotificationRequest.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "services/WrapperClass.h"

template struct Registered<WNotificationRequest>;

void WNotificationRequest::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("descText", descText);
}

void WNotificationRequest::OnFirstFrame() {
  SetText(*descText, outside->translate("remind_daily_bonus",
                                        "We can help remind you to open Daily Bonus tomorrow!\n"
                                        "If you agree, please tap YES."));
  WrapperClass::LogEvent("Ask Enable Notification");
}

// A desktop needs no permission.
void WNotificationRequest::OnButtonClick(std::string_view name) {
  // Agreeing only closes the window and logs the event; other button names do nothing here.
  if (name != "yes") return;
  CloseWindow();
  WrapperClass::LogEvent("Confirm Enable Notification");
}
