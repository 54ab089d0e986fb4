#pragma once

// The board's modes. Only the first one is played.
enum class Match3Mode { Drop, Flower, Material, Clear, Cooking };
