/*
 * Keeps the list of conversations in the local database and in step with the server. The player's
 * actions change the database at once, then the request is sent or has just been sent, and a
 * rollback undoes the change if it is refused. Pushes from the server are merged with what only
 * the device knows, such as unread counts and latest messages. After a change, the listener is
 * told: OnConvChanged for one conversation, OnConvSync if the list itself may differ. The red dot
 * is updated where the number of unread messages may have changed.
 */
#include "social/chat/conversation_handler.h"

#include <unordered_map>

#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/event_change_lang.h"
#include "core/log/game_log.h"
#include "core/services/context.h"
#include "engine/data/localisation.h"
#include "net/copy/transfer.h"
#include "net/db/db.h"
#include "net/push/refusals.h"
#include "net/ws/ws_client.h"
#include "social/base/constant.h"
#include "social/base/event_name_const.h"
#include "social/base/social_controller.h"
#include "social/base/social_helper.h"
#include "social/base/ws_utils.h"
#include "social/chat/chat_const.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/chat_view_ext.h"
#include "social/groups/group_db.h"
#include "social/user/user_db.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {

using engine::Bind;
using net::DB;

namespace {

// Copies only the field that the request is about, because the rest of its conversation may be out
// of date. Other field types are ignored: unread counts and mentions come from the local row
// anyway.
void TakeOver(const pb::ModifyConversationFieldReq& change, LocalConversation& conversation) {
  const pb::Conversation& wanted = change.conversation();
  if (change.fieldtype() == ChatConst::FieldIsPinned) conversation.IsPinned = wanted.ispinned();
  if (change.fieldtype() == ChatConst::FieldRecvMsgOpt) {
    conversation.RecvMsgOpt = wanted.recvmsgopt();
  }
}

}  // namespace

// Pinned conversations come first, and within both groups the one with the newest message.
std::vector<LocalConversation> ConversationDBUtil::GetAllLocalConversationList() {
  return DB::Query<LocalConversation>().OrderBy("IsPinned desc, LatestMsgSendTime desc").ToList();
}

std::optional<LocalConversation> ConversationDBUtil::GetLocalConversation(
    const std::string& convId) {
  return DB::Get<LocalConversation>(convId);
}

void ConversationDBUtil::DeleteLocalConversation(const std::string& convId) {
  DB::DeletePrimaryKey<LocalConversation>(convId);
}

// Replaces the whole row, so callers must read the conversation, change it and pass it back
// complete.
void ConversationDBUtil::InsertOrUpdateCommonMessage(const LocalConversation& conversation) {
  core::GameLogManager::Instance().Log(
      fmt::format("InsertOrUpdateCommonMessage conversation = {} | {}", conversation.ConversationID,
                  conversation.LatestMsg));
  DB::InsertOrReplace(conversation);
}

// Only builds the conversation. The caller has to store it.
LocalConversation ConversationDBUtil::CreateConv(const std::string& convId,
                                                 const std::string& sourceId,
                                                 std::int32_t sessionType) {
  LocalConversation conversation;
  conversation.ConversationID = convId;
  conversation.ConversationType = sessionType;
  if (sessionType == ChatConst::SingleChatType) {
    SingleSetupConv(conversation, sourceId);
  } else {
    GroupSetupConv(conversation, sourceId);
  }
  return conversation;
}

LocalConversation ConversationDBUtil::GetOrCreateConv(const std::string& sourceId,
                                                      std::int32_t sessionType) {
  const std::string convId = ChatUtil::GetConvIDBySessionType(sourceId, sessionType);
  // The argument of value_or is evaluated even if the conversation exists, so CreateConv must not
  // store anything or notify anyone.
  return GetLocalConversation(convId).value_or(CreateConv(convId, sourceId, sessionType));
}

// Saves the fields that the device keeps itself from being overwritten by the server's version,
// while settings such as pinning come from the server. A new field that only the device knows must
// be added here, or a sync would reset it.
void ConversationDBUtil::AdaptLocalData(LocalConversation& serverData,
                                        const LocalConversation& localData) {
  serverData.UnreadCount = localData.UnreadCount;
  serverData.GroupAtType = localData.GroupAtType;
  serverData.LatestMsg = localData.LatestMsg;
  serverData.LatestMsgSendTime = localData.LatestMsgSendTime;
}

