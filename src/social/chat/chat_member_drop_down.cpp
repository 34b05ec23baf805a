/*
 * Lists the group members whom the player can mention and reports the one chosen. Open resets the
 * search and loads all options. Each change of the keyword rebuilds `options`, which the list view
 * reads through ShowOption. A choice closes the list and then goes to the callback from Setup.
 */
#include "social/chat/chat_member_drop_down.h"

#include "social/chat/chat_const.h"
#include "social/user/user_db.h"

namespace racer::social {

RACER_COMPONENT(DropDownPlayerView);
RACER_COMPONENT(ChatMemberDropDown);

namespace {

constexpr float SlideTime = 0.5f;

}  // namespace

void DropDownPlayerView::Setup(const net::LocalUser& user, std::function<void()> selected) {
  const bool isAll = user.UserID == AtConstant::AtAllName;
  picture->SetActive(!isAll);
  everybody->SetActive(isAll);
  PlayerView::Setup(user);
  onSelected = std::move(selected);
}

void ChatMemberDropDown::Setup(const net::LocalUser& self,
                               std::vector<LocalGroupMember> groupMembers, Selected selected) {
  selfData = self;
  members = std::move(groupMembers);
  onSelected = std::move(selected);
}

void ChatMemberDropDown::Open() {
  isOpen = true;
  // Stops a closing slide, which would otherwise deactivate the object when it completes.
  slide.Kill();
  GetObject().SetActive(true);
  container->bind = engine::Bind<&ChatMemberDropDown::ShowOption>(this);
  // Set without an event, because LoadByKeyword is called directly below.
  searchField->SetTextWithoutEvent("");
  searchField->Select();
  LoadByKeyword("");
  slide = engine::Tween::AnchoredMoveY(*this, 0, SlideTime);
}

void ChatMemberDropDown::Close() {
  isOpen = false;
  slide.Kill();
  slide = engine::Tween::AnchoredMoveY(*this, -GetRect().GetHeight(), SlideTime).OnComplete([this] {
    GetObject().SetActive(false);
  });
}

void ChatMemberDropDown::CloseImmediate() {
  isOpen = false;
  slide.Kill();
  // The same position at which Close ends, so the next Open slides in from there.
  GetRect().SetAnchoredPosition({0, -GetRect().GetHeight()});
  GetObject().SetActive(false);
}

void ChatMemberDropDown::LoadByKeyword(const std::string& keyword) {
  net::LocalUser all;
  all.UserID = AtConstant::AtAllName;
  // The player is not counted: 5 members give 4. The limit keeps an empty group at 0.
  all.Nickname = fmt::format("{}({})", AtConstant::AtAllName,
                             std::max<std::ptrdiff_t>(std::ssize(members) - 1, 0));
  // Always the first option, whatever the keyword.
  options = {all};
  for (const LocalGroupMember& member : members) {
    if (member.UserID == selfData.UserID) continue;
    const net::LocalUser user = UserDB::GetUserInfo(member.UserID);
    // An ID must match completely, while any part of a nickname is enough. Upper and lower case
    // differ.
    const bool fits = keyword.empty() || keyword == member.UserID ||
                      user.Nickname.find(keyword) != std::string::npos;
    if (fits) options.push_back(user);
  }
  container->SetCount(static_cast<int>(options.size()));
}

void ChatMemberDropDown::ShowOption(engine::SceneObject& row, int index) {
  // Captures a copy of the user, because `options` is rebuilt while the row may still hold the
  // function.
  row.Require<DropDownPlayerView>().Setup(options.at(index),
                                          [this, user = options.at(index)] { OnSelected(user); });
}

void ChatMemberDropDown::OnSelected(const net::LocalUser& user) {
  Close();
  if (onSelected) onSelected(user);
}

}  // namespace racer::social
