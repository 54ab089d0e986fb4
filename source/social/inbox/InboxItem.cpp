/*
 * Fills one row of the inbox from a group of mails and reports taps to the window around it.
 * Show() stores the group's index, picks buttons and icon by the type of its mails, and fills
 * faces and texts. ShowBody() needs that index, as it looks the mail up in the manager's list
 * again, so Show() must come first and has to run anew when the list changes. The handlers pass
 * the same index on to WInbox, which decides what happens.
 */
#include "social/inbox/InboxItem.h"

#include <algorithm>

#include "backend/cloud/Claims.h"
#include "engine/Button.h"
#include "engine/CanvasGroup.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/Rectangle.h"
#include "engine/Rows.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/DataTexts.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "foundation/Utilities.h"
#include "shell/Core.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/RewardView.h"
#include "social/friends/FriendsManager.h"
#include "social/friends/SocialProfilePicture.h"
#include "social/inbox/Presents.h"
#include "social/inbox/WInbox.h"

template struct Registered<InboxItem>;

namespace {

// A text of the game, or else the one that came, with the player's name where it's wanted.
std::string TextOf(const std::string& key, const std::string& otherwise) {
  // The name is put in after the lookup, so "[player]" works in the game's own texts as well as in
  // those that came with the mail.
  return Utilities::Replace(outside->translate(key, otherwise), "[player]",
                            Utilities::TryFixArabicText(SaveManager::publicData().playerName));
}

void Write(Text& line, const std::string& text) {
  line.SetText(text);
  // In an Arabic game other names stand at the right, too; in others Arabic ones stay at the left.
  if (Utilities::IsCurrentLanguageArabic()) Utilities::CheckArabicMultiline(&line, true);
}

}  // namespace

void InboxItem::Describe(Fields& f) {
  f("faces", faces)("sender", sender)("title", title)("readButton", readButton)("receiveButton", receiveButton);
  f("sendButton", sendButton)("readIcon", readIcon)("arrow", arrow)("body", body)("prize", prize);
  f("acceptButton", acceptButton)("message", message);
  f.Operation<&InboxItem::Act>("Act", this);
  f.Operation<&InboxItem::Open>("Open", this);
  f.Operation<&InboxItem::Accept>("Accept", this);
}

// An open letter takes 530, and so does a present without words, since ShowBody() hides its
// message. Only a present with a message needs 805, for the words and the rewards together.
float InboxItem::HeightOf(const Mail& mail, bool isOpen) {
  if (!isOpen) return 235;
  return mail.type == MailType::GIFT && !mail.message.empty() ? 805 : 530;
}

void InboxItem::Show(const std::vector<Mail>& group, int newIndex) {
  index = newIndex;
  // The first mail speaks for the whole group, as UpdateList() puts only mails of one type
  // together. The group must not be empty.
  const MailType type = group.front().type;
  const bool isLetter = type == MailType::MESSAGE || type == MailType::GIFT;
  readButton->SetActive(isLetter);
  receiveButton->SetActive(type == MailType::SEND_LIVES);
  sendButton->SetActive(type == MailType::ASK_LIVES);
  // The manager holds this flag, not the row, so a row that is built while an answer is under way
  // is locked, too.
  sendButton->Get<Button>()->SetInteractable(!Mails().isAnswering);
  arrow->SetActive(isLetter);
  readIcon->sprite = Core::Instance()->PictureOf(type == MailType::GIFT ? "accept_gift_icon" : "message_icon");
  ShowFaces(group);
  ShowTexts(group);
}

// Friends have faces; what comes from nobody comes from Vadiz.
void InboxItem::ShowFaces(const std::vector<Mail>& group) {
  const FriendsManager& friends = Friends();
  const std::vector<SceneObject*>& places = faces->Children();
  for (std::size_t i = 0; i < places.size(); ++i) {
    // With three places and five senders the first three are shown; with one sender the other two
    // places are hidden.
    places[i]->SetActive(i < group.size());
    if (i >= group.size()) continue;
    auto* face = places[i]->Get<SocialProfilePicture>();
    if (friends.HasFriend(group[i].senderID)) {
      const Friend& who = friends.GetFriend(group[i].senderID);
      face->UpdateProfileIcon(who.profileFaceName, who.facebookId);
    } else {
      face->UpdateProfileIcon(group[i].senderID.empty() ? "vadiz_dp" : "", "");
    }
  }
}