ConversationViewModel ConversationDBUtil::Transfer(const LocalConversation& conversation) {
  auto model = net::Transfer::Adapt<ConversationViewModel>(conversation);
  // Set by hand, because the two types use different names for this field.
  model.SessionType = conversation.ConversationType;
  if (!conversation.GroupID.empty()) {
    // If the player is no longer in the group, the name and picture stay as Adapt left them.
    if (const auto group = GroupDB::GetJoinedGroup(conversation.GroupID)) {
      model.Name = group->GroupName;
      model.FaceUrl = group->FaceURL;
    }
  }
  if (!conversation.UserID.empty()) {
    const net::LocalUser user = UserDB::GetUserInfo(conversation.UserID);
    model.Name = user.Nickname;
    model.FaceUrl = user.FaceURL;
  }
  return model;
}

ConversationHandler::ConversationHandler(Group& groups) {
  routes.On(EventNameConst::TopicConvSync,
            Bind<&ConversationHandler::OnHandleConversationSyncBack>(this));
  routes.On(EventNameConst::ConvNotification,
            Bind<&ConversationHandler::OnHandleNotifyMessages>(this));
  // Expect can work from the request alone. The rollback of a deletion needs the deleted rows,
  // which its request does not contain, so the outcome below has none.
  changes.Persist(EventNameConst::ConversationFieldUpdate,
                  Bind<&ConversationHandler::Expect>(this));
  deletions.Persist(EventNameConst::ConversationDelete,
                    [](const pb::DelConversationReq&) { return net::ReliableRequests::Outcome(); });
  groups.listener.OnJoinedGroupAdded += Bind<&ConversationHandler::OnJoinedGroupChanged>(this);
  groups.listener.OnJoinedGroupDeleted += Bind<&ConversationHandler::OnJoinedGroupChanged>(this);
  core::Bus().Subscribe(Bind<&ConversationHandler::OnChangeLang>(this));
}

LocalConversation ConversationHandler::Transfer(const pb::Conversation& conversation) {
  return net::Transfer::Adapt<LocalConversation>(conversation);
}

// Keeps conversations that are missing in the push, because the server only knows conversations
// with settings.
void ConversationHandler::OnHandleConversationSyncBack(const pb::SyncConversationResp& sync) {
  core::GameLogManager::Instance().Log(fmt::format(
      "OnHandleConversationSyncBack resp.Conversations => {}", sync.conversationlist_size()));
  std::vector<LocalConversation> sent;
  for (const auto& conversation : sync.conversationlist()) sent.push_back(Transfer(conversation));
  const std::vector<LocalConversation> stored = DB::Query<LocalConversation>().ToList();
  // Points into `stored`, which must therefore stay unchanged until the end of the method.
  std::unordered_map<std::string, const LocalConversation*> known;
  for (const LocalConversation& one : stored) known.emplace(one.ConversationID, &one);
  // Applies the player's latest changes again, because the server may have sent the list before it
  // received them.
  for (const auto& deletion : deletions.GetWaiting<pb::DelConversationReq>()) {
    std::erase_if(sent, [&](const LocalConversation& one) {
      return one.ConversationID == deletion.conversationid();
    });
  }
  // Must come before the comparison, so that the diff already sees the player's own pinning and
  // muting.
  for (const auto& change : changes.GetWaiting<pb::ModifyConversationFieldReq>()) {
    for (LocalConversation& one : sent) {
      if (one.ConversationID == change.conversation().conversationid()) TakeOver(change, one);
    }
  }

  // If the server sends conversations 1 and 2 and the device has 2 and 3, then 1 is added, 2 is
  // rewritten if it has changed, and 3 stays. The indices refer to `sent`.
  const auto diff = WSUtils::CheckDiff(sent, stored, &LocalConversation::ConversationID);
  std::vector<LocalConversation> added;
  for (const int i : diff.aInBNot) added.push_back(sent[i]);
  for (const int i : diff.changes) {
    // A changed conversation is in both lists, so at() finds it.
    ConversationDBUtil::AdaptLocalData(sent[i], *known.at(sent[i].ConversationID));
    added.push_back(sent[i]);
  }
  DB::InsertOrReplaceAll(added);
  if (!added.empty()) Listener.OnConvSync();
  CheckRedChat();
}

