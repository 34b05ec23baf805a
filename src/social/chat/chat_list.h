#pragma once

#include "engine/widgets/list_view.h"
#include "social/chat/chat_content.h"

namespace racer::social {

struct SocialTranslateData;
struct EventExecuteChatExpandAnim;

// The messages of a chat, the oldest at the top. The senders are looked up when a row is shown,
// because names and avatars may arrive later.
class ChatList : public engine::Component {
 public:
  static constexpr int OnePageMsgCount = 10;

  std::function<void()> PreLoadHistoryMsg;  // called when older messages are needed
  engine::TemplateEvent<> OnItemsUpdated;   // raised when a pull beyond an end is released

  void Setup(MessageOperation value) { onMessageOperation = std::move(value); }
  bool IsEmpty() const { return Data.empty(); }
  bool Holds(const std::string& clientMsgId) const { return FindItem(clientMsgId) >= 0; }
  // Returns the ID of the message that was at the top when older messages were last requested, or
  // an empty string at first.
  const std::string& GetTriggerPreLoadMsg() const { return TriggerPreLoadMsg; }

  // Shows the end of the list afterwards.
  void SetItems(std::vector<MsgStruct> items);
  // Inserts messages. The visible messages stay in place.
  void AddItemsAt(int index, std::vector<MsgStruct> items);
  void AddOrReplaceItem(MsgStruct item);
  // Inserts the message at its position by time.
  void RestoreItem(MsgStruct item);
  void RemoveItem(const std::string& clientMsgId);
  void ScrollToEnd(float seconds);

  // Requests the messages before `message`.
  void LoadHistoryMsg(const MsgStruct& message);
  // Called when the player has pulled the list beyond an end and releases it. `sign` is 1 at the
  // start of the list.
  void OnPullReleased(int sign);

  void OnCreated() override;

 private:
  int FindItem(const std::string& clientMsgId) const;  // -1 if there is none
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
