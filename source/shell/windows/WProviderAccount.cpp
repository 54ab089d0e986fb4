#include "shell/windows/WProviderAccount.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rows.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/TextInput.h"

template struct Registered<WProviderAccount>;

namespace {
struct LocalAccount {
  std::string_view name;
  const char* face;
};
constexpr std::array accounts{LocalAccount{"Mira", "animal1_face"}, LocalAccount{"Theo", "animal5_face"},
                              LocalAccount{"Juna", "animal9_face"}};
}  // namespace

bool WProviderAccount::Knows(std::string_view account) {
  return std::ranges::any_of(accounts, [&](const LocalAccount& known) { return known.name == account; });
}

const Sprite* WProviderAccount::PictureOf(std::string_view account) {
  const auto known = std::ranges::find(accounts, account, &LocalAccount::name);
  return known == accounts.end() ? nullptr : Sprite::Find(known->face);
}

void WProviderAccount::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("accountButton", accountButton)("password", password);
}

void WProviderAccount::InitWithData(const std::any& data) {
  const auto& wish = std::any_cast<const WProviderAccountData&>(data);
  onDone = wish.onDone;
  password->object->SetActive(wish.asksPassword);
  FillRows(*accountButton->object, accounts, [this](SceneObject& row, const LocalAccount& account) {
    row.name = account.name;
    row.GetBelow<Text>()->SetText(account.name);
    row.FindBelow("Picture")->Get<Image>()->sprite = PictureOf(account.name);
    row.Get<Button>()->clicked.Add(this, [this, name = std::string(account.name)] { Choose(name); });
  });
}

void WProviderAccount::Choose(const std::string& account) {
  // The empty field says how long it has to be.
  constexpr std::size_t shortest = 8;
  if (password->object->IsActive() && password->Value().size() < shortest) return password->SetValue({});
  Answer(account);
  CloseWindow();
}

// Once, however the window goes.
void WProviderAccount::Answer(const std::string& account) { std::exchange(onDone, {})(account, password->Value()); }
