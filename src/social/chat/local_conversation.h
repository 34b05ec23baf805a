#pragma once

#include <cstdint>
#include <string>
#include <tuple>
#include <vector>

#include "engine/data/type_description.h"

namespace racer::social {

// An entry in the player's chat list. The settings come from the server. The client itself keeps
// track of unread messages, mentions and the latest message.
struct LocalConversation {
  static constexpr std::string_view PrimaryKey = "ConversationID";

  std::string ConversationID, OwnerUserID;
  std::int32_t RecvMsgOpt = 0, ConversationType = 0;
  std::string UserID, GroupID;  // the other player, or the group
  std::int32_t UnreadCount = 0;
  bool IsPinned = false;
  std::int32_t GroupAtType = 0;
  std::string LatestMsg;
  std::int64_t LatestMsgSendTime = 0;

  // Compares only the fields that the server sends.
  bool operator==(const LocalConversation& other) const {
    const auto key = [](const LocalConversation& one) {
      return std::tie(one.ConversationID, one.ConversationType, one.OwnerUserID, one.RecvMsgOpt,
                      one.UserID, one.GroupID, one.IsPinned);
    };
    return key(*this) == key(other);
  }

  BOOST_DESCRIBE_CLASS(LocalConversation, (),
                       (ConversationID, OwnerUserID, RecvMsgOpt, ConversationType, UserID, GroupID,
                        UnreadCount, IsPinned, GroupAtType, LatestMsg, LatestMsgSendTime),
                       (), ())
};

// A conversation as shown in lists.
struct ConversationViewModel {
  std::string ConversationID;
  std::int32_t SessionType = 0;
  std::string Name, FaceUrl;  // the player's or the group's
  std::string LatestMsg;
  std::int64_t LatestMsgSendTime = 0;
  std::string UserID, GroupID;
  std::int32_t UnreadCount = 0, RecvMsgOpt = 0;
  bool IsPinned = false;
  std::int32_t GroupAtType = 0;

  const std::string& GetDisplayName() const { return Name.empty() ? ConversationID : Name; }
  const std::string& GetSourceId() const { return UserID.empty() ? GroupID : UserID; }

  BOOST_DESCRIBE_CLASS(ConversationViewModel, (),
                       (ConversationID, LatestMsg, LatestMsgSendTime, UserID, GroupID, UnreadCount,
                        RecvMsgOpt, IsPinned, GroupAtType),
                       (), ())
};

}  // namespace racer::social
