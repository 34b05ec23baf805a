/*
 * Shows the menu of operations above a message and passes the chosen one on together with that
 * message's data.
 */
#include "social/chat/chat_msg_bubble.h"

#include "net/account/login_helper.h"

namespace racer::social {

RACER_COMPONENT(ChatMsgBubble);

void ChatMsgBubble::Show(engine::RectTransform& at, const ChatContentData& data) {
  constexpr float Room = 200;  // least distance of the bubble's tip from the top edge
  Data = data;
  mention->SetActive(ChatConst::IsGroupChatType(data.MsgStruct.SessionType));
  const bool isOwn = net::LoginHelper::IsSelf(data.MsgStruct.SendID);
  for (const auto& revoke : revokes) revoke->SetActive(isOwn);

  const engine::Rect message = at.GetLocalRect(), area = GetRect().GetLocalRect();
  engine::Vector3 top =
      GetRect().ToLocal(at.ToWorld({message.x + message.width / 2, message.y + message.height, 0}));
  // Local y grows upwards. If the area's top edge is at 960, the tip is at most at 760.
  top.y = std::min(top.y, area.y + area.height - Room);
  ShowTips(GetRect().ToWorld(top));
}

void ChatMsgBubble::Choose(OperationType operation) {
  // A copy, as the handler may show the bubble for another message and so overwrite Data.
  const ChatContentData chosen = Data;
  HideTips();
  onOperationEvent(chosen, operation);
}

}  // namespace racer::social
