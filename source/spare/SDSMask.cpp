/*
 * Destroys its object on creation if the content registry lacks a required symbol. Without a
 * registry it logs an error and the object stays.
 */
#include "spare/SDSMask.h"

#include <algorithm>

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Log.h"
#include "foundation/kit/Content.h"

template struct Registered<SDSMask>;

void SDSMask::Describe(Fields& f) { f("requirements", requirements); }

void SDSMask::OnCreate() {
  if (!Content::main) return Log::Error("Content manager is not found");
  const std::vector<std::string>& symbols = Content::main->SDSymbols;
  // One missing symbol is enough, and the search ends there. An empty list of requirements keeps
  // the object.
  for (const std::string& requirement : requirements)
    if (std::find(symbols.begin(), symbols.end(), requirement) == symbols.end()) return object->Destroy();
}
