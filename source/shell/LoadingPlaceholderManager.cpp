/*
 * Lends placeholders to pictures and takes them back. SetLoading lays one over each picture and
 * files them under a new id; StopLoading with that id hides them and returns them to the free
 * list. Placeholders are copied from the template only when that list is empty.
 */
#include "shell/LoadingPlaceholderManager.h"

#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Rectangle.h"
#include "engine/SceneObject.h"
#include "engine/Vault.h"

template struct Registered<LoadingPlaceholderManager>;

void LoadingPlaceholderManager::Describe(Fields& f) { f("loadingPlaceholderTemplate", loadingPlaceholderTemplate); }

std::string LoadingPlaceholderManager::SetLoading(const std::vector<SceneObject*>& pictures) {
  std::string uid = Vault::RandomId();
  // An empty list of pictures also gets an entry and a valid id.
  std::vector<Ref<SceneObject>>& used = poolMap[uid];
  for (SceneObject* picture : pictures) {
    SceneObject* placeholder = TakePlaceholder();
    placeholder->SetParent(picture->Parent(), SceneObject::Keeping::Local);
    // The placeholder needs the picture's parent first: only among siblings can it be put right
    // after the picture, and the copied anchors refer to that parent.
    placeholder->PutAfter(*picture);
    const Rectangle& from = *picture->Rect();
    Rectangle& to = *placeholder->Rect();
    to.anchorMin = from.anchorMin;
    to.anchorMax = from.anchorMax;
    to.pivot = from.pivot;
    to.anchoredPosition = from.anchoredPosition;
    to.sizeDelta = from.sizeDelta;
    placeholder->SetActive(true);
    used.push_back(placeholder);
  }
  return uid;
}

SceneObject* LoadingPlaceholderManager::TakePlaceholder() {
  if (loadingPlaceholderAvailableList.empty()) {
    // A new copy hangs under the manager and stays inactive until SetLoading has placed it.
    SceneObject* placeholder = loadingPlaceholderTemplate->Copy(object);
    placeholder->SetActive(false);
    return placeholder;
  }
  SceneObject* placeholder = loadingPlaceholderAvailableList.front();
  loadingPlaceholderAvailableList.erase(loadingPlaceholderAvailableList.begin());
  return placeholder;
}

void LoadingPlaceholderManager::StopLoading(const std::string& uid) {
  const auto used = poolMap.find(uid);
  // An unknown id, or one that was stopped before, changes nothing.
  if (used == poolMap.end()) return;
  for (SceneObject* placeholder : used->second) {
    // What was removed together with its row, or is about to be, must not get into the free list.
    if (!placeholder || placeholder->IsDoomed()) continue;
    placeholder->SetActive(false);
    // Back under the manager, so that it doesn't vanish with the row when that is removed later.
    placeholder->SetParent(object, SceneObject::Keeping::Local);
    loadingPlaceholderAvailableList.push_back(placeholder);
  }
  poolMap.erase(used);
}
