#pragma once

#include "engine/Callback.h"
#include "engine/Component.h"

class Text;
enum class StoreFailure;
struct StoreProduct;

// Stands where the store's own dialog would be.
class TestPurchaseDialog final : public Component {
 public:
  // None when the screen can't show one.
  static TestPurchaseDialog* Open(const StoreProduct& product);

  void Describe(Fields& f) override;
  void OnCreate() override;
  void Buy();
  void Cancel();
  void Fail();

  Ref<Text> productText;
  Callback<> bought;
  Callback<StoreFailure> failed;

 private:
  // True for the first answer only.
  bool Close();
};
