#pragma once

#include <string_view>

// Photos that players' games take for others to see: plain JPEG files of one size. Nothing else may go from player to
// player, since a file of a few kilobytes can be made so that it takes minutes to read.
namespace Photo {

// A shape that all screens can show, and not larger than it has to be.
constexpr int width = 1280, height = 720;

// Why others shouldn't read the file, or nothing if they may: it is no larger than a photo, and its picture comes in
// one piece. Looks at the file's parts only, so that it takes no time.
std::string_view FaultOf(std::string_view file);

}  // namespace Photo
