#pragma once

#include <map>
#include <stdexcept>
#include <string>
#include <string_view>
#include <vector>

#include "foundation/kit/ComponentAssistant.h"
#include "foundation/kit/ILiveContent.h"

// The board's templates: chips, blockers, bombs, effects, goals, counters. A scene lists them in
// order in a plain text, one template path a line; code finds them by name, component or condition
// and makes copies. Without a registry in the scene, every look-up finds nothing.
//   Content::Emit<IChip>("SimpleChip")                  a live copy
//   Content::Emit(chip)                                 another one like this chip
//   Content::GetTemplate<ILevelGoal>("ColorGoal")       the template itself, to be asked
class Content final : public ComponentAssistant<Content> {
 public:
  struct Item {
    Ref<SceneObject> item;
    std::string path;  // where the template is found when there is no object yet

    void Describe(Fields& f);
  };

  void Describe(Fields& f) override;
  void OnCreate() override;

  // Finds the templates. Runs by itself before the first look-up; throws when two share a name.
  void Initialize();
  bool IsInitialized() const { return initialized; }

  // --- Templates
  static SceneObject* GetTemplate(std::string_view key);
  template <class T>
  static T* GetTemplate(std::string_view key) {
    const SceneObject* found = GetTemplate(key);
    return found ? found->Get<T>() : nullptr;
  }
  // The first in order that has such a component, and for which the condition on it holds.
  template <class T, class Condition = std::nullptr_t>
    requires(!std::is_convertible_v<Condition, std::string_view> || std::is_null_pointer_v<Condition>)
  static T* GetTemplate(const Condition& condition = nullptr) {
    for (const Item& item : Items())
      if (T* found = Fitting<T>(item, condition)) return found;
    return nullptr;
  }
  template <class T, class Condition = std::nullptr_t>
  static std::vector<T*> GetTemplateList(const Condition& condition = nullptr) {
    std::vector<T*> list;
    for (const Item& item : Items())
      if (T* found = Fitting<T>(item, condition)) list.push_back(found);
    return list;
  }

  // --- Plain copies, for counters and other things that are not part of the board's life. None
  // when there is no such template.
  static SceneObject* GetItem(std::string_view key);
  template <class T>
  static T* GetItem(std::string_view key) {
    const SceneObject* copy = GetItem(key);
    return copy ? copy->Get<T>() : nullptr;
  }
  template <class T>
  static T* GetItem() {
    const T* found = GetTemplate<T>();
    return found ? GetItem<T>(found->object->name) : nullptr;
  }

  // --- Live copies, named as their template. They have no parent yet, and Initialize has run.
  // Throws when there is no such template.
  template <class T = ILiveContent>
  static T* Emit(std::string_view name) {
    if (!main) return nullptr;
    T* original = GetTemplate<T>(name);
    if (!original)
      throw std::invalid_argument("This is a wrong name. Content manager dosn't contain anything like this.");
    return Emit(original);
  }
  // By a template or one of its copies; with none, the first template that is a T.
  template <class T>
    requires std::is_class_v<T>
  static T* Emit(T* reference) {
    if (!main) return nullptr;
    if (!reference) reference = GetTemplate<T>();
    return MakeLive(OriginalOf(dynamic_cast<const Component*>(reference)))->template Get<T>();
  }
  template <class T>
  static T* Emit(const Ref<T>& reference) {
    return Emit(reference.Get());
  }

  std::string list;  // resource path of the text that names the templates
  std::vector<Item> cItems;
  std::vector<std::string> SDSymbols;  // what this build has; see SDSMask

 private:
  static const std::vector<Item>& Items();
  static SceneObject* OriginalOf(const Component* reference);
  static SceneObject* MakeLive(SceneObject* original);

  template <class T, class Condition>
  static T* Fitting(const Item& item, const Condition& condition) {
    T* found = item.item->Get<T>();
    if constexpr (!std::is_null_pointer_v<Condition>)
      if (found && !std::invoke(condition, found)) return nullptr;
    return found;
  }

  void ReadList();

  std::map<std::string, Ref<SceneObject>, std::less<>> content;
  bool initialized = false;
};
