#pragma once

// A card or a window that sells something for money. While its purchase runs it takes no further taps.
struct IBlockClick {
  bool isBlockClick = false;
};
