/*
 * Checks that the JSON data of the server fits the protobuf messages named for it, and that
 * mistakes in it are reported with their place. FindFault tries the conversion and returns the
 * reason of a failure as text, so a failed comparison prints what is wrong. The second test puts a
 * misspelled copy in place of one file and compares the reported errors.
 */
#include "server/server_data.h"

#include <gtest/gtest.h>

#include <boost/json.hpp>

#include "engine/data/asset_files.h"
#include "proto/message_json.h"
#include "proto/ws.pb.h"
#include "support/temporary_asset.h"

namespace racer::server {
namespace {

namespace json = boost::json;

// Returns why the value is not such a message; empty if it is one.
std::string FindFault(std::string_view type, const json::value& value) {
  // A wrong type name gets a text of its own, so it cannot pass as a valid message. Only
  // std::invalid_argument becomes a text; other exceptions leave the function and fail the test.
  const auto message = NewMessage(type);
  if (!message) return "unknown message " + std::string(type);
  try {
    FromJson(json::serialize(value), *message);
    return {};
  } catch (const std::invalid_argument& fault) {
    return fault.what();
  }
}

json::value ReadFile(const std::string& file) {
  return json::parse(engine::ReadAssetFile(file).value_or(""));
}

TEST(ServerDataTest, ContainsValidMessages) {
  int pushes = 0;
  for (const std::string& file : engine::ListAssetFiles("server", ".json")) {
    const json::value content = ReadFile(file);
    const json::value* list = content.as_object().if_contains("push");
    // Files without pushes are skipped.
    if (!list) continue;
    for (const json::value& push : list->as_array()) {
      EXPECT_EQ(FindFault(push.at("message").as_string(), push.at("data")), "")
          << file << ": " << push.at("event");
      ++pushes;
    }
  }
  // Without this, the test would also pass if no files or no pushes were found.
  EXPECT_GT(pushes, 20);
  const json::value clans = ReadFile("server/clans.json"), rivals = ReadFile("server/rivals.json");
  for (const json::value& clan : clans.at("list").as_array()) {
    EXPECT_EQ(FindFault("GroupInfo", clan.at("groupInfo")), "");
  }
  for (const json::value& rival : rivals.at("list").as_array()) {
    const json::value& user = rival.at("userInfo");
    EXPECT_EQ(FindFault("UserInfo", user), "") << user.at("userID");
    EXPECT_EQ(FindFault("HomeOtherLayout", rival.at("home")), "") << user.at("userID");
    for (const json::value& athlete : rival.at("athletes").as_array()) {
      EXPECT_EQ(FindFault("AthleteInfo", athlete), "") << user.at("userID");
    }
  }
}

TEST(ServerDataTest, ReportsUnusedMembers) {
  EXPECT_EQ(FindDataErrors(), std::vector<std::string>());
  const std::string league = engine::ReadAssetFile("server/league.json").value();
  // Replaces the first occurrence of the word; if there is none, replace() throws. The result is
  // computed before the temporary file goes out of scope, so each call starts again from the text
  // read above.
  const auto misspell = [&](const std::string& word, const std::string& other) {
    std::string text = league;
    text.replace(text.find(word), word.size(), other);
    const test::TemporaryAsset file("server/league.json", text);
    return FindDataErrors();
  };
  const std::string at = "server/league.json: ";
  // The line numbers are those of league.json, since the replacement adds no line breaks. Lines
  // added above these members change the expected texts.
  EXPECT_EQ(misspell("\"seconds\"", "\"lasts\""),
            std::vector{at + "unused member: \"lasts\" in line 3"});
  EXPECT_EQ(misspell("\"maxRaces\"", "\"races\""),
            std::vector{at + "rivals: unknown member of Rivals: \"races\" in line 6"});
}

}  // namespace
}  // namespace racer::server
