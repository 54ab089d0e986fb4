#include "session/FieldAssistant.h"

#include <algorithm>

#include "board/Project.h"
#include "board/Slot.h"
#include "engine/Classes.h"
#include "engine/SortingGroup.h"
#include "foundation/kit/Collections.h"
#include "session/GameStatus.h"
#include "session/SessionInfo.h"

static const Registered<FieldAssistant> registered;

void FieldAssistant::Describe(Fields&) {}
void FieldAssistant::OnFirstFrame() {}

// --- The board

Routine<> FieldAssistant::CreateField() {
  MakeSceneFolder();
  Slot* slotTemplate = Content::GetTemplate<Slot>();
  if (!slotTemplate) throw std::runtime_error("Slot prefab is missing");
  const std::vector<SlotSettings>& slots = SessionInfo::current->design.slots;
  for (const SlotSettings& settings : slots) MakeSlot(settings, slotTemplate);
  Slot::InitializeAll();
  for (const SlotSettings& settings : slots) FillSlot(settings);
  for (ISlotContent* contentTemplate : Content::GetTemplateList<ISlotContent>())
    if (contentTemplate->As<INeedToBeSetup>()) SetUpContents(contentTemplate);
  co_return;
}

void FieldAssistant::MakeSceneFolder() {
  *sceneFolder = SceneObject::Make("SceneFolder");
  sortingGroup = (*sceneFolder)->Add<SortingGroup>();
}

void FieldAssistant::MakeSlot(const SlotSettings& settings, Slot* slotTemplate) {
  Slot* slot = Content::Emit(slotTemplate);
  const auto [x, y] = settings.position;
  slot->object->name = "Slot_" + std::to_string(x) + "x" + std::to_string(y);
  slot->object->SetPosition(Vector2{static_cast<float>(x) + 0.5f, static_cast<float>(y) + 0.5f} *
                            Project::main->slot_offset);
  slot->object->SetParent(*sceneFolder);
  slot->position = settings.position;
  Slot::all->Add(settings.position, slot);
}

void FieldAssistant::FillSlot(const SlotSettings& settings) {
  Slot* slot = Slot::HasSlot(settings.position);
  for (const SlotContent& setting : settings.content)
    if (auto* contentTemplate = Content::GetTemplate<ISlotContent>(setting.name))
      Content::Emit(contentTemplate)->Setup(slot);
  if (slot->chip) slot->chip->SetSorting();
}

// Each content reads its own setting.
void FieldAssistant::SetUpContents(ISlotContent* contentTemplate) {
  for (SlotSettings& settings : SessionInfo::current->design.slots) {
    SlotContent* setting = settings.GetSlotContent(contentTemplate->object->name);
    if (!setting) continue;
    Slot* slot = Slot::HasSlot(settings.position);
    for (ISlotContent* content : slot->Content())
      if (content->EqualContent(contentTemplate)) content->As<INeedToBeSetup>()->OnSetupByContentInfo(slot, *setting);
  }
}

void FieldAssistant::TweenOutSlots() { initialized = true; }

void FieldAssistant::HideField() {
  if (*sceneFolder) (*sceneFolder)->SetActive(false);
}

void FieldAssistant::RemoveField() {
  ILiveContent::KillEverything();
  if (*sceneFolder) (*sceneFolder)->Destroy();
}

// --- New contents

ISlotContent* FieldAssistant::Add(ISlotContent* contentTemplate, Slot* slot, ItemColor color, bool forcePositionInSlot,
                                  bool replaceIfExist, bool disableTarget) {
  CountMadeBomb(contentTemplate->object->name);
  if (!slot) slot = ChooseSlot(contentTemplate);
  if (!slot) return nullptr;

  ISlotContent* old = nullptr;
  if (contentTemplate->As<IChip>())
    old = slot->chip;
  else if (contentTemplate->As<IBlock>())
    old = slot->block;
  if (old && color == ItemColor::Unknown)
    if (const auto* colored = old->As<IColored>()) color = colored->color;
  if (old && replaceIfExist) {
    if (!disableTarget) Project::onSlotContentPrepareToDestroy(old);
    old->Hide();
  }
  return CreateNewContent(contentTemplate, slot, {}, color, forcePositionInSlot);
}

// The power-ups are known by their names.
void FieldAssistant::CountMadeBomb(const std::string& name) {
  static const std::map<std::string, Status> counted{{"HorizontalRocket", Status::generate_drill},
                                                     {"VerticalRocket", Status::generate_drill},
                                                     {"Bomb", Status::generate_bomb},
                                                     {"BatteryBomb", Status::generate_battery}};
  const PlayingMode mode = SessionInfo::current->rule->GetMode();
  const auto made = counted.find(name);
  if (made == counted.end() || mode == PlayingMode::Bonus) return;
  GameStatus::Instance().Add(made->second, 1);
  if (mode != PlayingMode::Gravity) GameStatus::Instance().Add(Status::generate_power_up, 1);
}

Slot* FieldAssistant::ChooseSlot(ISlotContent* contentTemplate) {
  const auto suits = [contentTemplate](const Slot& slot) {
    if (contentTemplate->As<ISlotModifier>())
      return std::none_of(slot.modifiers.begin(), slot.modifiers.end(),
                          [&](ISlotModifier* modifier) { return typeid(*modifier) == typeid(*contentTemplate); });
    return !slot.block && slot.chip && slot.chip->As<IDefaultSlotContent>();
  };
  std::vector<Slot*> candidates;
  for (Slot* slot : *Slot::allActive)
    if (suits(*slot)) candidates.push_back(slot);
  return Utils::GetRandom(candidates);
}

ISlotContent* FieldAssistant::CreateNewContent(ISlotContent* contentTemplate, Slot* slot, Vector2 positionOffset,
                                               ItemColor color, bool forcePositionInSlot) {
  if (!slot) return nullptr;
  ISlotContent* content = Content::Emit(contentTemplate);
  content->Repaint(color);
  const bool comesWithChip = !forcePositionInSlot && slot->chip;
  content->object->SetPosition(comesWithChip ? slot->chip->object->Position()
                                             : slot->object->Position() + positionOffset);
  content->object->SetParent(slot->object);
  content->slot = slot;
  slot->AttachContent(content);
  if (slot->chip) content->SetSorting();
  if (auto* setup = content->As<INeedToBeSetup>()) setup->OnSetup(slot);
  return content;
}
