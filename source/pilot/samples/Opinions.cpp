// Questions that nothing in the game asks yet.

#include "pilot/Sample.h"
#include "services/opinions/TestReviewDialog.h"
#include "shell/windows/WindowManager.h"

namespace {

// Sample::Open would also take the window's full name, as this window gets no data; the sample
// adds a short one.
const Sample survey("survey", [] { Windows().ShowWindow("Decor/WSurvey"); });
const Sample stars("stars for the game", [] { Windows().ShowWindow("Decor/WReviewApp"); });
const Sample offer("survey offer", [] { Windows().ShowWindow("Decor/WSurveyOffer"); });
const Sample reminders("reminders", [] { Windows().ShowWindow("Decor/WNotificationRequest"); });
// Opened by its own dialog class and not by the window manager.
const Sample review("the store's question", [] { TestReviewDialog::Open({}); });

}  // namespace
