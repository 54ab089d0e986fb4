#include "session/FieldEvents.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/SceneObject.h"
#include "engine/Templates.h"
#include "shell/Feature.h"

static const Registered<FieldEvents> registered;

void FieldEvents::Describe(Fields& f) { f("counters", counters)("prizes", prizes); }

SceneObject* FieldEvents::AddCounter(std::string_view path) const { return Templates::Make(path, counters); }
SceneObject* FieldEvents::AddPrize(std::string_view path) const { return Templates::Make(path, prizes); }

// Another level in the same scene begins with none.
void FieldEvents::SetUpWidgets() const {
  for (SceneObject* counter : counters->Children()) counter->Destroy();
  Feature::Tell(&Feature::Moments::onFieldMade);
}
