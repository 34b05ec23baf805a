/*
 * Shows the card of a chat message inside a chat row. ChatContentCard picks a template by the
 * card's type, keeps the instance and hands it further messages. The card's Setup stores the
 * message, lets the subclass parse it in SetData and then draw it in SetView. A team invitation
 * also draws itself again when the player's joined groups change.
 */
#include "social/chat/chat_card.h"

#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "social/base/constant.h"
#include "social/base/social_controller.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_handler.h"
#include "social/groups/group_db.h"
#include "social/team/team_handler.h"

namespace racer::social {

RACER_COMPONENT(BaseChatCardView);
RACER_COMPONENT(BattleTeamChatCard);
RACER_COMPONENT(ChatContentCard);

// The order matters: SetData reads the stored MsgStruct, and SetView reads what SetData has parsed
// from it.
void BaseChatCardView::Setup(const social::MsgStruct& message) {
  MsgStruct = message;
  resendBtn->SetActive(message.Status == ChatConst::MsgStatusSendFailed);
  SetData();
  SetView();
}

void BaseChatCardView::OnResendClick() {
  core::Context::Services<SocialController>().ChatHandler.Resend(MsgStruct);
}

void BattleTeamChatCard::OnCreated() {
  auto& groups = core::Context::Services<SocialController>().group.listener;
  // SetView is enough here: the invitation stays the same, and just the state of the join button
  // depends on the player's groups.
  refresh.Follow(*this, [this] { SetView(); });
  refresh.Follow(groups.OnJoinedGroupAdded);
  refresh.Follow(groups.OnJoinedGroupDeleted);
}

void BattleTeamChatCard::SetData() {
  GroupInfo = ChatCardHandler::ReadBattleTeam(MsgStruct.ChatCardElem.value_or(ChatCardElem()));
}

void BattleTeamChatCard::SetView() {
  teamName->SetText(GroupInfo ? GroupInfo->groupname() : "");
  // OnClickJoin dereferences GroupInfo without a check, so the button must stay hidden while it is
  // empty.
  joinBtn->SetActive(GroupInfo && !GroupDB::GetJoinedGroup(GroupInfo->groupid()));
}

void BattleTeamChatCard::OnClickJoin() { TeamHandler::Join(GroupInfo->groupid()); }

bool ChatContentCard::Support(std::int32_t contentType) const {
  return contentType == Constant::Card;
}

void ChatContentCard::SetContent(const ChatContentData& data, const MessageOperation&) {
  const MsgStruct& message = data.MsgStruct;
  const ChatCardType type =
      message.ChatCardElem ? message.ChatCardElem->ChatCardType : ChatCardType::None;
  // A card of another type can't be reused. If the new type has no template, the old card is gone
  // all the same and the row stays empty.
  if (cardView && type != cardType) DestroyCard();
  if (!cardView) {
    // The type comes from another player, so it may be unknown.
    const auto* const card =
        type == ChatCardType::BattleTeam
            ? engine::FindOptionalTemplate<BaseChatCardView>("Card/BattleTeamChatCard")
            : nullptr;
    if (!card) return;
    cardView = &Instantiate(*card, &GetObject());
    cardType = type;
  }
  const social::MsgStruct& shown = cardView->GetMsgStruct();
  // Skips the work if the card already shows this message. The status counts too, because a
  // message that goes from sending to failed keeps its ID but needs the resend button.
  if (shown.ClientMsgID != message.ClientMsgID || shown.Status != message.Status) {
    cardView->Setup(message);
  }
}

void ChatContentCard::DestroyCard() {
  engine::Destroy(&cardView->GetObject());
  cardView = {};
}

}  // namespace racer::social
