#pragma once

#include <string>

// What all questions about the game share.
namespace Opinions {

// A line that floats up.
void Thank();
// Opens a letter to us in the mail program.
void Write(const std::string& subject, const std::string& body);

}  // namespace Opinions
