#pragma once

// Rooms that players download, with their stories. They are read where the build put them: no cloud is needed.
namespace Packages {
void Open();
}
