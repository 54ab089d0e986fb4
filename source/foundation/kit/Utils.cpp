/*
 * Fills numbered gaps in a text, and puts an object back to its neutral place, turn and size under
 * its parent.
 */
#include "foundation/kit/Utils.h"

#include <charconv>

#include "engine/SceneObject.h"

std::string Utils::FormatText(std::string_view format, const std::vector<std::string>& arguments) {
  std::string text;
  while (!format.empty()) {
    const std::size_t open = format.find('{');
    text += format.substr(0, open);
    if (open == std::string_view::npos) break;
    format.remove_prefix(open);
    const char* const end = format.data() + format.size();
    std::size_t number = 0;
    const auto [close, error] = std::from_chars(format.data() + 1, end, number);
    if (error == std::errc() && close != end && *close == '}' && number < arguments.size()) {
      // The argument goes straight to the result and isn't searched again, so a "{1}" inside it
      // stays as it is.
      text += arguments[number];
      format.remove_prefix(static_cast<std::size_t>(close + 1 - format.data()));
    } else {
      // Only the bracket is passed over, so "{{0}" still gets its argument after a plain "{". A
      // number without an argument stays in the text.
      text += '{';
      format.remove_prefix(1);
    }
  }
  return text;
}

void Utils::Reset(SceneObject* object) {
  object->SetLocalPosition({0, 0});
  object->SetLocalRotation(0);
  object->SetLocalScale(1);
}