void ConversationHandler::OnHandleNotifyMessages(const pb::TipsComm& tips) {
  SocialHelper::Log("ConversationHandler OnHandleNotifyMessages msgData", tips, " = ");
  if (tips.tipstype() != Constant::ConversationChangeNotification) return;
  OnConversationChangeNotification(ReadTips<pb::ConversationUpdateTips>(
      tips, "OnConversationChangeNotification conversationUpdateTips", " = "));
}

void ConversationHandler::OnConversationChangeNotification(
    const pb::ConversationUpdateTips& update) {
  LocalConversation conversation = Transfer(update.conversation());
  if (conversation.ConversationID.empty()) return;
  const auto known = ConversationDBUtil::GetLocalConversation(conversation.ConversationID);
  // Must happen before storing, because the stored row is about to be replaced.
  if (known) ConversationDBUtil::AdaptLocalData(conversation, *known);
  ConversationDBUtil::InsertOrUpdateCommonMessage(conversation);
  // A conversation that was unknown adds a row to the list, so the whole list has to be refreshed.
  if (known) {
    Listener.OnConvChanged(conversation);
  } else {
    Listener.OnConvSync();
  }
  CheckRedChat();
}

net::ReliableRequests::Outcome ConversationHandler::Expect(
    const pb::ModifyConversationFieldReq& change) {
  // Captures a copy of the request, because the rollback may run long after the caller's request
  // is gone.
  return {.rollBack = [this, change] { RollBack(change); }};
}

// Only reverts pinning and muting. If the server refuses to mark messages as read, the player need
// not know.
void ConversationHandler::RollBack(const pb::ModifyConversationFieldReq& change) {
  // The request only contains the wanted value, so the old one is derived as its opposite: a
  // refused pinning unpins the conversation, and a refused muting makes it notify again.
  const bool isPin = change.fieldtype() == ChatConst::FieldIsPinned;
  if (!isPin && change.fieldtype() != ChatConst::FieldRecvMsgOpt) return;
  core::TipsDialog::ShowDialog(engine::Localise("unknown_error"));
  const pb::Conversation& wanted = change.conversation();
  auto conversation = ConversationDBUtil::GetLocalConversation(wanted.conversationid());
  // The conversation may have been deleted since. The player has then already seen the message,
  // and there is nothing to revert.
  if (!conversation) return;
  if (isPin) {
    conversation->IsPinned = !wanted.ispinned();
  } else {
    const bool isUnmuted = wanted.recvmsgopt() == ChatConst::ReceiveMessage;
    conversation->RecvMsgOpt =
        isUnmuted ? ChatConst::ReceiveNotNotifyMessage : ChatConst::ReceiveMessage;
  }
  ConversationDBUtil::InsertOrUpdateCommonMessage(*conversation);
  Listener.OnConvSync();
  CheckRedChat();
}

// Keeps the conversation if new messages have created it again since.
void ConversationHandler::Restore(const std::optional<LocalConversation>& conversation,
                                  const std::vector<LocalChatLog>& messages) {
  // Puts the messages back next to those that have arrived since, because only rows with the same
  // key are replaced.
  DB::InsertOrReplaceAll(messages);
  if (conversation && !ConversationDBUtil::GetLocalConversation(conversation->ConversationID)) {
    ConversationDBUtil::InsertOrUpdateCommonMessage(*conversation);
  }
  Listener.OnConvSync();
  CheckRedChat();
}

