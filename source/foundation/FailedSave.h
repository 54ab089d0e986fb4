#pragma once

// The newest save, while it can't be written.
namespace FailedSave {

bool Exists();
// Tries it again, on the thread that writes saves.
void Retry();

}  // namespace FailedSave
