// Where the home leads to other players.

#include "foundation/Outside.h"
#include "shell/Core.h"
#include "shell/Settings.h"
#include "social/MailManager.h"
#include "vaza/home/HomeButton.h"

namespace {

// Without accounts to play with others there, the button isn't wanted on Amazon.
bool HasAccounts() { return Settings::Get().targetPlatform != TargetPlatform::Amazon; }

// Built with the program's other static objects, before Core can be counted on. So the label and
// the badge are functions, to be run later, and not ready texts.
const HomeButton friends({.name = "Friends",
                          .place = HomeButton::Below,
                          .order = 30,
                          .icon = "friends",
                          .isWanted = &HasAccounts,
                          .label = [] { return outside->translate("friends", "Friends"); },
                          .badge =
                              [] {
                                // Three unread mails give "3"; none give an empty text instead of
                                // "0".
                                const int unread = Core::Instance()->mailManager->UnreadCount();
                                return unread > 0 ? std::to_string(unread) : "";
                              },
                          .window = "Decor/WInbox",
                          .pressedAs = "mail"});

}  // namespace
