/*
 * Shows a test page in place of a store review and calls closed when it goes away, or returns
 * false without calling it.
 */
#include "services/opinions/TestReviewDialog.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "shell/windows/SystemDialog.h"

template struct Registered<TestReviewDialog>;

bool TestReviewDialog::Open(Callback<> onClosed) {
  SceneObject* page = SystemDialog::Open("AllScene/Test Review");
  if (page) page->Get<TestReviewDialog>()->closed = std::move(onClosed);
  return page != nullptr;
}

void TestReviewDialog::Describe(Fields& f) { f.Operation<&TestReviewDialog::Close>("Close", this); }
void TestReviewDialog::OnCreate() { object->Get<SystemDialog>()->back.Add(this, &TestReviewDialog::Close); }

void TestReviewDialog::Close() {
  // The page's Close operation and back both lead here, so a second call must not run closed
  // again.
  if (object->IsDoomed()) return;
  object->Destroy();
  closed();
}
