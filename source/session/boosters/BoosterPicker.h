#pragma once

#include <map>
#include <string>
#include <vector>

#include "board/BoosterData.h"
#include "engine/Component.h"
#include "engine/Tween.h"

// The boosters that a level can begin with, to pick from. A tap picks one, another drops it; what is free
// for a time is always picked.
class BoosterPicker final : public Component {
 public:
  void Describe(Fields& f) override;

  // Shows one item each; these are picked already.
  void Begin(std::vector<BoosterDataRow> picked = {});
  void UpdateView();
  // What is said over them: the question, or that the player gets the first one later.
  std::string Invitation(const std::string& question) const;
  // Has the next level begin with the picked ones. They are paid with the try (LevelKind.h).
  void TakeAlong() const;

  Ref<SceneObject> boosterItemTemplate;

 private:
  struct Item {
    const BoosterDataRow* row;
    Ref<SceneObject> object;
    bool isInfinite = false;
  };

  void AddItem(const BoosterDataRow& row);
  void Show(const Item& item) const;
  // One that is lent earlier comes along all the same.
  bool IsLocked(const BoosterDataRow& row) const;
  bool IsPicked(const BoosterDataRow& row) const;
  void Drop(const BoosterDataRow& row);

  void BoosterClick(std::size_t index);
  static void ExplainLock(const Item& item);
  void OfferMore(const BoosterDataRow& row);

  void UpdateCooldown();

  std::vector<Item> items;
  std::vector<BoosterDataRow> selectedBoosters;  // in the order of picking
  Tween cooldown;
};
