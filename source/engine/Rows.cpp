/*
 * Makes copies of a template row and destroys them again, telling them by a RowCopy that points
 * back at the row.
 */
#include "engine/Rows.h"

#include "engine/Classes.h"
#include "engine/SceneObject.h"

template struct Registered<RowCopy>;

SceneObject* CopyRow(SceneObject& row) {
  row.SetActive(false);
  SceneObject* copy = row.Copy(row.Parent());
  copy->Add<RowCopy>()->row = &row;
  return copy;
}

void ClearRows(SceneObject& row) {
  for (SceneObject* sibling : row.Parent()->Children())
    if (const auto* copy = sibling->Get<RowCopy>(); copy && copy->row == &row) sibling->Destroy();
}
