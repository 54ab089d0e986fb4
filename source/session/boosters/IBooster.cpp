/*
 * Binds the fields, finds the animator and sound on the booster's own object and builds its phrase
 * keys. The itemID names the booster within each key, so boosters with different ids read
 * different phrases.
 */
#include "session/boosters/IBooster.h"

#include "engine/EnumNames.h"
#include "engine/Fields.h"
#include "engine/Sprite.h"
#include "foundation/kit/Utils.h"
#include "shell/language/LocalizationAssistant.h"

void IBooster::Describe(Fields& f) {
  f("localized", localized)("title", title)("description", description)("itemID", itemID)("icon", icon);
}

void IBooster::Initialize() {
  animator = object->Get<ContentAnimator>();
  sound = object->Get<ContentSound>();
}

std::string IBooster::KeyOf(const char* format) const {
  return Utils::FormatText(format, {std::string(EnumName(itemID))});
}

std::string IBooster::PhraseOf(const char* format) const { return LocalizationAssistant::main->Item(KeyOf(format)); }

std::string IBooster::FirstMessage() const { return PhraseOf(firstMessageKeyFormat); }

std::vector<std::string> IBooster::RequriedLocalizationKeys() const {
  std::vector<std::string> keys{FirstMessageLocalizedKey()};
  // Without localized the title and description come from the fields, so just the key of the first
  // message is listed.
  if (localized) keys.insert(keys.end(), {KeyOf(titleLocalizationKey), KeyOf(descriptionLocalizationKey)});
  return keys;
}
