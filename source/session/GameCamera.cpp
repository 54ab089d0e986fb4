/*
 * Places the camera at x 0 with a given height and view size. OnCreate has to run first, since
 * GetCamera and SetPosition use the camera found there without a check.
 */
#include "session/GameCamera.h"

#include "engine/Camera.h"
#include "engine/Classes.h"

static const Registered<GameCamera> registered;

void GameCamera::OnCreate() { camera = object->Get<Camera>(); }
Camera& GameCamera::GetCamera() { return *camera; }

void GameCamera::SetPosition(float y, float size) {
  object->SetPosition({0, y});
  camera->size = size;
}

void GameCamera::ShowField(float) {}
