/*
 * Hands an Escape press that the window manager took for this window to the operations named in
 * calls, starting from its object.
 */
#include "shell/windows/WindowControllerEscapeInterceptor.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Operations.h"

template struct Registered<WindowControllerEscapeInterceptor>;

void WindowControllerEscapeInterceptor::Describe(Fields& f) { f("calls", calls); }
void WindowControllerEscapeInterceptor::OnEscapePressed() const { Operations::CallFrom(*object, calls); }
