/*
 * Lets the player choose one of three fixed accounts and hands its name to whoever opened the
 * window. The table of accounts also serves the static questions, whether a name is known and
 * which picture belongs to it.
 */
#include "backend/auth/WProviderAccount.h"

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

static const Registered<WProviderAccount> registered;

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
  f("accountButton", accountButton);
}

// The data has to hold a WProviderAccountData, else the cast throws. Its callback is stored before
// the rows are made, since their buttons answer through it.
void WProviderAccount::InitWithData(const std::any& data) {
  onDone = std::any_cast<const WProviderAccountData&>(data).onDone;
  FillRows(*accountButton->object, accounts, [this](SceneObject& row, const LocalAccount& account) {
    row.name = account.name;
    row.GetBelow<Text>()->SetText(account.name);
    row.FindBelow("Picture")->Get<Image>()->sprite = PictureOf(account.name);
    row.Get<Button>()->clicked.Add(this, [this, name = std::string(account.name)] {
      // Answering takes the callback out of onDone, so it has to come before closing: a later
      // Answer no longer reaches whoever asked.
      Answer(name);
      CloseWindow();
    });
  });
}

// Once, however the window goes.
void WProviderAccount::Answer(const std::string& account) { std::exchange(onDone, {})(account); }
