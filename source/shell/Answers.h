#pragma once

// What the foundation asks of the modules that are built on it: see Outside and Stock.
namespace Answers {
void Give();
}
