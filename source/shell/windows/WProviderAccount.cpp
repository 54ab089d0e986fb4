/*
 * Lets the player pick one of three fixed accounts or, where a password is asked, type a name, and
 * hands name and password to onDone. A typed name passes from ChooseOwn through Spell to Choose,
 * while a pressed row goes to Choose directly. Spell sets the one valid form of a name, and Knows
 * and PictureOf rely on it. A window closed without a choice answers with an empty name.
 */
#include "shell/windows/WProviderAccount.h"

#include <algorithm>
#include <array>
#include <utility>

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/RunState.h"
#include "engine/SceneObject.h"
#include "engine/Sprite.h"
#include "engine/Text.h"
#include "engine/TextInput.h"
#include "engine/Tween.h"
#include "foundation/Outside.h"

template struct Registered<WProviderAccount>;

namespace {
struct LocalAccount {
  std::string_view name;
  const char* face;
};
// These names must already have the form that Spell returns, else PictureOf finds no face for
// their rows.
constexpr std::array accounts{LocalAccount{"Mira", "animal1_face"}, LocalAccount{"Theo", "animal5_face"},
                              LocalAccount{"Juna", "animal9_face"}};

// Typed last: who mistyped the password finds it there again.
RunState<std::string> lastName;

// Letters from A to Z, and those with a mark above them, whose second byte tells capitals.
char InCase(char letter, char before, bool isCapital) {
  const auto code = static_cast<unsigned char>(letter);
  // Small and capital letters differ in the bit 0x20: 'm' is 0x6D and 'M' is 0x4D. The same holds
  // for the second byte of marked letters, 0xA9 for é and 0x89 for É.
  const unsigned char small = code | 0x20, capital = code & ~0x20;
  // The range leaves out 0x9F, as ß and ÿ have no such partner here; 0x97 and 0xB7 are the signs ×
  // and ÷ and stay as they are.
  const bool isPlain = small >= 'a' && small <= 'z', isMarked = before == '\xC3' && capital >= 0x80 && capital < 0x9F;
  return isPlain || (isMarked && capital != 0x97) ? static_cast<char>(isCapital ? capital : small) : letter;
}
}  // namespace

// The cloud keeps names in paths, so they have no slash.
std::string WProviderAccount::Spell(std::string_view typed) {
  constexpr std::size_t shortest = 2, longest = 80;  // twenty letters of any alphabet
  std::string name(types::Trim(typed));
  const auto areBlanks = [](char one, char next) { return one == ' ' && next == ' '; };
  // Keeps the first blank of a run, so that "Ann  Lee" and "Ann Lee" are one name.
  name.erase(std::ranges::unique(name, areBlanks).begin(), name.end());
  if (name.size() < shortest || name.size() > longest || name.find('/') != name.npos) return {};
  char before = 0;
  bool isFirst = true;
  // Goes byte by byte. A lead byte of UTF-8 hands isFirst on to the byte after it, which carries
  // the case: "éVA-lee" becomes "Éva-Lee".
  for (char& byte : name) {
    const bool isLead = (byte & 0xC0) == 0xC0;
    byte = InCase(byte, before, isFirst);
    before = byte;
    isFirst = (isFirst && isLead) || byte == ' ' || byte == '-';
  }
  return name;
}

// A name is known if spelling it again changes nothing: "Mira" is, "mira" isn't. The check for
// empty is needed because Spell returns an empty text for an empty one, which would match.
bool WProviderAccount::Knows(std::string_view account) { return !account.empty() && Spell(account) == account; }

const Sprite* WProviderAccount::PictureOf(std::string_view account) {
  constexpr std::size_t faces = 13;
  if (!Knows(account)) return nullptr;
  const auto known = std::ranges::find(accounts, account, &LocalAccount::name);
  if (known != accounts.end()) return Sprite::Find(known->face);
  std::size_t sum = 0;
  // The same name leads to the same face each time. "Al" gives 65 * 31 + 108 = 2123, the remainder
  // by 13 is 4, so the face is animal5_face. Overflow just wraps, as the sum is unsigned.
  for (const char letter : account) sum = sum * 31 + static_cast<unsigned char>(letter);
  return Sprite::Find("animal" + std::to_string(1 + sum % faces) + "_face");
}

void WProviderAccount::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("info", info)("accountButton", accountButton)("ownAccount", ownAccount)("name", name)("password", password);
  f.Operation<&WProviderAccount::ChooseOwn>("ChooseOwn", this);
}

void WProviderAccount::InitWithData(const std::any& data) {
  const auto& wish = std::any_cast<const WProviderAccountData&>(data);
  onDone = wish.onDone;
  ownAccount->SetActive(wish.asksPassword);
  // Confirming either field does the same, so a name without a password ends in the request for
  // one.
  for (TextInput* input : {name.Get(), password.Get()}) input->confirmed.Add(this, &WProviderAccount::ChooseOwn);
  if (wish.asksPassword) {
    name->SetValue(*lastName);
    (lastName->empty() ? name : password)->Focus();
    object->Rect()->SetSize({960, 970});
    accountButton->object->Parent()->Rect()->anchoredPosition.y -= 46;
  }
  FillRows(*accountButton->object, accounts, [this](SceneObject& row, const LocalAccount& account) {
    row.name = account.name;
    row.GetBelow<Text>()->SetText(account.name);
    row.FindBelow("Picture")->Get<Image>()->sprite = PictureOf(account.name);
    row.Get<Button>()->clicked.Add(this, [this, name = std::string(account.name)] { Choose(name); });
  });
}

void WProviderAccount::ChooseOwn() {
  const std::string account = Spell(name->Value());
  if (!account.empty()) return Choose(account);
  AskFor(*name, "account_name_needed", "Type a name of 2 letters or more, without a slash.");
}

void WProviderAccount::Choose(const std::string& account) {
  constexpr std::size_t shortest = 8;
  // Applies to the three fixed accounts as well, as long as the fields for an own account are
  // shown.
  if (ownAccount->IsActive() && password->Value().size() < shortest) {
    name->SetValue(account);  // one of the three goes on with "Sign in", too
    return AskFor(*password, "password_needed", "Type a password of 8 letters or more.");
  }
  *lastName = account;
  // Must come before CloseWindow: OnWindowClosed answers with an empty name, and whichever answer
  // comes first takes onDone away.
  Answer(account);
  CloseWindow();
}

void WProviderAccount::AskFor(TextInput& lacking, const char* key, const char* message) {
  SetText(*info, outside->translate(key, message));
  PunchRotation(info->object, 2, 0.4f, 4).RealTime();
  lacking.Focus();
}

// Once, however the window goes.
void WProviderAccount::Answer(const std::string& account) { std::exchange(onDone, {})(account, password->Value()); }
