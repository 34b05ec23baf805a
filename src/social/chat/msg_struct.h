#pragma once

#include <cstdint>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/data/type_description.h"

namespace racer::social {

struct MsgStruct;

// A message that mentions players, and perhaps quotes another one.
struct AtElem {
  std::string Text;
  std::vector<std::string> AtUserList;  // user ids, or AtConstant::AtAllName
  std::shared_ptr<MsgStruct> QuoteMessage;
  bool IsAtSelf = false;  // set when it arrives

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
  std::string Details;  // JSON, by type

  BOOST_DESCRIBE_CLASS(ChatCardElem, (), (ChatCardType, Details), (), ())
};

// A chat message as screens and managers handle it.
struct MsgStruct {
  std::string ClientMsgID;                    // made by the sender's game
  std::int64_t CreateTime = 0, SendTime = 0;  // server milliseconds
  std::int32_t SessionType = 0;               // ChatConst::SingleChatType and its like
  std::string SendID, RecvID;                 // RecvID is the group's id in groups
  std::int32_t MsgFrom = 0, ContentType = 0, SenderPlatformID = 0;
  std::string GroupID;
  // Plain text, the JSON of the element that fits the content type, or the id of the message that
  // is taken back.
  std::string Content;
  std::int32_t Seq = 0;
  bool IsRead = false;
  std::int32_t Status = 0;  // ChatConst::MsgStatusSending and its like
  std::optional<social::AtElem> AtElem;
  std::optional<social::QuoteElem> QuoteElem;
  std::optional<social::ChatCardElem> ChatCardElem;

  // The element that belongs to the content type. What a peer sent may be unreadable: there is none
  // then, and the content counts as text.
  void ReadElement();
  void WriteElement();
  // The message that this one answers, or null.
  const MsgStruct* GetQuoted() const;
  // A copy to be quoted. What it quotes itself stays behind, or each answer would hold all before.
  std::shared_ptr<MsgStruct> MakeQuoted() const;

  BOOST_DESCRIBE_CLASS(MsgStruct, (),
                       (ClientMsgID, CreateTime, SendTime, SessionType, SendID, RecvID, MsgFrom,
                        ContentType, SenderPlatformID, GroupID, Content, Seq, IsRead, Status,
                        AtElem, QuoteElem, ChatCardElem),
                       (), ())
};

}  // namespace racer::social
