#pragma once

// Shows the first scene of the game. To be called once in a run, after Engine::Start.
void StartGame();
