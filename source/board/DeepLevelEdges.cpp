/*
 * Moves two edge objects along with the visible part of a level. From level start a routine places
 * them at once, then sleeps until the session's active area changes and slides them to the new
 * rows. Level end stops the routine and hides both.
 */
#include "board/DeepLevelEdges.h"

#include "board/BoardContents.h"
#include "board/Project.h"
#include "board/SessionInfo.h"
#include "engine/Classes.h"
#include "engine/Clock.h"
#include "engine/Fields.h"

template struct Registered<DeepLevelEdges>;

void DeepLevelEdges::Describe(Fields& f) { f("top", top)("bottom", bottom); }

void DeepLevelEdges::Initialize() {
  Project::onLevelStart.Add(this, &DeepLevelEdges::OnLevelStart);
  Project::onLevelEnd.Add(this, &DeepLevelEdges::OnLevelEnd);
}

// The board was made after them.
void DeepLevelEdges::OnLevelStart() {
  object->SetParent(*BoardContents::sceneFolder);
  StartRoutine(FollowWindow());
}

void DeepLevelEdges::OnLevelEnd() {
  // Otherwise the routine could go on reading the session and switch the edges on again.
  StopRoutines();
  top->SetActive(false);
  bottom->SetActive(false);
}

Routine<> DeepLevelEdges::FollowWindow() {
  Follow(true);
  while (true) {
    // No wait lies between the last Follow and this copy, so a change of the area can't be missed.
    const area seen = SessionInfo::current->activeArea;
    co_await While([seen] { return SessionInfo::current->activeArea == seen; });
    while (!Follow(false)) co_await NextFrame();
  }
}

// An edge shows only where the level goes on behind it.
bool DeepLevelEdges::Follow(bool immediate) {
  // The shared pointer keeps the session alive while the references below point into it.
  const SessionInfo& session = *SessionInfo::current.Share();
  const area &window = session.activeArea, field = session.design.Area();
  // With visible rows 3 to 11 the top edge goes to row 12, the upper border of row 11, and the
  // bottom edge to row 3.
  const bool isTopThere = MoveEdge(top, static_cast<float>(window.up() + 1), immediate);
  const bool isBottomThere = MoveEdge(bottom, static_cast<float>(window.down()), immediate);
  // An edge stays visible while it moves, even if the level ends there.
  top->SetActive(!isTopThere || window.up() < field.up());
  bottom->SetActive(!isBottomThere || window.down() > field.down());
  return isTopThere && isBottomThere;
}

bool DeepLevelEdges::MoveEdge(SceneObject* edge, float row, bool immediate) {
  constexpr float cellsPerSecond = 9;
  const float cell = Project::main->slot_offset;
  const Vector2 target{0, row * cell};
  edge->SetPosition(immediate ? target
                              : MoveTowards(edge->Position(), target, cellsPerSecond * cell * Clock::RealFrameTime()));
  return edge->Position() == target;
}
