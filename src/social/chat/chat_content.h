#pragma once

#include <functional>

#include "engine/text/text.h"
#include "social/chat/chat_translate_anim.h"
#include "social/chat/msg_struct.h"
#include "social/profile/player_view.h"

namespace racer::social {

// A message and who wrote it.
struct ChatContentData {
  social::MsgStruct MsgStruct;
  net::LocalUser PlayerData;
};

// Somebody has tapped a message; the first is its bubble.
using MessageOperation = std::function<void(engine::RectTransform& at, const ChatContentData&)>;

// One of the ways in which a row of the chat shows its message.
class IChatContentSub : public engine::Component {
 public:
  virtual bool Support(std::int32_t contentType) const = 0;
  virtual void SetContent(const ChatContentData& data, const MessageOperation& operation) = 0;
  void SetActive(bool active) { GetObject().SetActive(active); }

 private:
  BOOST_DESCRIBE_CLASS(IChatContentSub, (Component), (), (), ())
};

// A bubble with all that belongs to it; the templates are "chat/bubble_left" and "bubble_right".
class ChatContentChatItem : public engine::Component {
 public:
  void Setup(const ChatContentData& data, const MessageOperation& operation);
  // Grows out of the corner at its writer's picture, once it is set up.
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

// What players write: their own messages at the right, others' at the left with a translation.
class ChatContentChat : public IChatContentSub {
 public:
  bool Support(std::int32_t contentType) const override;
  void SetContent(const ChatContentData& data, const MessageOperation& operation) override;

  bool Translatable() const;
  // Translates the message; once that is done, hides the translation or shows it again.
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

// What has happened in the chat.
class ChatContentNotice : public IChatContentSub {
 public:
  bool Support(std::int32_t contentType) const override;
  void SetContent(const ChatContentData& data, const MessageOperation& operation) override;

 private:
  engine::Ref<engine::Text> noticeText;

  BOOST_DESCRIBE_CLASS(ChatContentNotice, (IChatContentSub), (), (), (noticeText))
};

// A row of the chat. A message that no part of it supports leaves it empty.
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