// Sends the whole conversation, and the field type tells which of its fields is meant. RollBack
// uses the same type to decide what to revert.
void ConversationHandler::ModifyConv(const pb::Conversation& conversation, std::int32_t fieldType,
                                     const std::string& operationId) {
  pb::ModifyConversationFieldReq request;
  *request.mutable_conversation() = conversation;
  request.set_fieldtype(fieldType);
  request.set_operationid(operationId);
  request.add_useridlist(SocialHelper::UserId());
  changes.Send(EventNameConst::ConversationFieldUpdate, request, Expect(request));
}

// Always resends the deletion after a dropped connection. The server's list does not show whether
// the deletion has arrived, because new messages may have created the conversation again.
void ConversationHandler::DelConv(const std::string& convId, std::function<void()> rollBack) {
  // The request only names the conversation, so whatever is needed to undo the deletion must be
  // held by `rollBack`.
  pb::DelConversationReq request;
  request.set_owneruserid(SocialHelper::UserId());
  request.set_conversationid(convId);
  deletions.Send(EventNameConst::ConversationDelete, request, {.rollBack = std::move(rollBack)});
}

// Call it after changing the conversation, because the new value is taken from it.
void ConversationHandler::SendUpdate(const LocalConversation& conversation,
                                     std::int32_t fieldType) {
  ModifyConv(net::Transfer::Adapt<pb::Conversation>(conversation), fieldType,
             SocialHelper::NewOperationId());
}

void ConversationHandler::MarkConversationRead(const std::string& convId) {
  auto conversation = ConversationDBUtil::GetLocalConversation(convId);
  if (!conversation) return;
  // Reads the old value and clears it in one step. The old values decide which requests are sent,
  // and a conversation that was already read causes none.
  const bool wasUnread = std::exchange(conversation->UnreadCount, 0) > 0;
  // Muted conversations have no unread count, but may have mentions.
  const bool wasMentioned = std::exchange(conversation->GroupAtType, AtConstant::AtNormal) != 0;
  if (!wasUnread && !wasMentioned) return;
  ConversationDBUtil::InsertOrUpdateCommonMessage(*conversation);
  // A request covers a single field type, so a conversation with both unread messages and a
  // mention needs two.
  if (wasUnread) SendUpdate(*conversation, ChatConst::FieldUnread);
  if (wasMentioned) SendUpdate(*conversation, ChatConst::FieldGroupAtType);
  Listener.OnConvChanged(*conversation);
  CheckRedChat();
}

void ConversationHandler::MarkConversationPinned(const std::string& convId) {
  auto conversation = ConversationDBUtil::GetLocalConversation(convId);
  if (!conversation) return;
  conversation->IsPinned = !conversation->IsPinned;
  ConversationDBUtil::InsertOrUpdateCommonMessage(*conversation);
  SendUpdate(*conversation, ChatConst::FieldIsPinned);
  // Pinning moves the conversation within the list, so the whole list is refreshed. The red dot
  // stays the same, because pinning does not affect the unread count.
  Listener.OnConvSync();
}

// Sets the given value instead of switching to the opposite, as pinning does. The order of the
// list does not depend on it, so only this conversation is refreshed.
void ConversationHandler::MarkConversationRecvMsgOpt(const std::string& convId,
                                                     std::int32_t recvMsgOpt) {
  auto conversation = ConversationDBUtil::GetLocalConversation(convId);
  if (!conversation) return;
  conversation->RecvMsgOpt = recvMsgOpt;
  ConversationDBUtil::InsertOrUpdateCommonMessage(*conversation);
  SendUpdate(*conversation, ChatConst::FieldRecvMsgOpt);
  Listener.OnConvChanged(*conversation);
  CheckRedChat();
}

void ConversationHandler::DeleteConversation(const std::string& convId, const std::string& sourceId,
                                             std::int32_t sessionType) {
  // Nothing is deleted while the connection is down. The player only sees the failure.
  if (!net::WsClient::Instance().IsConnected()) {
    return net::ShowFailure(EventNameConst::ConversationDelete);
  }
  // The captures read the conversation and its messages now, before the lines below delete them.
  // In the other order, the rollback would have nothing to restore.
  DelConv(convId, [this, conversation = ConversationDBUtil::GetLocalConversation(convId),
                   messages = ChatDbUtil::GetStoredMessages(sourceId, sessionType)] {
    Restore(conversation, messages);
  });
  ConversationDBUtil::DeleteLocalConversation(convId);
  ChatDbUtil::DeleteMessageList(sourceId, sessionType);
  Listener.OnConvSync();
  CheckRedChat();
}

