#include "services/opinions/Opinions.h"

#include "backend/http/HttpRequest.h"
#include "engine/Device.h"
#include "engine/Log.h"
#include "engine/Screen.h"
#include "engine/Setup.h"
#include "foundation/Outside.h"
#include "shell/TooltipManager.h"

// It floats to the upper edge, where it doesn't lie on the text of a window that opens meanwhile.
void Opinions::Thank() {
  constexpr float unitsPerWorld = 100, fromEdge = 1.7f;
  const Vector2 place{0, Screen::Size().y / 2 / unitsPerWorld - fromEdge};
  Tooltips().ShowGotSomethingText(outside->translate("thanks_for_feedback", "Thank you for your opinion!"), place, {},
                                  64, 4, true, 1000);
}

void Opinions::Write(const std::string& subject, const std::string& body) {
  Device::OpenLink("mailto:" + Setup::Text("publisher.support") + "?subject=" + EscapeForAddress(subject) +
                   "&body=" + EscapeForAddress(body));
  Log::Debug(body);
}
