/*
 * Shows a product's id and price and turns the player's choice into one answer. Buy, Cancel and
 * Fail close the page first and then call bought or failed. StoreService sets these callbacks once
 * Open has returned the dialog.
 */
#include "economy/shop/TestPurchaseDialog.h"

#include "economy/shop/StoreService.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "shell/windows/SystemDialog.h"

template struct Registered<TestPurchaseDialog>;

TestPurchaseDialog* TestPurchaseDialog::Open(const StoreProduct& product) {
  SceneObject* page = SystemDialog::Open("AllScene/Test Purchase");
  if (!page) return nullptr;
  auto* dialog = page->Get<TestPurchaseDialog>();
  dialog->productText->SetText(product.id + ": " + product.PriceText());
  return dialog;
}

void TestPurchaseDialog::Describe(Fields& f) {
  f("productText", productText);
  f.Operation<&TestPurchaseDialog::Buy>("Buy", this);
  f.Operation<&TestPurchaseDialog::Cancel>("Cancel", this);
  f.Operation<&TestPurchaseDialog::Fail>("Fail", this);
}

// Going back counts as cancelling, so the purchase gets an answer this way too.
void TestPurchaseDialog::OnCreate() { object->Get<SystemDialog>()->back.Add(this, &TestPurchaseDialog::Cancel); }

void TestPurchaseDialog::Buy() {
  if (Close()) bought();
}
void TestPurchaseDialog::Cancel() {
  if (Close()) failed(StoreFailure::UserCancelled);
}
void TestPurchaseDialog::Fail() {
  if (Close()) failed(StoreFailure::PaymentDeclined);
}

bool TestPurchaseDialog::Close() {
  // A doomed page has had its answer. A second tap before it is gone gets false here and calls
  // nothing back.
  if (object->IsDoomed()) return false;
  object->Destroy();
  return true;
}
