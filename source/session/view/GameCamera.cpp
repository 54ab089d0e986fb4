#include "session/view/GameCamera.h"

#include <algorithm>

#include "board/Project.h"
#include "board/SessionInfo.h"
#include "engine/Camera.h"
#include "engine/Classes.h"
#include "engine/Screen.h"
#include "session/view/FieldArea.h"

template struct Registered<GameCamera>;

void GameCamera::OnCreate() {
  camera = object->Get<Camera>();
  OnScreenResize();
}

// The board spans a quarter more than the area's share of the screen, on the side where it is tight.
float GameCamera::GetTargetSize() const {
  const area& board = SessionInfo::current->activeArea;
  const FieldArea& field = *FieldArea::main;
  const Vector2 share = field.screen_size / field.size, screen = Screen::Size();
  const float half = 0.4f * Project::main->slot_offset;
  return std::max(half * static_cast<float>(board.height()) * share.y,
                  half * static_cast<float>(board.width()) * share.x * screen.y / screen.x);
}

Vector2 GameCamera::Offset(float size) const {
  const FieldArea& field = *FieldArea::main;
  const Vector2 screen = Screen::Size();
  return Vector2{field.position.x / field.screen_size.x * screen.x / screen.y, field.position.y / field.screen_size.y} *
         (-2 * size);
}

// Before a level runs there is nothing to fit; while it runs the whole field is shown anew. The last level's
// area may still ask when the next scene is made, but hasn't begun.
void GameCamera::OnScreenResize() {
  if (camera && FieldArea::main && SessionInfo::current && Project::main) ShowField(0);
}

void GameCamera::SetPosition(float y, float size) {
  object->SetPosition({static_cast<float>(SessionInfo::current->activeArea.width() / 2), y});
  camera->size = size;
}

void GameCamera::ShowField(float) { StartRoutine(Place()); }

Routine<> GameCamera::Place() {
  co_await While([this] { return animate; });
  animate = true;
  co_await Until([] { return FieldArea::main.Get() != nullptr; });
  FieldArea::main->UpdateParameters();
  const area& board = SessionInfo::current->activeArea;
  const Vector2 middle{static_cast<float>(board.position.x) + static_cast<float>(board.width()) / 2,
                       static_cast<float>(board.position.y) + static_cast<float>(board.height()) / 2};
  camera->size = GetTargetSize();
  object->SetPosition(Offset(camera->size) + middle * Project::main->slot_offset);
  animate = false;
}