// Removes a single message and, if it was the latest one, shows the one before it in the list.
// RecvID must be the source ID, as ChatNotify stores it.
void ConversationHandler::ForgetMessage(const LocalChatLog& message) {
  ChatDbUtil::DeleteLocalChatLog(message.ClientMsgID);
  auto conversation = ConversationDBUtil::GetLocalConversation(
      ChatUtil::GetConvIDBySessionType(message.RecvID, message.SessionType));
  // If the latest message has the time 500, forgetting one from 300 changes nothing in the list,
  // while one from 500 needs a new latest text.
  if (!conversation || message.SendTime < conversation->LatestMsgSendTime) return;
  // Must follow the deletion above, or it would find the forgotten message again.
  const auto left = ChatDbUtil::GetMessageList(message.RecvID, message.SessionType, 1, 0);
  conversation->LatestMsg = left.empty() ? "" : ChatViewExt::GetContentText(left[0]);
  // If no message is left, the text becomes empty but the time stays, so the conversation keeps
  // its place in the list.
  if (!left.empty()) conversation->LatestMsgSendTime = left[0].SendTime;
  ConversationDBUtil::InsertOrUpdateCommonMessage(*conversation);
  Listener.OnConvChanged(*conversation);
}

// Translates the latest messages in the list, such as "You are friends now", which are stored as
// texts.
void ConversationHandler::OnChangeLang(const core::EventChangeLang&) {
  for (LocalConversation& one : ConversationDBUtil::GetAllLocalConversationList()) {
    const std::string& sourceId = one.GroupID.empty() ? one.UserID : one.GroupID;
    const auto latest = ChatDbUtil::GetMessageList(sourceId, one.ConversationType, 1, 0);
    // If the times differ, the list shows a message that is not the latest stored one, for example
    // because the server asked not to keep it in the history. Its text cannot be made again, so it
    // stays.
    if (latest.empty() || latest[0].SendTime != one.LatestMsgSendTime) continue;
    one.LatestMsg = ChatViewExt::GetContentText(latest[0]);
    ConversationDBUtil::InsertOrUpdateCommonMessage(one);
  }
  Listener.OnConvSync();
}

// The dot shows the number of unread messages. Teams, and groups that the player has left, do not
// count.
void ConversationHandler::ShowRedChat() {
  // The sum is limited before it is narrowed to 32 bits. For example, 700 and 600 unread messages
  // add up to 1300 and are shown as 999.
  constexpr std::int64_t MaxCounted = 999;
  std::int64_t unread = 0;
  for (const LocalConversation& one :
       DB::Query<LocalConversation>().Where("UnreadCount > 0").ToList()) {
    // Single chats count, and groups are decided below. Any other type of conversation does not
    // count.
    bool counts = one.ConversationType == ChatConst::SingleChatType;
    if (ChatConst::IsGroupChatType(one.ConversationType)) {
      const auto group = GroupDB::GetJoinedGroup(one.GroupID);
      // GetJoinedGroup finds nothing for a group that the player has left, which makes this false.
      counts = group && !group->Is(GroupType::Team);
    }
    if (counts) unread += one.UnreadCount;
  }
  core::Context::Services<ui::RedDotManager>().SetInvoke(
      std::string(ui::RedDotConst::HomeSocialTab) + ".2",
      static_cast<std::int32_t>(std::min(unread, MaxCounted)), false);
}

// Updates the list and the red dot, because the chat of a clan that the player has left is hidden
// and no longer counts.
void ConversationHandler::OnJoinedGroupChanged(const LocalGroup&) {
  Listener.OnConvSync();
  CheckRedChat();
}

}  // namespace racer::social
