#pragma once

#include "engine/Callback.h"
#include "shell/windows/WindowBase.h"

enum class ShopCategories;

// The shop. Its shelves are being filled.
class WShop final : public WindowBase {
 public:
  void UpdateView() {}
  void JumpToCategory(ShopCategories /*category*/, bool /*usingScroll*/ = true) {}
  Callback<> closeAction;
};
