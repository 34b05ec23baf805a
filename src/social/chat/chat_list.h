#pragma once

#include "engine/widgets/list_view.h"
#include "social/chat/chat_content.h"

namespace racer::social {

struct SocialTranslateData;
struct EventExecuteChatExpandAnim;

// The messages of a chat, the oldest at the top. Who wrote them is looked up as they show: names
// and pictures may come later.
class ChatList : public engine::Component {
 public:
  static constexpr int OnePageMsgCount = 10;

  std::function<void()> PreLoadHistoryMsg;  // the player wants older messages
  engine::AuthoredEvent<> OnItemsUpdated;   // after each pull

  void Setup(MessageOperation value) { onMessageOperation = std::move(value); }
  bool IsEmpty() const { return Data.empty(); }
  bool Holds(const std::string& clientMsgId) const { return FindItem(clientMsgId) >= 0; }
  // Below which message the player looked for older ones; empty at first.
  const std::string& GetTriggerPreLoadMsg() const { return TriggerPreLoadMsg; }

  // It stands at its end afterwards.
  void SetItems(std::vector<MsgStruct> items);
  // What is on screen stays where it is.
  void AddItemsAt(int index, std::vector<MsgStruct> items);
  void AddOrReplaceItem(MsgStruct item);
  // Between those that were written before and after it.
  void RestoreItem(MsgStruct item);
  void RemoveItem(const std::string& clientMsgId);
  void ScrollToEnd(float seconds);

  // Those before that one.
  void LoadHistoryMsg(const MsgStruct& message);
  // The list was let go after a pull: 1 at its start.
  void OnPullReleased(int sign);

  void OnCreated() override;

 private:
  int FindItem(const std::string& clientMsgId) const;  // -1: none
  void ShowRow(engine::SceneObject& row, int index);
  void EventPersonalChatTransEnd(const SocialTranslateData& result);
  void OnTranslateFail(const std::string& clientMsgId);
  void OnExpand(const EventExecuteChatExpandAnim& event);

  engine::Ref<engine::ListView> list;
  std::vector<MsgStruct> Data;
  std::string TriggerPreLoadMsg;
  MessageOperation onMessageOperation;

  BOOST_DESCRIBE_CLASS(ChatList, (Component), (OnPullReleased, OnItemsUpdated), (), (list))
};

}  // namespace racer::social
