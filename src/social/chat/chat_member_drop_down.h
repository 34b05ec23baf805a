/*
 * Declares the searchable list of members to mention and the view of a single entry.
 * ChatMemberDropDown binds one DropDownPlayerView to each visible option, and a click on it passes
 * the user back to the owner's callback.
 */
#pragma once

#include <functional>

#include "engine/text/text_input.h"
#include "engine/tween/tween.h"
#include "engine/ui/popup.h"
#include "engine/widgets/list_view.h"
#include "social/groups/local_group.h"
#include "social/profile/player_view.h"

namespace racer::social {

// An entry in the list of members to mention: one member, or all of them.
class DropDownPlayerView : public PlayerView {
 public:
  std::function<void()> onSelected;

  void Setup(const net::LocalUser& user, std::function<void()> selected);
  void OnOptionClick() {
    if (onSelected) onSelected();
  }

 private:
  // Setup activates exactly one of them.
  engine::Ref<engine::SceneObject> picture, everybody;

  BOOST_DESCRIBE_CLASS(DropDownPlayerView, (PlayerView), (OnOptionClick), (), (picture, everybody))
};

// The list of members to mention. Slides in over the input.
class ChatMemberDropDown : public engine::Component, public engine::Popup {
 public:
  using Selected = std::function<void(const net::LocalUser&)>;

  // Does not refresh a list that is already open. The new members appear at the next Open or
  // change of the keyword.
  void Setup(const net::LocalUser& self, std::vector<LocalGroupMember> groupMembers,
             Selected selected);
  void Open();
  void Close();
  void CloseImmediate();
  // False as soon as closing starts, although the list is still visible while it slides out.
  bool IsPopupOpen() const override { return isOpen; }
  void ClosePopup() override { Close(); }
  void OnValueChanged(const std::string& text) { LoadByKeyword(text); }

 private:
  void LoadByKeyword(const std::string& keyword);
  void ShowOption(engine::SceneObject& row, int index);
  void OnSelected(const net::LocalUser& user);

  engine::Ref<engine::TextInput> searchField;
  engine::Ref<engine::ListView> container;
  net::LocalUser selfData;
  std::vector<LocalGroupMember> members;
  // The options that fit the keyword. The index of a row is an index into this.
  std::vector<net::LocalUser> options;
  Selected onSelected;
  bool isOpen = false;
  // The running movement. It is killed before each new one, so that two never compete for the
  // position.
  engine::Tween slide;

  BOOST_DESCRIBE_CLASS(ChatMemberDropDown, (Component), (Close, OnValueChanged), (),
                       (searchField, container))
};

}  // namespace racer::social
