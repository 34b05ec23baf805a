#pragma once

#include "social/chat/chat_content.h"

namespace racer::social {

// What all cards in chats share. Each type has a template of its own: "Card/BattleTeamChatCard".
class BaseChatCardView : public engine::Component {
 public:
  void Setup(const social::MsgStruct& message);
  const social::MsgStruct& GetMsgStruct() const { return MsgStruct; }

 protected:
  virtual void SetData() = 0;  // reads what the card brings
  virtual void SetView() = 0;

  social::MsgStruct MsgStruct;

 private:
  BOOST_DESCRIBE_CLASS(BaseChatCardView, (Component), (), (), ())
};

// An invitation into a team. One that cannot be read has no button.
class BattleTeamChatCard : public BaseChatCardView {
 public:
  void OnClickJoin();

 protected:
  void SetData() override;
  void SetView() override;

 private:
  engine::Ref<engine::Text> teamName;
  engine::Ref<engine::SceneObject> joinBtn;
  std::optional<pb::GroupInfo> GroupInfo;

  BOOST_DESCRIBE_CLASS(BattleTeamChatCard, (BaseChatCardView), (OnClickJoin), (),
                       (teamName, joinBtn))
};

// Shows cards in a row of the chat. The card stays for other messages of its type.
class ChatContentCard : public IChatContentSub {
 public:
  bool Support(std::int32_t contentType) const override;
  void SetContent(const ChatContentData& data, const MessageOperation& operation) override;

 private:
  void DestroyCard();

  engine::Ref<BaseChatCardView> cardView;
  ChatCardType cardType = ChatCardType::None;

  BOOST_DESCRIBE_CLASS(ChatContentCard, (IChatContentSub), (), (), ())
};

}  // namespace racer::social
