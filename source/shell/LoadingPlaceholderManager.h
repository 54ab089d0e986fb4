#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/Component.h"

// Lays placeholders over pictures while they load, and uses them again and again. They may be removed
// together with the list row that they lie on.
class LoadingPlaceholderManager final : public Component {
 public:
  void Describe(Fields& f) override;

  // Covers each of these interface objects. Gives the id to stop it by.
  std::string SetLoading(const std::vector<SceneObject*>& pictures);
  void StopLoading(const std::string& uid);

  Ref<SceneObject> loadingPlaceholderTemplate;

 private:
  SceneObject* TakePlaceholder();

  std::vector<Ref<SceneObject>> loadingPlaceholderAvailableList;
  std::map<std::string, std::vector<Ref<SceneObject>>> poolMap;  // those in use, by id
};
