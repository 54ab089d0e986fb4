/*
 * Lists the friends who can be asked now and asks those who are still ticked. Only the unticked
 * ids are stored, so a friend who turns up later starts ticked, and choices outlast a rebuilt
 * list. FriendListChanged rebuilds the rows, AskItem reports taps through Tick, and Ask hands the
 * remaining ids to FriendsManager.
 */
#include "social/friends/WAskLives.h"

#include "engine/Button.h"
#include "engine/Classes.h"
#include "engine/Fields.h"
#include "engine/RecycledList.h"
#include "engine/SceneObject.h"
#include "engine/Text.h"
#include "foundation/Outside.h"
#include "shell/language/RightToLeft.h"
#include "shell/widgets/PlayerView.h"
#include "shell/windows/WindowManager.h"
#include "social/friends/AskItem.h"
#include "social/friends/FriendsManager.h"
#include "vaza/home/HomePopUp.h"

template struct Registered<WAskLives>;

void WAskLives::Describe(Fields& f) {
  WindowBase::Describe(f);
  f("list", list)("description", description)("askButton", askButton);
}

void WAskLives::OnFirstFrame() {
  Friends().FriendListChanged.Add(this, &WAskLives::LoadFriends);
  LoadFriends();
}

void WAskLives::LoadFriends() {
  availableFriends.clear();
  for (int i = 0; i < Friends().Count(); ++i)
    if (Friends().CanAskLives(Friends().GetFriend(i))) availableFriends.push_back(Friends().GetFriend(i).Id);
  list->Show(static_cast<int>(availableFriends.size()), [this](SceneObject& row, int index) { ShowRow(row, index); });
  askButton->SetInteractable(!availableFriends.empty());
  description->object->SetActive(availableFriends.empty());
  SetText(*description,
          Friends().Count() == 0
              ? outside->translate("have_no_friends", "You have no friends here yet.")
              : outside->translate("already_asked_lives", "You have asked everybody. Tomorrow you can ask again."));
}

void WAskLives::ShowRow(SceneObject& row, int index) {
  // The index counts the available friends, not all of them: if only the first and the third can
  // be asked, row 1 shows the third.
  const Friend& who = Friends().GetFriend(availableFriends.at(static_cast<std::size_t>(index)));
  row.GetBelow<PlayerView>()->Show(who.name, who.profileFaceName, who.facebookId);
  row.FindBelow("Level")->Get<Text>()->SetText(
      Utilities::InReadingOrder({outside->translate("level", "Level"), " ", who.level}));
  row.Get<AskItem>()->Show(who.Id, !unticked.contains(who.Id));
}

void WAskLives::Tick(const std::string& id, bool isTicked) {
  if (isTicked)
    unticked.erase(id);
  else
    unticked.insert(id);
}

void WAskLives::OnButtonClick(std::string_view name) {
  if (name == "ask") Ask();
  if (name == "invite") Windows().ShowWindow("Decor/WInbox");
}

void WAskLives::Ask() {
  // Of A, B and C with B unticked, A and C are asked. With all unticked the window closes, and
  // nothing is sent or told.
  std::vector<std::string> ids = availableFriends;
  std::erase_if(ids, [this](const std::string& id) { return unticked.contains(id); });
  CloseWindow();
  // The answer is bound to the manager, because this window has been closed by the time it comes.
  Friends().AskLives(ids, {&Friends(), [](Failure failure) {
                             // A failure was told already.
                             if (!failure) HomePopUp::Tell("lives_asked", "Asked! Hearts come to your inbox.");
                           }});
}
