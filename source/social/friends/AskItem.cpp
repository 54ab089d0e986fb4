/*
 * Keeps the tick's state in the active flag of its object: a tap flips it and reports the new
 * state with the friend's id to the WAskLives above.
 */
#include "social/friends/AskItem.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "social/friends/WAskLives.h"

template struct Registered<AskItem>;

void AskItem::Describe(Fields& f) {
  f("tick", tick);
  f.Operation<&AskItem::Toggle>("Toggle", this);
}

void AskItem::Show(const std::string& id, bool isTicked) {
  friendId = id;
  tick->SetActive(isTicked);
}

void AskItem::Toggle() {
  tick->SetActive(!tick->IsActive());
  object->GetAbove<WAskLives>()->Tick(friendId, tick->IsActive());
}
