/*
 * Turns the player's texts, revokes and team invitations into messages, records them on this
 * device and sends them over the web socket. ChatIntegration fills in a message and passes it to
 * ChatHandler::Send, which updates the conversation, stores the message as being sent and calls
 * Deliver. Deliver then leaves the message with ChatNotify, either to await the server's answer or
 * to fail at once. Resend brings a failed message back to Deliver from its stored copy.
 * ChatCardHandler converts a team to the text of a card and back.
 */
#include "social/chat/chat_handler.h"

#include <boost/json.hpp>

#include "engine/data/encoding.h"
#include "engine/data/localisation.h"
#include "net/copy/transfer.h"
#include "net/ws/ws_client.h"
#include "proto/parse_message.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/base/social_helper.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/chat_view_ext.h"
#include "social/chat/conversation_handler.h"
#include "social/groups/group_convert.h"

namespace racer::social {

namespace {

constexpr std::int32_t OwnPlatform = 2;
// Limit for the text of a received card, in bytes. A card of exactly 65,536 bytes is still read.
constexpr std::size_t LongestCard = 1 << 16;

// Writes the same ID to RecvID and GroupID, so Send can find the conversation by RecvID for
// players and groups alike. SendID must be set before ClientMsgID, which is made from it.
void BasicSetupMsg(MsgStruct& message, const std::string& sourceId, std::int32_t sessionType) {
  message.SessionType = sessionType;
  message.RecvID = message.GroupID = sourceId;
  message.CreateTime = message.SendTime = SocialHelper::GetMillionSeconds();
  message.Status = ChatConst::MsgStatusSending;
  message.SendID = SocialHelper::UserId();
  message.ClientMsgID = ChatUtil::GetClientMsgId(message.SendID);
  message.MsgFrom = ChatConst::UserMsgType;
  message.SenderPlatformID = OwnPlatform;
}

}  // namespace

void ChatHandler::Send(const MsgStruct& message) {
  LocalConversation conversation = GetOrCreateLocalConv(message.RecvID, message.SessionType);
  conversation.LatestMsg = ChatViewExt::GetContentText(message);
  conversation.LatestMsgSendTime = message.SendTime;
  ConversationDBUtil::InsertOrUpdateCommonMessage(conversation);

  const auto stored = ChatDbUtil::GetLocalChatLog(message.ClientMsgID);
  if (stored && stored->Status != ChatConst::MsgStatusSending) return;
  // A message that is already stored as being sent is delivered again without a second insert.
  if (!stored) ChatDbUtil::InsertOrUpdateMessage(message);
  Deliver(message, message.AtElem ? message.AtElem->AtUserList : std::vector<std::string>());
}

// Works from the stored copy, so only the ClientMsgID of `message` matters. The status changes to
// MsgStatusSending before the delivery, so calling this again in the meantime does nothing.
void ChatHandler::Resend(const MsgStruct& message) {
  auto stored = ChatDbUtil::GetLocalChatLog(message.ClientMsgID);
  if (!stored || stored->Status != ChatConst::MsgStatusSendFailed) return;
  stored->Status = ChatConst::MsgStatusSending;
  ChatDbUtil::InsertOrUpdateMessage(*stored);
  Deliver(LocalChatLogExt::ToMsgStruct(*stored), {});
}

void ChatHandler::Deliver(const MsgStruct& message, const std::vector<std::string>& mentioned) {
  auto data = net::Transfer::Adapt<pb::MsgData>(message);
  data.set_content(message.Content);
  for (const std::string& userId : mentioned) data.add_atuseridlist(userId);
  SocialHelper::Log("Chat ChatSend msgData", data, " = ");
  auto& notify = core::Context::Services<SocialController>().ChatNotify;
  // A true result only means that an answer can be awaited. On false there is no reply from the
  // server to pass on, hence the null.
  if (net::WsClient::Instance().SendEvent(EventNameConst::ChatSend, data)) {
    notify.AwaitAnswer(data);
  } else {
    notify.FailMessage(message.ClientMsgID, nullptr);
  }
}

std::vector<MsgStruct> ChatHandler::GetHistoryMessageList(const std::string& sourceId,
                                                          std::int32_t sessionType, int count,
                                                          const std::string& startMsgId) {
  // An empty or unknown ID gives the start time 0.
  const auto start = startMsgId.empty() ? std::nullopt : ChatDbUtil::GetLocalChatLog(startMsgId);
  return ChatDbUtil::GetMessageList(sourceId, sessionType, count, start ? start->SendTime : 0,
                                    startMsgId);
}

void ChatHandler::DeleteHistoryMessageList(const std::string& sourceId, std::int32_t sessionType) {
  ChatDbUtil::DeleteMessageList(sourceId, sessionType);
}

LocalConversation ChatHandler::GetOrCreateLocalConv(const std::string& sourceId,
                                                    std::int32_t sessionType) {
  return ConversationDBUtil::GetOrCreateConv(sourceId, sessionType);
}

// Rounds down to whole units. For example, 7,500 s gives 2 hours and a rest of 300 s, so 5
// minutes, while 7,200 s leaves no minutes and uses the shorter text. From 86,400 s on, only days
// are shown: 100,000 s gives 1 day. Negative ages count as "just now".
std::string ChatHandler::GetIntervalByStamp(std::int64_t seconds) {
  constexpr std::int64_t Minute = 60, Hour = 3600, Day = 86'400;
  if (seconds < Minute) return engine::Localise("label_chat_justnow");
  if (seconds < Hour) return engine::Localise("label_chat_min", seconds / Minute);
  if (seconds >= Day) return engine::Localise("label_chat_day", seconds / Day);
  const std::int64_t hours = seconds / Hour, minutes = seconds % Hour / Minute;
  return minutes > 0 ? engine::Localise("label_chat_hourmin", hours, minutes)
                     : engine::Localise("label_chat_hour", hours);
}

// The serialized team is binary, which a JSON string cannot hold reliably, so it is encoded as
// Base64 first. ReadBattleTeam undoes these steps in reverse and needs the same key, "group".
ChatCardElem ChatCardHandler::CreateBattleTeamChatCard(const LocalGroup& team) {
  const std::string bytes = GroupConvert::LocalToServerData(team).SerializeAsString();
  const boost::json::object details{{"group", engine::EncodeBase64(bytes)}};
  return {ChatCardType::BattleTeam, boost::json::serialize(details)};
}

std::optional<pb::GroupInfo> ChatCardHandler::ReadBattleTeam(const ChatCardElem& card) {
  // The size is checked before parsing, so an oversized card costs no further work.
  if (card.ChatCardType != ChatCardType::BattleTeam || card.Details.size() > LongestCard) {
    return std::nullopt;
  }
  // With an error code, parse reports malformed text here instead of throwing.
  boost::json::error_code error;
  const boost::json::value details = boost::json::parse(card.Details, error);
  const auto* const object = error ? nullptr : details.if_object();
  const auto* const text = object ? object->if_contains("group") : nullptr;
  if (!text || !text->is_string()) return std::nullopt;
  const auto bytes = engine::DecodeBase64(text->get_string());
  pb::GroupInfo team;
  if (!bytes || !ParseMessage(*bytes, team)) return std::nullopt;
  return team;
}

// Takes the message by value, so the IDs, type and elements set here do not change the caller's
// message.
void ChatIntegration::SendNormalMessage(MsgStruct message, const std::string& sourceId,
                                        std::int32_t sessionType) {
  BasicSetupMsg(message, sourceId, sessionType);
  // An AtElem with an empty list counts as no mention. ChatInput leaves one behind when the player
  // deletes the last mention. If there are both mentions and a quote, the type is AtText and the
  // quote travels inside AtElem.
  if (message.AtElem && !message.AtElem->AtUserList.empty()) {
    message.ContentType = Constant::AtText;
    message.AtElem->Text = message.Content;
    if (message.QuoteElem) message.AtElem->QuoteMessage = message.QuoteElem->QuoteMessage;
  } else if (message.QuoteElem) {
    message.ContentType = Constant::Quote;
    message.QuoteElem->Text = message.Content;
  } else {
    message.ContentType = Constant::Text;
  }
  message.WriteElement();
  chat.Send(message);
}

// A revoke is a message of its own, with its own ClientMsgID, and takes the same path through
// Send. Its content is the ID of the message to revoke.
void ChatIntegration::SendRevokeMsg(const std::string& revokeMsgId, const std::string& sourceId,
                                    std::int32_t sessionType) {
  MsgStruct message = CreateBasicMsgModel(Constant::Revoke, sourceId, sessionType);
  message.Content = revokeMsgId;
  chat.Send(message);
}

std::string ChatIntegration::SendShareBattleTeamMessage(const LocalGroup& team,
                                                        const std::string& sourceId,
                                                        std::int32_t sessionType) {
  MsgStruct message = CreateBasicMsgModel(Constant::Card, sourceId, sessionType);
  message.ChatCardElem = ChatCardHandler::CreateBattleTeamChatCard(team);
  message.WriteElement();
  chat.Send(message);
  return message.ClientMsgID;
}

// Needs the stored message to hand it to the conversation handler, so an unknown ID changes
// nothing.
void ChatIntegration::DeleteMsg(const std::string& clientMsgId) {
  const auto message = ChatDbUtil::GetLocalChatLog(clientMsgId);
  auto& conversations = core::Context::Services<SocialController>().ConvHandler;
  if (message) conversations.ForgetMessage(*message);
}

// Leaves the content and the elements to the caller, who must fill them in before Send.
MsgStruct ChatIntegration::CreateBasicMsgModel(std::int32_t contentType,
                                               const std::string& sourceId,
                                               std::int32_t sessionType) {
  MsgStruct message;
  BasicSetupMsg(message, sourceId, sessionType);
  message.ContentType = contentType;
  return message;
}

}  // namespace racer::social
