#pragma once

#include <string>

// Writes files while the game goes on: a slow disk would hold up the picture for half a second.
namespace DiskWriter {

// Of what waits for the same file only the newest is written. Whoever reads it in the same run calls Finish before.
void Write(const std::string& path, std::string content);
// Waits until all is written.
void Finish();

// The engine's part of a frame. One with a fixed step waits for the disk.
void Run();

}  // namespace DiskWriter
