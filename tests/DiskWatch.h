#pragma once

#include <string>

// Sees what the tests' own process has the disk keep: only that is still there after a power cut.
namespace DiskWatch {

// How often the file or folder was waited for.
int Syncs(const std::string& path);

}  // namespace DiskWatch
