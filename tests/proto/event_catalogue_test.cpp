/*
 * Compares the event lists with the message types that can be built and with the JSON files of the
 * local server. The first test looks for repeated names and unknown types. The second follows each
 * push entry from its file through the catalogue to a parsed message, so a change to an event, a
 * message or the data shows up here.
 */
#include "proto/event_catalogue.h"

#include <gmock/gmock.h>
#include <google/protobuf/message.h>
#include <google/protobuf/struct.pb.h>
#include <google/protobuf/util/json_util.h>
#include <gtest/gtest.h>

#include <filesystem>
#include <fstream>

#include "proto/message_json.h"

namespace racer {
namespace {

using testing::IsEmpty;

TEST(EventCatalogue, ListsEachEventOnceWithKnownMessages) {
  for (const auto events : {MainEvents(), BattleEvents()}) {
    // The set is new for each list, so the same name may stand in both lists, but not twice in
    // one.
    std::set<std::string_view> names;
    std::vector<std::string> repeated, unknown;
    for (const EventInfo& event : events) {
      if (!names.insert(event.name).second) repeated.emplace_back(event.name);
      for (const auto& type : {event.request, event.push}) {
        // An event without a request or push has no type or an empty one; both are skipped.
        if (type && !type->empty() && !NewMessage(*type)) {
          unknown.push_back(fmt::format("{}: {}", event.name, *type));
        }
      }
    }
    EXPECT_THAT(repeated, IsEmpty());
    EXPECT_THAT(unknown, IsEmpty());
  }
}

google::protobuf::Struct ReadJson(const std::filesystem::path& path) {
  std::ostringstream text;
  text << std::ifstream(path).rdbuf();
  google::protobuf::Struct json;
  const auto status = google::protobuf::util::JsonStringToMessage(text.str(), &json);
  // EXPECT rather than ASSERT, because ASSERT can only be used in a function that returns void.
  EXPECT_TRUE(status.ok()) << path << ": " << status.ToString();
  return json;
}

// The local server sends these messages unchanged.
TEST(EventCatalogue, MatchesMessagesInServerData) {
  int pushes = 0;
  // The path is relative, so the test has to run in the folder that contains assets.
  for (const auto& file : std::filesystem::directory_iterator("assets/server")) {
    const auto json = ReadJson(file.path());
    const auto list = json.fields().find("push");
    if (list == json.fields().end()) continue;
    for (const auto& entry : list->second.list_value().values()) {
      const auto& push = entry.struct_value().fields();
      // Each entry needs event, message and data: at() aborts the program if a key is missing.
      const std::string& event = push.at("event").string_value();
      const std::string& type = push.at("message").string_value();
      const auto known = std::ranges::find(MainEvents(), event, &EventInfo::name);
      ASSERT_NE(known, MainEvents().end()) << event;
      EXPECT_EQ(known->push, type) << event;

      std::string data;
      // FromJson takes text, so the parsed value is turned back into JSON first.
      ASSERT_TRUE(google::protobuf::util::MessageToJsonString(push.at("data"), &data).ok());
      const auto message = NewMessage(type);
      ASSERT_TRUE(message) << type;
      EXPECT_NO_THROW(FromJson(data, *message)) << event;
      ++pushes;
    }
  }
  // Without this, the test would pass if no file had a push list.
  EXPECT_GT(pushes, 20);
}

}  // namespace
}  // namespace racer
