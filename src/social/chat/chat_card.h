#pragma once

#include "core/events/auto_refresh.h"
#include "social/chat/chat_content.h"

namespace racer::social {

// Base class of the cards in chats. Each type has its own template, such as
// Card/BattleTeamChatCard.
class BaseChatCardView : public engine::Component {
 public:
  void Setup(const social::MsgStruct& message);
  void OnResendClick();
  const social::MsgStruct& GetMsgStruct() const { return MsgStruct; }

 protected:
  virtual void SetData() = 0;  // reads the card's data
  virtual void SetView() = 0;

  social::MsgStruct MsgStruct;

 private:
  engine::Ref<engine::SceneObject> resendBtn;

  BOOST_DESCRIBE_CLASS(BaseChatCardView, (Component), (OnResendClick), (), (resendBtn))
};

// An invitation to a team. It has no button if it is unreadable, or if the player is already in the
// team.
class BattleTeamChatCard : public BaseChatCardView {
 public:
  void OnClickJoin();
  void OnCreated() override;

 protected:
  void SetData() override;
  void SetView() override;

 private:
  engine::Ref<engine::Text> teamName;
  engine::Ref<engine::SceneObject> joinBtn;
  std::optional<pb::GroupInfo> GroupInfo;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(BattleTeamChatCard, (BaseChatCardView), (OnClickJoin), (),
                       (teamName, joinBtn))
};

// Shows cards in a row of the chat. The card view is reused for other messages of the same type.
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
