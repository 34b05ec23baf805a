// The exact bytes that existing servers send and expect.
#include <google/protobuf/message.h>
#include <google/protobuf/util/message_differencer.h>
#include <gtest/gtest.h>

#include <boost/algorithm/hex.hpp>
#include <iterator>

#include "proto/message_json.h"

namespace racer {
namespace {

std::string Bytes(std::string hex) {
  // unhex throws on anything but hex digits, so the spaces that separate the bytes in the tables
  // have to go first.
  std::erase(hex, ' ');
  return boost::algorithm::unhex(hex);
}

// Gives capitals without spaces. The tests send the expected text through Bytes and Hex as well,
// so both sides have the same form and a failure stays readable.
std::string Hex(const std::string& bytes) { return boost::algorithm::hex(bytes); }

TEST(WireForm, MatchesKnownFrames) {
  struct Frame {
    const char *type, *json, *hex;
  };
  // A record starts with its field number times 8 plus its wire type: 1A is 26 = 3 * 8 + 2, field
  // 3 with a length, here the 2 bytes 00 and 03. JSON holds bytes as Base64, so the data of the
  // first proto.Msg is that same record, seen again after 22 04. A negative number such as -1
  // takes ten bytes because it is extended to 64 bits.
  const Frame frames[] = {
      {"request.General", R"({"values": [0, 3]})", "1A 02 00 03"},
      {"proto.Msg",
       R"({"seq": "7", "type": "EVENT", "event": "input.operate", "data": "GgIAAw=="})",
       "0A 01 37 10 01 1A 0D 69 6E 70 75 74 2E 6F 70 65 72 61 74 65 22 04 1A 02 00 03"},
      {"proto.Msg", R"({"seq": "8", "type": "EVENT", "event": "quit.mid.game"})",
       "0A 01 38 10 01 1A 0D 71 75 69 74 2E 6D 69 64 2E 67 61 6D 65"},
      {"response.FrameState", R"({"frameId": 131, "unitStateMap": {"1": {"entityNumber": 1,
       "AddModelSize": 2500}}})",
       "08 83 01 12 0A 08 01 12 06 20 01 C8 01 C4 13"},
      {"ActivityRankReq", R"({"activityId": 5, "page": 1})", "10 05 18 01"},
      {"ActivityGameFinishReq", R"({"activityId": 2, "level": 3, "score": 100, "gameId": 6})",
       "08 02 10 03 18 64 20 06"},
      {"RelayRaceNewSync", R"({"relayRaceMap": {"7": {"usedAthlete": [12, 15]}}})",
       "12 08 08 07 12 04 1A 02 0C 0F"},
      // An athlete that stopped playing is an entry with an empty value.
      {"HomeUpdateAthleteStateReq", R"({"stateMap": {"103": {}}})", "0A 04 08 67 12 00"},
      {"EnvironmentEffect", R"({"endTime": -1})", "10 FF FF FF FF FF FF FF FF FF 01"},
      // Map fields write zeros.
      {"ItemBalanceResp", R"({"currencyBalance": {"101": 0}})", "0A 04 08 65 10 00"},
      {"GroupInfo", R"({"groupType": 2, "groupRole": {}})", "60 02 AA 01 00"},
      {"GroupInfoForSet", R"({"needVerification": 0})", "3A 00"},
      {"GroupRequest", R"({"handleResult": -1})", "18 FF FF FF FF FF FF FF FF FF 01"},
      {"GroupRoleAddReq", R"({"roleInfo": {"roleName": "Elders"}})",
       "1A 08 12 06 45 6C 64 65 72 73"},
      {"KickGroupMemberReq", R"({"GroupID": "g", "KickedUserIDList": ["k"], "Reason": "r",
       "OperationID": "o", "OpUserID": "u", "GroupType": 2})",
       "0A 01 67 12 01 6B 1A 01 72 2A 01 6F 32 01 75 38 02"},
      {"SetGroupMemberInfoReq", R"({"roleLevel": 50})", "3A 02 08 32"},
      {"FriendRequest", R"({"fromTrophy": 5})", "80 01 05"},
      {"UserInfo", R"({"tag": [1, 2], "groupInfo": {}})", "8A 01 02 01 02 A2 01 00"},
      {"MsgData", R"({"content": "wrw=", "isReact": true})", "62 02 C2 BC C0 02 01"},
      {"SignalReq", R"({"getTokenByRoomID": {}})", "52 00"},
      {"SignalResp", R"({"getTokenByRoomID": {}})", "42 00"},
      {"Req", R"({"identifier": 1003, "sendMsgReq": {"event": "task"}})",
       "08 EB 07 22 06 0A 04 74 61 73 6B"},
      {"LaunchConfigConfirmReq", R"({"modelName": ["a", "b"]})", "0A 01 61 0A 01 62"},
      // Declared out of order, but written in the order of the field numbers.
      {"ItemChangeResp", R"({"changeType": "NoShow", "changes": [{"itemId": 101, "itemCnt": 5}],
       "transformItems": [{"index": 1}], "rewardType": 14,
       "resourceAnimationType": "ResourceAnimationFly"})",
       "0A 04 08 65 10 05 12 02 18 01 18 01 20 0E 28 01"},
  };
  for (const Frame& frame : frames) {
    const auto built = NewMessage(frame.type), read = NewMessage(frame.type);
    // Stops at an unknown type, because both pointers are dereferenced below.
    ASSERT_TRUE(built) << frame.type;
    FromJson(frame.json, *built);
    // Tests writing, while the parse that follows starts from the listed bytes and so tests
    // reading on its own.
    EXPECT_EQ(Hex(built->SerializeAsString()), Hex(Bytes(frame.hex))) << frame.type;
    ASSERT_TRUE(read->ParseFromString(Bytes(frame.hex))) << frame.type;
    EXPECT_TRUE(google::protobuf::util::MessageDifferencer::Equals(*built, *read))
        << frame.type << ": " << ToJson(*read);
  }
}