// Names of others stand in a text of their own, which shows them as they were typed.
void InboxItem::ShowTexts(const std::vector<Mail>& group) {
  const Mail& mail = group.front();
  // The texts begin behind the last face. One sender gives 166 + 56 = 222 and leaves a width of
  // 638; five senders with three places give 334 and 526, as faces without a place take no room.
  const float beside = 166 + 56 * static_cast<float>(std::min(group.size(), faces->Children().size()));
  for (Text* line : {sender.Get(), title.Get()}) {
    Rectangle& place = *line->object->Rect();
    // In Arabic the row is mirrored, so the same distance counts from the other side.
    place.anchoredPosition.x = Utilities::IsCurrentLanguageArabic() ? -beside : beside;
    place.SetSize({860 - beside, place.Size().y});
  }
  if (mail.type == MailType::MESSAGE || mail.type == MailType::GIFT) {
    // The sender's name in title case serves as the key. If the game has no text for it, the name
    // stays as it came.
    Write(*sender, TextOf(Utilities::ToTitleCase(mail.sender), mail.sender));
    Write(*title, TextOf(mail.titleLocalizeKey, mail.title));
    return;
  }
  const bool isGiven = mail.type == MailType::SEND_LIVES;
  Write(*sender, Utilities::TryFixArabicText(mail.sender));
  if (group.size() == 1)
    return Write(*title, isGiven ? outside->translate("sent_you_a_life", "Sent you a life")
                                 : outside->translate("asked_for_a_life", "Asked for a life"));
  // For five senders the first stands by name in the line above, this one says "and 4 more", and
  // the deed follows below it in colour.
  const std::string others =
      Utilities::Replace(outside->translate("and_others", "and {0} more"), "{0}", std::to_string(group.size() - 1));
  const std::string deed = isGiven ? outside->translate("sent_you_lives", "Sent you lives")
                                   : outside->translate("asked_for_lives", "Asked for lives");
  Write(*title, others + "\n<color=#A04000>" + deed + "</color>");
}

void InboxItem::ShowBody(bool isOpen) {
  body->SetActive(isOpen);
  arrow->SetLocalRotation(isOpen ? 90 : -90);
  readButton->GetBelow<Text>()->SetText(isOpen ? outside->translate("unread", "Close")
                                               : outside->translate("read", "Read"));
  // Reads the mail afresh, so that a readStatus set since Show() counts. If the list has become
  // too short for the index, at() throws.
  const Mail& mail = Mails().Mails.at(static_cast<std::size_t>(index)).front();
  // Only a message fades once it's read, and only while it's closed. Presents and hearts keep
  // their full colour.
  const bool isDone = !isOpen && mail.type == MailType::MESSAGE && mail.readStatus;
  for (Text* line : {sender.Get(), title.Get()}) line->color.a = isDone ? 0.5f : 1;
  faces->Get<CanvasGroup>()->alpha = isDone ? 0.5f : 1;
  if (!isOpen) return;
  const bool isPresent = mail.type == MailType::GIFT;
  message->object->SetActive(!isPresent || !mail.message.empty());
  Write(*message, TextOf(mail.messageLocalizeKey, mail.message));
  acceptButton->SetActive(isPresent);
  // The mark is the one under which Presents::Take() claims this mail, so the button stays locked
  // while that claim waits, even in a row that was built later.
  acceptButton->Get<Button>()->SetInteractable(!Claims::IsAwaited(Presents::MarkOf(mail)));
  // Asks with the mail's id, so that a present drawn by chance shows the same rewards that
  // PayMail() gives in this run.
  FillRows(*prize, isPresent ? Presents::RewardsOf(mail.id, mail.items) : std::vector<RegularData>(), RewardView::Fill);
}

void InboxItem::Act() { object->GetAbove<WInbox>()->OnItemClicked(index); }
// A letter opens wherever it's tapped.
void InboxItem::Open() {
  // The readButton is active for letters and presents alone, so a tap on a row of hearts does
  // nothing here.
  if (readButton->IsActive()) Act();
}
void InboxItem::Accept() { object->GetAbove<WInbox>()->AcceptGift(index); }
