/*
 * Draws the groups of mails that the mail manager holds as rows of a recycled list, and acts on
 * taps on them. ShowList alone rebuilds the rows: on the first frame, when MailListChanged is
 * called and once awaited mails have come. Rows know their group only by index, which may shift
 * with any change, so handlers copy the group or mail before they change something. Which mails
 * are open is kept by id instead and outlasts such shifts. A tap is sorted by the type of the
 * group's first mail: requests are answered, hearts taken, and whatever else there is unfolds in
 * its place.
 */
#include "social/inbox/WInbox.h"

#include <algorithm>

#include "backend/cloud/BackendManager.h"
#include "economy/lives/LifeManager.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/Image.h"
#include "engine/RecycledList.h"
#include "engine/SceneObject.h"
#include "engine/ScrollView.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "foundation/SaveManager.h"
#include "services/WrapperClass.h"
#include "shell/Settings.h"
#include "shell/TooltipManager.h"
#include "shell/windows/WInfo.h"
#include "shell/windows/WindowManager.h"
#include "social/friends/FriendsManager.h"
#include "social/inbox/InboxItem.h"
#include "social/inbox/Presents.h"
#include "vaza/home/DecorSceneController.h"
#include "vaza/home/HomeButton.h"

template struct Registered<WInbox>;

namespace {

const MailManager::Group& GroupAt(int index) { return Mails().Mails.at(static_cast<std::size_t>(index)); }

// Without unread mails the badge's text is empty and not "0"; three of them give "3".
const HomeButton button({.name = "Inbox",
                         .place = HomeButton::Below,
                         .order = 30,
                         .icon = "friends",
                         .isWanted = [] { return Settings::Get().targetPlatform != TargetPlatform::Amazon; },
                         .label = [] { return outside->translate("inbox", "Inbox"); },
                         .badge =
                             [] {
                               const int unread = Mails().UnreadCount();
                               return unread > 0 ? std::to_string(unread) : "";
                             },
                         .window = "Decor/WInbox",
                         .pressedAs = "mail"});

}  // namespace

void WInbox::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("list", list)("empty", empty)("spinner", spinner)("heart", heart);
}

// Listens before it draws, so that no change falls between the two.
void WInbox::OnFirstFrame() {
  Mails().MailListChanged.Add(this, &WInbox::ShowList);
  ShowList();
  if (Mails().AreMailsAwaited()) StartRoutine(AwaitMails());
}

Routine<> WInbox::AwaitMails() {
  // The end of the wait needs a redraw even if no mail came: the spinner then has to give way to
  // the text for an empty inbox.
  co_await While([] { return Mails().AreMailsAwaited(); });
  ShowList();
}

// What is open stays open, also when mails come or go meanwhile.
void WInbox::ShowList() {
  // A row that still grows would go on setting the height of its index, which may belong to
  // another mail after the rebuild.
  growing.Kill();
  const bool isEmpty = Mails().Count() == 0, isAwaited = Mails().AreMailsAwaited();
  empty->object->SetActive(isEmpty && !isAwaited);
  spinner->SetActive(isEmpty && isAwaited);
  SetText(*empty, *BackendManager::IsOnline
                      ? outside->translate("inbox_is_empty", "No letters today")
                      : outside->translate("no_internet_connection",
                                           "The cloud can't be reached. Is it off, or has it moved?"));
  // A group goes by the id of its first mail, so one that gets a new first mail counts as closed.
  const auto isOpen = [this](const MailManager::Group& group) { return open.contains(group.front().id); };
  // The list keeps this function for later calls of Refresh, which name only an index. So isOpen
  // is captured by value, and the group is looked up anew each time.
  list->Show(Mails().Count(), [isOpen](SceneObject& row, int index) {
    auto* item = row.Get<InboxItem>();
    item->Show(GroupAt(index), index);
    item->ShowBody(isOpen(GroupAt(index)));
  });
  // Runs over all groups and not just the rows in view, since an open row's height also moves what
  // lies below it.
  for (int index = 0; index < Mails().Count(); ++index)
    if (isOpen(GroupAt(index))) list->SetHeight(index, InboxItem::HeightOf(GroupAt(index).front(), true));
}

void WInbox::OnItemClicked(int index) {
  Tooltips().HideTooltipImmediately();
  // A copy, because GroupAt refers into the manager's own list, from which the calls below remove
  // mails.
  const MailManager::Group group = GroupAt(index);
  switch (group.front().type) {
    case MailType::ASK_LIVES: AnswerRequests(group); return list->Refresh(index);
    case MailType::SEND_LIVES: return TakeHearts(group, list->RowOf(index)->FindBelow("Receive")->Position());
    default: return Toggle(index);
  }
}

// --- Letters and presents

