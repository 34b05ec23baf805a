/*
 * Checks ParseMessage, which reads protobuf bytes and repairs text that is not UTF-8, and the
 * exchange between map fields and lists of entries. The messages are built with the generated
 * classes, serialized and read back. Text is repaired in nested messages, map keys and wrappers,
 * while fields of type bytes keep their content. Input that cannot be read leaves an empty
 * message.
 */
#include "proto/parse_message.h"

#include <gtest/gtest.h>

#include "net/push/map_entries.h"
#include "proto/config.pb.h"
#include "proto/ws.pb.h"

namespace racer {
namespace {

using namespace server_api_params;

// The generated code writes strings unchecked, even if they are invalid UTF-8.
TEST(ParseMessage, ReplacesOnlyInvalidBytesOfStrings) {
  GetGroupMemberListResp sent;
  sent.set_nextseq(-1);
  auto& named = *sent.add_memberlist()->mutable_userinfo();
  // C3 BC is a whole character and stays. E2 82 begins a character of three bytes whose last one
  // is absent, so each of the two becomes a question mark. The literal is split because the c
  // after \x82 would count as another hex digit.
  named.set_nickname(
      "F\xC3\xBC\xE2\x82"
      "chs");
  named.set_exp(7);
  sent.add_memberlist()->mutable_userinfo()->set_nickname(
      "F\xC3\xBC"
      "chsin");
  GetGroupMemberListResp received;
  ASSERT_TRUE(ParseMessage(sent.SerializeAsString(), received));
  // Turns the sent message into the expected one; comparing all bytes then shows that the other
  // fields, such as the -1, came through unchanged.
  named.set_nickname("F\xC3\xBC??chs");
  EXPECT_EQ(received.SerializeAsString(), sent.SerializeAsString());
}

TEST(ParseMessage, RepairsKeysAndWrappedStringsButNotBytes) {
  MsgData sent, received;
  sent.set_content("\xFF");
  (*sent.mutable_options())["\xFFhistory"] = true;
  ASSERT_TRUE(ParseMessage(sent.SerializeAsString(), received));
  EXPECT_EQ(received.content(), "\xFF");
  EXPECT_TRUE(received.options().contains("?history"));

  SetGroupMemberInfoReq request, read;
  request.mutable_nickname()->set_value("\xFF");
  ASSERT_TRUE(ParseMessage(request.SerializeAsString(), read));
  EXPECT_EQ(read.nickname().value(), "?");
}

TEST(ParseMessage, RejectsMalformedInputAndClearsMessage) {
  UserInfo nested;
  // Each step nests two messages, so 100 steps give 200 levels, twice protobuf's default limit of
  // 100.
  for (auto [inner, level] = std::pair{&nested, 0}; level < 100; ++level) {
    inner = inner->mutable_opuser()->mutable_userinfo();
  }
  // Field 2 with one invalid byte. It precedes each malformed part, so text in need of repair has
  // already been met when reading fails.
  const std::string badText = "\x12\x01\xFF";
  // The truncated input promises 5 bytes and has 2. The length FF FF FF FF 07 is 2147483647. The
  // input with field number 0 needs an explicit size because it starts with a zero byte.
  const std::pair<const char*, std::string> inputs[] = {
      {"truncated", badText + "\x0A\x05"
                              "ab"},
      {"field number 0", badText + std::string("\x00\x01", 2)},
      {"a length beyond the end", badText + "\x0A\xFF\xFF\xFF\xFF\x07"},
      {"nested too deeply", badText + nested.SerializeAsString()},
  };
  for (const auto& [what, bytes] : inputs) {
    UserInfo profile;
    // An old value that must be gone even though parsing fails.
    profile.set_exp(7);
    EXPECT_FALSE(ParseMessage(bytes, profile)) << what;
    EXPECT_EQ(profile.ByteSizeLong(), 0u) << what;
  }
}

// A list of entries and a map field have the same encoding. The map in ExtendMsg happens to look
// like the list in ConfigControllerPush.
TEST(MapEntries, AreReadFromAndWrittenAsMaps) {
  ExtendMsg map;
  // The empty name is a key like any other and must survive as an entry of its own.
  for (const char* name : {"", "shop", "lang"}) {
    (*map.mutable_reactionextensionlist())[name].set_typekey(name);
  }
  ConfigControllerPush list;
  ASSERT_TRUE(list.ParseFromString(map.SerializeAsString()));
  EXPECT_EQ(list.configmetas_size(), 3);

  ExtendMsg back;
  ASSERT_TRUE(back.ParseFromString(list.SerializeAsString()));
  EXPECT_EQ(back.reactionextensionlist().at("shop").typekey(), "shop");
  EXPECT_EQ(back.reactionextensionlist().size(), 3u);
}

TEST(MapEntries, KeepTheirOrderAndTheLastValueOfAKey) {
  ConfigControllerPush push;
  for (const auto& [key, version] :
       {std::pair{"shop", 1}, {"lang", 2}, {"arena", 3}, {"shop", 4}}) {
    auto& entry = *push.add_configmetas();
    entry.set_key(key);
    entry.mutable_value()->set_latestversion(version);
  }
  std::string text;
  // A repeated key keeps its first place but takes its last value: shop stays in front with 4
  // instead of 1.
  for (const auto& [key, entry] : net::UniqueEntries(push.configmetas())) {
    text += fmt::format("{} {} ", key, entry->value().latestversion());
  }
  EXPECT_EQ(text, "shop 4 lang 2 arena 3 ");
}

}  // namespace
}  // namespace racer
