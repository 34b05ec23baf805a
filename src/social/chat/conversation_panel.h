/*
 * Declares the parts of the chat list: a row, the menu of a row, and the panel that holds them
 * together. The panel keeps the view models and gives a row a copy of its own, and a long press
 * hands that copy on to the menu. The menu calls the panel only through static functions, so it
 * needs no reference to it.
 */
#pragma once

#include "core/events/auto_refresh.h"
#include "engine/data/localised_text.h"
#include "engine/widgets/list_view.h"
#include "social/chat/local_conversation.h"
#include "social/profile/user_head_frame.h"
#include "ui/bubbles/tips_bubble.h"

namespace racer::social {

// A conversation in the chat list. Template: chat/conversation_row.
class ConversationItem : public engine::Component {
 public:
  void Setup(ConversationViewModel conversation);
  const ConversationViewModel& GetViewModel() const { return ViewModel; }
  const engine::RectTransform& GetHead() const;
  // Leaves UnreadCount in ViewModel as it is, so the next Setup decides again whether the badge
  // shows.
  void HideUnread() { unreadCountObj->SetActive(false); }

 private:
  void SetView();
  void ShowLatestMessage();

  engine::Ref<UserNameText> userName;
  engine::Ref<engine::SceneObject> unreadCountObj, pined, doNotDisturb;
  engine::Ref<engine::Text> unreadCountText, atText, lastMessage, lastMessageTime;
  engine::Ref<UserHeadFrame> userHead;
  engine::Ref<ClanAvatarFrame> groupHead;
  // A copy, so it stays valid when Refresh clears the panel's vector.
  ConversationViewModel ViewModel;

  BOOST_DESCRIBE_CLASS(ConversationItem, (Component), (), (),
                       (userName, unreadCountObj, pined, doNotDisturb, unreadCountText, atText,
                        lastMessage, lastMessageTime, userHead, groupHead))
};

// The menu of a conversation: pin, mute or delete it.
class ConversationItemBubble : public ui::TipsBubbleBase {
 public:
  void SetData(const engine::RectTransform& head, ConversationViewModel conversation);
  void OnClickPin();
  void OnClickMsgTips();
  void OnClickDelete();

 private:
  engine::Ref<engine::LocalisedText> pinText, msgTipsText;
  // Copied when the menu opens, so that its clicks act on the conversation that was pressed.
  ConversationViewModel ViewModel;

  BOOST_DESCRIBE_CLASS(ConversationItemBubble, (TipsBubbleBase),
                       (OnClickPin, OnClickMsgTips, OnClickDelete), (), (pinText, msgTipsText))
};

// The list of all conversations, pinned ones first. Template: chat/conversations.
class ConversationPanel : public engine::Component {
 public:
  void Show();
  void Refresh();
  void OnItemClick(engine::Ref<ConversationItem> item);
  void OnLongClickListener(engine::Ref<ConversationItem> item);

  // Pin or unpin, mute or unmute, and delete a conversation.
  static void OnClickPin(const ConversationViewModel& conversation);
  // Not const, because it flips RecvMsgOpt in the menu's copy.
  static void OnClickMsgTips(ConversationViewModel& conversation);
  static void OnClickDelete(const ConversationViewModel& conversation);

  void OnCreated() override;

 private:
  void ShowRow(engine::SceneObject& row, int index);

  engine::Ref<engine::ListView> conversationListPanel;
  engine::Ref<engine::SceneObject> empty;
  engine::Ref<ConversationItemBubble> conversationItemBubble;
  // The row with index i shows element i. Refresh rebuilds the vector in the order of the database
  // list.
  std::vector<ConversationViewModel> conversations;
  core::AutoRefresh refresh;

  // Boost.Describe knows only the members listed here, so a new widget field has to be added to be
  // found by reflection.
  BOOST_DESCRIBE_CLASS(ConversationPanel, (Component), (Show, OnItemClick, OnLongClickListener), (),
                       (conversationListPanel, empty, conversationItemBubble))
};

}  // namespace racer::social
