#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/type_description.h"

namespace racer::social {

struct MsgStruct;

// The content of a message that mentions players. It may also quote another message.
struct AtElem {
  std::string Text;
  std::vector<std::string> AtUserList;  // user IDs, or AtConstant::AtAllName
  std::shared_ptr<MsgStruct> QuoteMessage;
  bool IsAtSelf = false;  // set when the message arrives

  BOOST_DESCRIBE_CLASS(AtElem, (), (Text, AtUserList, QuoteMessage, IsAtSelf), (), ())
};

struct QuoteElem {
  std::string Text;
  std::shared_ptr<MsgStruct> QuoteMessage;

  BOOST_DESCRIBE_CLASS(QuoteElem, (), (Text, QuoteMessage), (), ())
};

enum class ChatCardType { None = 0, BattleTeam = 1 };
BOOST_DESCRIBE_ENUM(ChatCardType, None, BattleTeam)

struct ChatCardElem {
  social::ChatCardType ChatCardType = social::ChatCardType::None;
  std::string Details;  // JSON that depends on the type

  BOOST_DESCRIBE_CLASS(ChatCardElem, (), (ChatCardType, Details), (), ())
};

// A chat message, as used by screens and managers.
struct MsgStruct {
  std::string ClientMsgID;                    // created by the sender's client
  std::int64_t CreateTime = 0, SendTime = 0;  // server time in milliseconds
  std::int32_t SessionType = 0;               // such as ChatConst::SingleChatType
  std::string SendID, RecvID;                 // in groups, RecvID is the group's ID
  std::int32_t MsgFrom = 0, ContentType = 0, SenderPlatformID = 0;
  std::string GroupID;
  // Plain text, the JSON of the element for the content type, or the ID of the message to revoke.
  std::string Content;
  std::int32_t Seq = 0;
  bool IsRead = false;
  std::int32_t Status = 0;  // such as ChatConst::MsgStatusSending
  std::optional<social::AtElem> AtElem;
  std::optional<social::QuoteElem> QuoteElem;
  std::optional<social::ChatCardElem> ChatCardElem;

  // Convert between Content and the element for the content type. If another player has sent
  // something unreadable, there is no element, and Content counts as text.
  void ReadElement();
  void WriteElement();
  // Returns the quoted message, or null.
  const MsgStruct* GetQuoted() const;
  // Returns a copy for quoting. It has no quote itself, because otherwise each reply would contain
  // all earlier messages.
  std::shared_ptr<MsgStruct> CopyForQuoting() const;

  BOOST_DESCRIBE_CLASS(MsgStruct, (),
                       (ClientMsgID, CreateTime, SendTime, SessionType, SendID, RecvID, MsgFrom,
                        ContentType, SenderPlatformID, GroupID, Content, Seq, IsRead, Status,
                        AtElem, QuoteElem, ChatCardElem),
                       (), ())
};

}  // namespace racer::social
