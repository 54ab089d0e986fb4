/*
 * Binds a mail's stored members to short keys that must match saved mails.
 */
#include "foundation/Mail.h"

#include "engine/Fields.h"

void Mail::Describe(Fields& f) {
  f("a", senderID)("b", socialID)("c", sender)("d", items)("e", type)("f", title)("g", message)("h", date);
  f("i", readStatus)("j", titleLocalizeKey)("k", messageLocalizeKey);
}
