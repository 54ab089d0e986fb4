#include "shell/windows/WindowControllerEscapeInterceptor.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Operations.h"

static const Registered<WindowControllerEscapeInterceptor> registered;

void WindowControllerEscapeInterceptor::Describe(Fields& f) { f("calls", calls); }
void WindowControllerEscapeInterceptor::OnEscapePressed() const { Operations::CallFrom(*object, calls); }
