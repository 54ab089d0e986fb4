#include "services/opinions/Opinions.h"

#include "backend/http/HttpRequest.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "engine/Setup.h"
#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/TooltipManager.h"

void Opinions::Thank() {
  Core::Instance()->tooltipManager->ShowGotSomethingText(
      outside->translate("thanks_for_feedback", "Thank you for your opinion!"), {}, {}, 64, 4, true, 1000);
}

void Opinions::Write(const std::string& subject, const std::string& body) {
  Device::OpenLink("mailto:" + Setup::Text("publisher.support") + "?subject=" + EscapeForAddress(subject) +
                   "&body=" + EscapeForAddress(body));
  Log::Info(body);
}
