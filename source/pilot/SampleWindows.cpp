/*
 * Registers a component that initialises Core when it is created and offers Open as an operation,
 * which hands the name on to Sample.
 */
#include "pilot/SampleWindows.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "pilot/Sample.h"
#include "shell/Core.h"

template struct Registered<SampleWindows>;

void SampleWindows::Describe(Fields& f) { f.Operation<&SampleWindows::Open>("Open", this); }

void SampleWindows::OnCreate() { Core::Instance()->Init(); }

void SampleWindows::Open(std::string_view name) { Sample::Open(name); }
