#pragma once

#include <optional>

#include "net/push/reliable_requests.h"
#include "net/push/routes.h"
#include "social/base/end_of_frame_action.h"
#include "social/chat/chat_db_util.h"
#include "social/chat/local_conversation.h"

namespace racer::core {
struct EventChangeLang;
}
namespace racer::social {

class Group;
struct LocalGroup;

// Accesses the conversations in the player's database.
struct ConversationDBUtil {
  // Pinned conversations come first, and then the newest.
  static std::vector<LocalConversation> GetAllLocalConversationList();
  static std::optional<LocalConversation> GetLocalConversation(const std::string& convId);
  static void DeleteLocalConversation(const std::string& convId);
  static void InsertOrUpdateCommonMessage(const LocalConversation& conversation);

  // Creates a conversation without storing it.
  static LocalConversation CreateConv(const std::string& convId, const std::string& sourceId,
                                      std::int32_t sessionType);
  static LocalConversation GetOrCreateConv(const std::string& sourceId, std::int32_t sessionType);
  static void SingleSetupConv(LocalConversation& conversation, const std::string& sourceId) {
    conversation.UserID = sourceId;
  }
  static void GroupSetupConv(LocalConversation& conversation, const std::string& sourceId) {
    conversation.GroupID = sourceId;
  }

  // Copies the fields that only the client knows into the server's record.
  static void AdaptLocalData(LocalConversation& serverData, const LocalConversation& localData);
  static ConversationViewModel Transfer(const LocalConversation& conversation);
};

struct ConvNotifyListener {
  engine::Event<const LocalConversation&> OnConvChanged;
  engine::Event<> OnConvSync;  // the whole list has changed
};

// Manages the player's chat list, which both the server and the player change. Changes are stored
// before the listener is notified.
class ConversationHandler : public engine::Tracked {
 public:
  ConvNotifyListener Listener;

  explicit ConversationHandler(Group& groups);

  void MarkConversationRead(const std::string& convId);
  void MarkConversationPinned(const std::string& convId);  // pins or unpins it
  void MarkConversationRecvMsgOpt(const std::string& convId, std::int32_t recvMsgOpt);
  // Also deletes all messages. Everything is restored if the server refuses.
  void DeleteConversation(const std::string& convId, const std::string& sourceId,
                          std::int32_t sessionType);

  // Deletes the message on this device. If it was the latest one, the list shows the one before it.
  void ForgetMessage(const LocalChatLog& message);

  void ModifyConv(const pb::Conversation& conversation, std::int32_t fieldType,
                  const std::string& operationId);
  void DelConv(const std::string& convId, std::function<void()> rollBack = {});
  // Updates the red dot for unread messages.
  void CheckRedChat() { dot.Ask(); }
  static LocalConversation Transfer(const pb::Conversation& conversation);

 private:
  void OnHandleConversationSyncBack(const pb::SyncConversationResp& sync);
  void OnHandleNotifyMessages(const pb::TipsComm& tips);
  void OnConversationChangeNotification(const pb::ConversationUpdateTips& update);
  void OnJoinedGroupChanged(const LocalGroup& group);
  void OnChangeLang(const core::EventChangeLang&);
  void SendUpdate(const LocalConversation& conversation, std::int32_t fieldType);
  net::ReliableRequests::Outcome Expect(const pb::ModifyConversationFieldReq& change);
  void RollBack(const pb::ModifyConversationFieldReq& change);
  void Restore(const std::optional<LocalConversation>& conversation,
               const std::vector<LocalChatLog>& messages);
  void ShowRedChat();

  EndOfFrameAction dot{[this] { ShowRedChat(); }};
  net::Routes routes;
  net::ReliableRequests changes, deletions;
};

}  // namespace racer::social
