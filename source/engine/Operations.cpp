/*
 * Finds an operation by running the component's Describe with a Finder, which ignores fields and
 * remembers the operation of the wanted name. Call cuts the name and the text out of the call, and
 * CallFrom tries component after component up the tree until one has it.
 */
#include "engine/Operations.h"

#include "engine/Fields.h"
#include "engine/SceneObject.h"

namespace {

class Finder final : public Fields {
 public:
  explicit Finder(std::string_view wanted) : wanted(wanted) {}

  void* self = nullptr;
  void (*operation)(void*, std::string_view) = nullptr;

 protected:
  void Field(const char*, const Type&, void*) override {}
  void Operation(const char* name, void* of, void (*call)(void*, std::string_view)) override {
    if (name != wanted) return;
    self = of;
    operation = call;
  }

 private:
  std::string_view wanted;
};

}  // namespace

bool Operations::Call(Component& component, std::string_view call) {
  const std::size_t bracket = call.find('(');
  // Without a bracket the position is npos, and the name is the whole text.
  Finder finder(call.substr(0, bracket));
  component.Describe(finder);
  if (!finder.operation) return false;
  const std::string_view rest = bracket == std::string_view::npos ? "" : call.substr(bracket + 1);
  // Cut at the last closing bracket, so "say(a(b))" passes "a(b)". Without a closing one the whole
  // rest is passed, and "close" alone passes an empty text.
  finder.operation(finder.self, rest.substr(0, rest.rfind(')')));
  return true;
}

bool Operations::CallFrom(SceneObject& object, std::string_view call) {
  for (SceneObject* above = &object; above; above = above->Parent())
    for (Component* component : std::vector(above->Components()))
      if (Call(*component, call)) return true;
  return false;
}
