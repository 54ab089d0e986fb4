/*
 * Brings log messages from any thread to the main thread and raises the event there.
 */
#include "developer/GlobalLogHandler.h"

#include "engine/Classes.h"
#include "engine/MainThread.h"
#include "engine/RunState.h"

template struct Registered<GlobalLogHandler>;

static RunState<Ref<GlobalLogHandler>> handler;
// One flag for each thread: while the listeners run, what other threads write still gets through.
static thread_local bool isTelling = false;

void GlobalLogHandler::OnEnable() {
  *handler = this;
  listener = Log::AddListener([](Log::Level level, std::string_view message) {
    if (isTelling || level == Log::Level::Debug) return;
    // The text is copied, because the view needn't outlive this call.
    MainThread::Post([level, message = std::string(message)] { Tell(level, message); });
  });
}

void GlobalLogHandler::OnDisable() { Log::RemoveListener(listener); }

void GlobalLogHandler::Tell(Log::Level level, const std::string& message) {
  // The component may have gone between the post and this call.
  if (!*handler) return;
  isTelling = true;
  (*handler)->logged(level, message);
  isTelling = false;
}
