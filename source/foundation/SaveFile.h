#pragma once

#include <functional>
#include <string>
#include <string_view>

// The file that keeps the player's record, and beside it the save before. A save is whole or not
// there, whatever ends the game or the machine.
namespace SaveFile {

// Returns at once: a thread of its own writes, in order. What waits is replaced by what comes after.
// The game's thread is told whether it, or what replaced it, is on the disk.
void Write(std::string json, std::function<void(bool isWritten)> onTried = {});
// Waits until all is on the disk.
void Finish();

// Hands the newest save to `read`, which throws when it holds no whole record. That one is put
// aside, and the save before comes next. False when none could be read.
bool Load(const std::function<void(std::string_view json)>& read);

bool Exists();
// False when something is left.
bool Delete();

}  // namespace SaveFile