// Other encoders may choose another valid form. It has to be understood, but is written back in
// our own form.
TEST(WireForm, ReadsWhatOtherEncodersWrite) {
  struct Frame {
    const char *what, *type, *received, *writtenBack;
  };
  // Numbers sent one by one come back packed. The unknown field 4 is kept, but follows the known
  // field 7. Of a repeated scalar or a oneof the last one counts, whereas messages are merged: the
  // empty wrapper leaves the 5 in place, and two halves of 4 bytes become one record of 8.
  const Frame frames[] = {
      {"unpacked numbers", "request.General", "18 00 18 03", "1A 02 00 03"},
      {"unknown field number", "PvpRankResp", "20 09 38 02", "38 02 20 09"},
      {"a repeated scalar", "PvpRankReq", "10 01 10 02", "10 02"},
      {"a wrapped value, then an empty wrapper", "GroupInfoForSet", "3A 02 08 05 3A 00",
       "3A 02 08 05"},
      {"record split in two", "GroupInfo", "AA 01 04 0A 02 08 01 AA 01 04 0A 02 08 32",
       "AA 01 08 0A 02 08 01 0A 02 08 32"},
      {"two members of a oneof", "SignalReq", "0A 03 0A 01 61 1A 00", "1A 00"},
      {"value before its key", "AthleteBasicInfo", "5A 04 10 01 08 05", "5A 04 08 05 10 01"},
  };
  for (const Frame& frame : frames) {
    const auto message = NewMessage(frame.type);
    ASSERT_TRUE(message->ParseFromString(Bytes(frame.received))) << frame.what;
    EXPECT_EQ(Hex(message->SerializeAsString()), Hex(Bytes(frame.writtenBack))) << frame.what;
  }
}

TEST(MessageJson, KeepsOrderOfEntriesAndReportsErrors) {
  const auto message = NewMessage("AthleteBasicInfo");
  // The keys 326, 26, 126 are sorted neither as numbers nor as text, so a container that sorts
  // would be noticed. The zero of 26 has to be written, too.
  const std::string json = R"({"modelId":2102,"traitMap":{"326":1,"26":0,"126":3}})";
  FromJson(json, *message);
  EXPECT_EQ(ToJson(*message), R"({"modelId":2102,"traitMap":{"326":1,"26":0,"126":3}})");

  // An unknown field, text in place of a number, and a missing brace: all three are reported by
  // the same exception.
  for (const char* wrong : {R"({"traits":{}})", R"({"modelId":"fox"})", R"({"modelId":1)"}) {
    EXPECT_THROW(FromJson(wrong, *message), std::invalid_argument) << wrong;
  }
  // An unknown name gives a null result instead of an exception; the checks after NewMessage in
  // the tests above rely on it.
  EXPECT_FALSE(NewMessage("NoSuchMessage"));
}

}  // namespace
}  // namespace racer
