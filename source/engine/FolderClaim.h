#pragma once

// Keeps two games from writing into one folder.
namespace FolderClaim {

// Takes the folder of the player's data for this program alone, until it ends. False when another has it.
bool Take();

}  // namespace FolderClaim
