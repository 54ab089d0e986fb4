/*
 * Shows log lines and developers' buttons as rows, sorted into categories that can be switched on
 * and off. Log and AddDelegate reach the panel through `main` and do nothing while there is none;
 * the game's own log comes in by the handler that OnCreate listens to. Rows are kept by key, so
 * writing to a known key changes its text instead of adding a row. Whatever changes rows,
 * categories or the lock ends in Refresh, which alone decides what is visible.
 */
#include "developer/DebugPanel.h"

#include "developer/GlobalLogHandler.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Text.h"
#include "shell/Core.h"

// Instantiating the template by hand brings its static members into being, even if nothing else
// uses them.
template struct Registered<DebugPanel>;

namespace {

Color ColorOf(const std::string& category) {
  if (category == "System") return {0.4f, 1, 0.6f, 1};
  if (category == "Warning") return {0.9f, 0.9f, 0.4f, 1};
  if (category == "Error") return {1, 0.4f, 0.4f, 1};
  return {1, 1, 1, 1};
}

// These names must match those in ColorOf; "Log" isn't among them and so stays white.
constexpr const char* CategoryOf(Log::Level level) {
  return level == Log::Level::Error ? "Error" : level == Log::Level::Warning ? "Warning" : "Log";
}

}  // namespace

// The operations are found by these strings, so renaming a method must leave its string alone.
void DebugPanel::Describe(Fields& f) {
  f("textItemTemplate", textItemTemplate)("buttonItemTemplate", buttonItemTemplate);
  f("categoryItemTemplate", categoryItemTemplate)("controlPanel", controlPanel)("unlockPanel", unlockPanel);
  f("deflogButton", deflogButton)("group", group)("lockOnStart", lockOnStart);
  f.Operation<&DebugPanel::Clear>("Clear", this).Operation<&DebugPanel::Close>("Close", this);
  f.Operation<&DebugPanel::ToggleDefaultLog>("ToggleDefaultLog", this);
  f.Operation<&DebugPanel::OnButtonClick>("OnButtonClick", this);
}

void DebugPanel::OnCreate() {
  SetLocked(lockOnStart);
  Core::Instance()->object->GetOrAdd<GlobalLogHandler>()->logged.Add(
      this, [this](Log::Level level, const std::string& message) {
        // The message is its own key, so one that repeats takes a single row. That row keeps the
        // category it first came with.
        if (!ignoreDefLog) Set(message, CategoryOf(level), message);
      });
}

void DebugPanel::OnButtonClick(std::string_view name) {
  if (name == "lock" || name == "unlock") SetLocked(name == "lock");
  if (name == "show_all" || name == "hide_all") ShowAll(name == "show_all");
}

void DebugPanel::Close() { object->SetActive(false); }

// --- Rows

void DebugPanel::Log(const std::string& name, const std::string& category, const std::string& text) {
  // The category is part of the key, so one name can have a row in each of several categories.
  // "fps" in "System" becomes "fps_System", and its next value replaces the last.
  if (main) main->Set(name + "_" + category, category, name + ": " + text);
}

void DebugPanel::AddDelegate(const std::string& name, std::function<void()> action) {
  if (!main) return;
  SceneObject& button = *main->AddRow(name, delegatesCategory, *main->buttonItemTemplate).object;
  button.name = name;
  button.GetBelow<Text>()->SetText(name);
  button.Get<Button>()->clicked.Add(main.Get(), std::move(action));
}

void DebugPanel::Set(const std::string& key, const std::string& category, const std::string& text) {
  const auto known = rows.find(key);
  Row& row = known == rows.end() ? AddRow(key, category, *textItemTemplate) : known->second;
  row.object->Get<Text>()->SetText(text);
}

DebugPanel::Row& DebugPanel::AddRow(const std::string& key, const std::string& category, SceneObject& model) {
  // Has to come before Refresh, which looks up the category of each row and needs its button.
  AddCategory(category);
  Row& row = rows[key] = {category, CopyRow(model)};
  // Only a text on the row's own object is coloured; a button with its text further below keeps
  // the model's colour.
  if (auto* text = row.object->Get<Text>()) text->color = ColorOf(category);
  Refresh();
  return row;
}

// The developers' buttons stay, since nobody would add them again. Categories stay too, with their
// choice of shown or hidden.
void DebugPanel::Clear() {
  std::erase_if(rows, [](const auto& entry) {
    const Row& row = entry.second;
    if (row.category == delegatesCategory) return false;
    row.object->Destroy();
    return true;
  });
}

// --- Categories

void DebugPanel::AddCategory(const std::string& name) {
  const auto [category, isNew] = categories.try_emplace(name);
  if (!isNew) return;
  category->second.isShown = name == delegatesCategory;  // the log covers the level only when it's asked for
  SceneObject* button = CopyRow(*categoryItemTemplate);
  button->GetBelow<Text>()->SetText(name);
  button->SetActive(true);
  // Looks the category up by name at each click instead of holding on to a reference.
  button->Get<Button>()->clicked.Add(this, [this, name] {
    categories[name].isShown ^= true;
    Refresh();
  });
  category->second.button = button;
}

void DebugPanel::ShowAll(bool isShown) {
  for (auto& [name, category] : categories) category.isShown = isShown;
  Refresh();
}

void DebugPanel::Refresh() {
  for (const auto& [name, category] : categories) {
    Color color = ColorOf(name);
    color.a = category.isShown ? 1 : 0.5f;
    category.button->Get<Image>()->color = color;
  }
  // While locked, the developers' buttons are hidden even if their category is shown, but the log
  // stays in view.
  for (const auto& [key, row] : rows)
    row.object->SetActive(categories[row.category].isShown && !(locked && row.category == delegatesCategory));
}

// Locked, the panel is half transparent and lets touches through to the game, so the log can be
// read while playing.
void DebugPanel::SetLocked(bool isLocked) {
  locked = isLocked;
  controlPanel->SetActive(!locked);
  unlockPanel->SetActive(locked);
  group->alpha = locked ? 0.5f : 1;
  group->blocksTouches = !locked;
  Refresh();
}

// Green means that the game's log is being ignored. Rows already there stay, and what comes
// through Log is still shown.
void DebugPanel::ToggleDefaultLog() {
  ignoreDefLog = !ignoreDefLog;
  deflogButton->color = ignoreDefLog ? Color{0.4f, 1, 0.4f, 1} : Color{1, 1, 1, 1};
}
