#pragma once

#include <functional>

#include "engine/text/text.h"
#include "social/chat/chat_translate_anim.h"
#include "social/chat/msg_struct.h"
#include "social/profile/player_view.h"

namespace racer::social {

// A message and its sender.
struct ChatContentData {
  social::MsgStruct MsgStruct;
  net::LocalUser PlayerData;
};

// Called when the player taps a message. `at` is the message's bubble.
using MessageOperation = std::function<void(engine::RectTransform& at, const ChatContentData&)>;

// A part of a chat row that shows certain types of messages.
class IChatContentSub : public engine::Component {
 public:
  virtual bool Support(std::int32_t contentType) const = 0;
  virtual void SetContent(const ChatContentData& data, const MessageOperation& operation) = 0;
  void SetActive(bool active) { GetObject().SetActive(active); }

 private:
  BOOST_DESCRIBE_CLASS(IChatContentSub, (Component), (), (), ())
};

// A message bubble with the sender, the time, a quote and the translation. Templates:
// chat/bubble_left, chat/bubble_right.
class ChatContentChatItem : public engine::Component {
 public:
  void Setup(const ChatContentData& data, const MessageOperation& operation);
  // Animates the bubble out of the corner near the sender's avatar. Call it after Setup.
  void Appear();
  ChatTranslateAnim* GetTranslateAnim() const { return chatTranslate.Get(); }
  void OnMessageClick();
  void OnResendClick();

 private:
  engine::Ref<PlayerView> playerView;
  engine::Ref<engine::Text> timeText, msgContentText, quoteText;
  engine::Ref<engine::RectTransform> messageBg;
  engine::Ref<engine::SceneObject> quoteBg, resendBtn;
  engine::Ref<ChatTranslateAnim> chatTranslate;
  ChatContentData contentData;
  MessageOperation onOperationAction;
  engine::Tween growth;

  BOOST_DESCRIBE_CLASS(ChatContentChatItem, (Component), (OnMessageClick, OnResendClick), (),
                       (playerView, timeText, msgContentText, quoteText, messageBg, quoteBg,
                        resendBtn, chatTranslate))
};

// Shows messages from players: the player's own on the right, those from other players on the left,
// with a translation.
class ChatContentChat : public IChatContentSub {
 public:
  bool Support(std::int32_t contentType) const override;
  void SetContent(const ChatContentData& data, const MessageOperation& operation) override;

  bool Translatable() const;
  // Translates the message. If there is already a translation, hides it or shows it again.
  void OnTranslateClick();
  void TranslateSuccess(const std::string& text);
  void TranslateFailure();

 private:
  void SetTranslateView();

  engine::Ref<ChatContentChatItem> leftChatItem, rightChatItem;
  MsgStruct message;

  BOOST_DESCRIBE_CLASS(ChatContentChat, (IChatContentSub), (OnTranslateClick), (),
                       (leftChatItem, rightChatItem))
};

// Shows notices, such as that a member has joined.
class ChatContentNotice : public IChatContentSub {
 public:
  bool Support(std::int32_t contentType) const override;
  void SetContent(const ChatContentData& data, const MessageOperation& operation) override;

 private:
  engine::Ref<engine::Text> noticeText;

  BOOST_DESCRIBE_CLASS(ChatContentNotice, (IChatContentSub), (), (), (noticeText))
};

// A row of the chat. It stays empty if none of its parts supports the message.
class ChatContent : public engine::Component {
 public:
  void Setup(ChatContentData data, const MessageOperation& operation);
  void TranslateSuccess(const std::string& text);
  void TranslateFailure();
  void Appear();

 private:
  std::vector<engine::Ref<IChatContentSub>> subObjList;

  BOOST_DESCRIBE_CLASS(ChatContent, (Component), (), (), (subObjList))
};

}  // namespace racer::social
