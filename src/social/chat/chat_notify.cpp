/*
 * Turns the server's replies and pushed messages into rows of the local database, conversation
 * updates and events for the screens. A sent message gets an entry in `unanswered`, which first
 * waits for the reply and then for the server's copy. A refusal, a lost connection or a timeout
 * ends the wait as well. Incoming messages, including those copies, go through
 * OnHandleNotifyMessages, which ends the wait, applies a Revoke and updates the storage before it
 * raises OnRecvNewMessage. Failures end in FailMessage.
 */
#include "social/chat/chat_notify.h"

#include "core/events/event_bus.h"
#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/task/waits.h"
#include "net/copy/transfer.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/base/social_helper.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/chat_view_ext.h"
#include "social/chat/conversation_handler.h"

namespace racer::social {

using engine::Bind;
using net::SentRequests;

namespace {

// An option that the message does not carry counts as on.
bool IsOn(const pb::MsgData& data, const char* option) {
  return engine::GetValue(data.options(), option, true);
}

// Whether a notification is hidden in chats. Only notifications about new friends and groups are
// shown.
bool IsHidden(std::int32_t contentType) {
  // Both ranges include their ends. A type outside NotifyBegin to NotifyEnd does not count as a
  // notification and is not hidden.
  return contentType >= Constant::NotifyBegin && contentType <= Constant::NotifyEnd &&
         contentType != Constant::FriendAddedNotification &&
         (contentType < Constant::GroupNotificationBegin ||
          contentType > Constant::GroupNotificationEnd);
}

// Takes the ID by value, because the coroutine still needs it when the caller's string is gone.
engine::Task<> CallLater(engine::Delegate<void(const std::string&)> giveUp, std::string clientMsgId,
                         float seconds) {
  co_await engine::RealSeconds(seconds);
  giveUp(clientMsgId);
}

}  // namespace

ChatNotify::ChatNotify() {
  routes.On(EventNameConst::ChatSend, Bind<&ChatNotify::OnHandleChatSend>(this));
  routes.On(EventNameConst::ImMsgReceive, Bind<&ChatNotify::OnHandleNotifyMessages>(this));
  core::Bus().Subscribe(Bind<&ChatNotify::OnStateReceived>(this));
}

// If player 7 writes to 10, both that message and the answer have the source 10 on the device of
// player 7. This keeps both directions in one conversation.
std::string ChatNotify::GetSourceId(const MsgStruct& message) {
  if (message.SessionType != ChatConst::SingleChatType) return message.GroupID;
  return message.SendID == SocialHelper::UserId() ? message.RecvID : message.SendID;
}

void ChatNotify::AwaitAnswer(const pb::MsgData& message) {
  Await(message, SentRequests::Instance().Follow(Bind<&ChatNotify::OnSent>(this)), false);
}

// Replaces an earlier wait for the same ID, so that an ID has at most one entry. The message and
// the ticket are passed by value, because OnHandleChatSend takes them from the very entry that
// EndWaiting erases. The server has 10 seconds to answer and, once it has accepted the message, 1
// second to send the copy.
void ChatNotify::Await(pb::MsgData message, SentRequests::Ticket sent, bool isAccepted) {
  constexpr float AnswerTime = 10, CopyTime = 1;
  const std::string& id = message.clientmsgid();
  EndWaiting(id);
  const auto giveUp = Bind<&ChatNotify::GiveUp>(this);
  // The ID must be copied into the task before the next line moves the message that `id` points
  // into.
  const auto timeout = engine::StartTask(CallLater(giveUp, id, isAccepted ? CopyTime : AnswerTime));
  unanswered.push_back({std::move(message), std::move(sent), isAccepted, timeout});
}

std::vector<ChatNotify::Unanswered>::iterator ChatNotify::FindUnanswered(
    const std::string& clientMsgId) {
  return std::ranges::find_if(
      unanswered, [&](const Unanswered& one) { return one.message.clientmsgid() == clientMsgId; });
}

// Stops the timer together with the entry. Otherwise, the timer would call GiveUp for an ID
// without an entry. Does nothing if nobody waits for the ID.
void ChatNotify::EndWaiting(const std::string& clientMsgId) {
  const auto found = FindUnanswered(clientMsgId);
  if (found == unanswered.end()) return;
  engine::StopTask(found->timeout);
  unanswered.erase(found);
}

// Needs an entry for the ID, and copies it because EndWaiting erases it. If the server had
// accepted the message, the kept message is handled as if it were the copy, so it counts as sent.
// Otherwise, it fails without a reply.
void ChatNotify::GiveUp(const std::string& clientMsgId) {
  const Unanswered one = *FindUnanswered(clientMsgId);
  EndWaiting(clientMsgId);
  one.isAccepted ? OnHandleNotifyMessages(one.message) : FailMessage(clientMsgId, nullptr);
}

void ChatNotify::OnSent(const net::SentRequest& request) {
  // Compares addresses, because the ticket of an entry points to the request itself.
  const auto one = std::ranges::find(unanswered, &request,
                                     [](const Unanswered& other) { return other.sent.get(); });
  // Passes a copy of the ID, because GiveUp erases the entry that holds it.
  if (request.state == net::SentRequest::Lost && one != unanswered.end())
    GiveUp(std::string(one->message.clientmsgid()));
}

// Marks messages as failed that were being sent when the game last ended, unless their copies have
// arrived by now.
void ChatNotify::OnStateReceived(const core::EventStateReceived&) {
  // Skips messages that still have an entry, because their own timers decide about them.
  for (const LocalChatLog& message : ChatDbUtil::GetSendingMessages()) {
    const std::string& id = message.ClientMsgID;
    if (FindUnanswered(id) == unanswered.end()) FailMessage(id, nullptr);
  }
}

// Finds the message by its ID or, because a refusal may lack the ID, by the request that was
// answered.
void ChatNotify::OnHandleChatSend(const pb::MsgDataResp& reply, std::int32_t errCode) {
  auto& requests = SentRequests::Instance();
  pb::MsgDataResp answer = reply;
  answer.set_errcode(errCode);
  // An ID in the reply decides which request was answered. If nobody waits for that ID, null is
  // set, so that the reply is not taken for the answer to another request.
  if (!reply.clientmsgid().empty()) {
    const auto named = FindUnanswered(reply.clientmsgid());
    requests.SetAnswered(named == unanswered.end() ? nullptr : named->sent);
  }
  const auto awaited = std::ranges::find(unanswered, requests.GetAnswered(), &Unanswered::sent);
  if (awaited != unanswered.end()) {
    // Success does not end the wait, but starts the shorter one for the copy.
    if (errCode == 0) return Await(awaited->message, awaited->sent, true);
    answer.set_clientmsgid(awaited->message.clientmsgid());
  }
  // If the copy came before the reply, the entry is already gone, and a success changes nothing
  // here. A refusal with an ID still reaches FailMessage.
  EndWaiting(answer.clientmsgid());
  if (errCode != 0) FailMessage(answer.clientmsgid(), &answer);
}

// Updates the database before raising the event, so that listeners can read the new state from it.
void ChatNotify::FailMessage(const std::string& clientMsgId, const pb::MsgDataResp* reply) {
  auto stored = ChatDbUtil::GetLocalChatLog(clientMsgId);
  if (!stored) return Listener.OnSendMessageError(reply, nullptr);
  stored->Status = ChatConst::MsgStatusSendFailed;
  // Deletes a failed Revoke, because it would appear in the chat as if it had succeeded.
  if (stored->ContentType == Constant::Revoke) {
    core::Context::Services<SocialController>().ConvHandler.ForgetMessage(*stored);
  } else {
    ChatDbUtil::InsertOrUpdateMessage(*stored);
  }
  const MsgStruct message = LocalChatLogExt::ToMsgStruct(*stored);
  Listener.OnSendMessageError(reply, &message);
}

void ChatNotify::OnHandleNotifyMessages(const pb::MsgData& data) {
  SocialHelper::Log("Chat OnHandleNotifyMessages msgData", data, " = ");
  if (data.clientmsgid().empty()) return engine::LogError("No ClientMsgID Message.");
  auto message = net::Transfer::Adapt<MsgStruct>(data);
  message.Content = data.content();
  message.Status = ChatConst::MsgStatusSendSuccess;
  message.ReadElement();
  if (message.AtElem) {
    const auto& mentioned = message.AtElem->AtUserList;
    message.AtElem->IsAtSelf =
        std::ranges::find(mentioned, SocialHelper::UserId()) != mentioned.end();
  }

  // Must be read before the message is stored, because it decides whether the message is new.
  const auto stored = ChatDbUtil::GetLocalChatLog(message.ClientMsgID);
  // A message must not replace the row of another sender. The check comes before EndWaiting, so
  // that a rejected message does not end the wait for the real copy.
  if (stored && stored->SendID != message.SendID) {
    return engine::LogError(
        fmt::format("{} sends a message of {}", message.SendID, stored->SendID));
  }
  EndWaiting(message.ClientMsgID);
  if (message.ContentType == Constant::Revoke) RevokeMessage(message);
  if (UpdateLocalStorage(data, message, !stored)) {
    SocialHelper::Log("newMessages data", data);
    Listener.OnRecvNewMessage(message);
  }
}

// Players can only revoke their own messages. The system can revoke any.
void ChatNotify::RevokeMessage(const MsgStruct& revoke) {
  // Content is the ID of the message to revoke. Stored rows have the source ID in RecvID: a
  // private message from 10 has RecvID 10, which equals the source of a Revoke that 10 sends in
  // that chat.
  auto stored = ChatDbUtil::GetCommonMessage(revoke.Content);
  if (!stored) return;
  const bool isOwner = stored->SendID == revoke.SendID &&
                       stored->SessionType == revoke.SessionType &&
                       stored->RecvID == GetSourceId(revoke);
  if (!isOwner && revoke.MsgFrom != ChatConst::SysMsgType) return;
  stored->Status = ChatConst::MsgStatusRevoked;
  ChatDbUtil::UpdateLocalChatLog(*stored);
  Listener.OnRevokeMessage(revoke);
}

// Returns whether the screens must be notified.
bool ChatNotify::UpdateLocalStorage(const pb::MsgData& data, MsgStruct& message, bool isNew) {
  if (IsHidden(message.ContentType)) return false;
  const bool isSelfSend = message.SendID == SocialHelper::UserId();
  const bool updates = IsOn(data, ChatConst::IsConversationUpdate);
  if (IsOn(data, ChatConst::History)) {
    // Kept in the history, but marked, because it does not appear in the conversation list.
    if (!updates) message.Status = ChatConst::MsgStatusFiltered;
    // Starts from the stored row, so that fields that Adapt does not set keep their values. RecvID
    // is then replaced by the source ID, which RevokeMessage and
    // ConversationHandler::ForgetMessage rely on.
    LocalChatLog row = ChatDbUtil::GetLocalChatLog(message.ClientMsgID).value_or(LocalChatLog());
    net::Transfer::Adapt(message, row);
    row.RecvID = GetSourceId(message);
    ChatDbUtil::InsertOrUpdateMessage(row);
  }
  // The row may be stored by now even though the result is false.
  if (!updates || (isSelfSend && !IsOn(data, ChatConst::IsSenderConversationUpdate))) return false;
  if (ChatUtil::GetConvIDBySessionType("", message.SessionType).empty()) return false;
  UpdateConversation(data, message, isNew);
  return true;
}

// Only counts new messages as unread, because the server may resend messages. After a crash, it
// even resends messages that the player has read.
void ChatNotify::UpdateConversation(const pb::MsgData& data, const MsgStruct& message, bool isNew) {
  const bool isSelfSend = message.SendID == SocialHelper::UserId();
  LocalConversation conversation =
      ConversationDBUtil::GetOrCreateConv(GetSourceId(message), message.SessionType);
  // A new mention is marked even if the conversation is muted, although the unread count below
  // then stays the same.
  if (isNew && message.AtElem && message.AtElem->IsAtSelf) {
    conversation.GroupAtType = AtConstant::AtMe;
  }
  conversation.LatestMsg = ChatViewExt::GetContentText(message);
  conversation.LatestMsgSendTime = message.SendTime;
  const bool isUnread = isNew && !isSelfSend && IsOn(data, ChatConst::IsUnreadCount) &&
                        conversation.RecvMsgOpt == ChatConst::ReceiveMessage;
  if (isUnread) ++conversation.UnreadCount;
  // GetOrCreateConv only builds a missing conversation in memory, so this line is also what adds
  // it to the database.
  ConversationDBUtil::InsertOrUpdateCommonMessage(conversation);
  auto& conversations = core::Context::Services<SocialController>().ConvHandler;
  conversations.Listener.OnConvChanged(conversation);
  conversations.CheckRedChat();
}

}  // namespace racer::social