// The row grows until all of it can be read, and comes to the top meanwhile.
void WInbox::Toggle(int index) {
  // ShowList stops the running growth and gives each open mail its full height, so that the start
  // height and the scroll position below are measured in a settled list.
  if (!growing.Done()) ShowList();  // another one is there at once
  const Mail mail = GroupAt(index).front();
  Mails().MarkRead(mail);
  // erase returns how many ids it removed: 0 means that the mail was closed and opens now, 1 that
  // it was open and is closed by this very call.
  const bool opens = open.erase(mail.id) == 0;
  if (opens) open.insert(mail.id);
  SceneObject* row = list->RowOf(index);  // the other one may have pushed it out of view
  // A closing row loses its body before it shrinks. An opening one gets it at the latest from the
  // Refresh at the end, which asks the set of open mails.
  if (row && !opens) row->Get<InboxItem>()->ShowBody(false);
  auto* scroll = list->object->Get<ScrollView>();
  const float start = list->Height(index), end = InboxItem::HeightOf(mail, opens), top = scroll->ScrolledDown();
  // Halfway from height 100 to 300 the row is 200 high. With the list scrolled to 100 and the
  // row's top at 500, the scroll is then at 300, and at 500 in the end. The top is read anew at
  // each step.
  growing = TweenValue(this, 0, 1, 0.35f, [=, this](float part) {
    list->SetHeight(index, start + (end - start) * part);
    if (opens) scroll->ScrollTo(top + (list->Top(index) - top) * part, 0);
  });
  growing.Ease(Ease::InOutSine).RealTime().OnDone(this, [this, index] { list->Refresh(index); });
}

void WInbox::AcceptGift(int index) {
  // Copied for the answer, which may come when the index already stands for another group.
  const MailManager::Group present = GroupAt(index);
  const auto onTaken = [this, present](const Failure& failure) {
    if (!failure) return;
    if (failure.isFinal) return Mails().Remove(present);  // another device has it
    ShowList();
    Windows().ShowInfo(
        {.message = outside->translate("gift_not_taken", "The present couldn't be fetched. It waits for you here.")});
  };
  Presents::Take(present.front(), {this, onTaken});
  list->Refresh(index);
}

// --- Hearts

// Only as many as there is room for: the others wait here. Lives and mails are saved together.
void WInbox::TakeHearts(const MailManager::Group& hearts, Vector2 from) {
  LifeManager& lives = LifeManager::Instance();
  if (lives.IsFull())
    return Tooltips().ShowTooltip(
        "", outside->translate("your_lives_are_full", "Your hearts are full. These wait here for you."),
        from + Vector2{0, 0.8f}, TooltipArrow::BOTTOM, 350, 0.5f, 4, TooltipTheme::Black);
  // Relies on the return above for full lives, as a negative difference would become a huge number
  // here. With room for 3 and 5 hearts in the group, the first 3 are taken and 2 stay.
  const auto room = static_cast<std::size_t>(LifeManager::MaxLives - lives.CurrentLives());
  const MailManager::Group taken(hearts.begin(), hearts.begin() + std::min(room, hearts.size()));
  // Holds until the method returns, so it has to stand before both the lives and the mails are
  // changed.
  const SaveManager::Together together;
  lives.AddLives(static_cast<int>(taken.size()));
  Mails().Remove(taken);
  TweenHeart(from);
  WrapperClass::LogEvent("Receive Lives");
}

// The requests go once the hearts are on their way, whatever is open by then. Who is no friend any more gets none.
void WInbox::AnswerRequests(const MailManager::Group& requests) {
  // Sets the flag and looks at its old value in one step: a second tap returns here until finish
  // has cleared it. So each way out below has to go through finish.
  if (std::exchange(Mails().isAnswering, true)) return;
  FriendsManager& friends = Friends();
  std::vector<std::string> senders;
  for (const Mail& request : requests)
    if (friends.HasFriend(request.senderID)) senders.push_back(request.senderID);
  // Holds its own copy of the requests and nothing of the window, and it's tied to the mail
  // manager, so it also works after the window was closed.
  const auto finish = [requests](const Failure& failure) {
    Mails().isAnswering = false;
    // The flag is cleared before this, so that rows drawn anew by either call find it false. After
    // a failure the requests stay; otherwise all of them go, also those of senders who were
    // skipped.
    failure ? Mails().MailListChanged() : Mails().Remove(requests);
  };
  senders.empty() ? finish({}) : friends.SendLives(senders, {&Mails(), finish});
}

// To the lives at home; within a level there are none to fly to.
void WInbox::TweenHeart(Vector2 from) {
  DecorSceneController* home = DecorSceneController::Find();
  if (!home) return;
  // Ends a flight that is still under way, whose fade would hide the new heart too early. The fade
  // also leaves the alpha at 0, hence the reset below.
  Tweens::Kill(heart);
  heart->SetActive(true);
  heart->SetLocalScale(1);
  heart->Get<Image>()->color.a = 1;
  heart->SetPosition(from);
  TweenWorldPosition(heart, home->livesIcon->Position(), 0.7f).Ease(Ease::InOutSine).RealTime();
  // The fade begins 0.1 seconds before the heart arrives and ends 0.2 seconds after, at 0.9
  // seconds in all.
  TweenAlpha(heart, 0, 0.3f).Delay(0.6f).RealTime().OnDone(this, [this] {
    heart->SetActive(false);
    // Looked up again, since the home may have been left during the flight.
    if (DecorSceneController* home = DecorSceneController::Find()) home->UpdateView();
  });
}
