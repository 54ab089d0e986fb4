// Questions that nothing in the game asks yet.

#include "pilot/Sample.h"
#include "services/opinions/TestReviewDialog.h"
#include "shell/Core.h"
#include "shell/windows/WindowManager.h"

namespace {

const Sample survey("survey", [] { Core::Instance()->windowManager->ShowWindow("Decor/WSurvey"); });
const Sample stars("stars for the game", [] { Core::Instance()->windowManager->ShowWindow("Decor/WReviewApp"); });
const Sample offer("survey offer", [] { Core::Instance()->windowManager->ShowWindow("Decor/WSurveyOffer"); });
const Sample reminders("reminders", [] { Core::Instance()->windowManager->ShowWindow("Decor/WNotificationRequest"); });
const Sample review("the store's question", [] { TestReviewDialog::Open({}); });

}  // namespace
