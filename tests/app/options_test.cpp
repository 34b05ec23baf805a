/*
 * Checks how Options::Parse turns command-line arguments into settings, and that it throws
 * InvalidOption for arguments it cannot accept. Each test passes a list of arguments without the
 * program's name, and compares single fields or the exact message.
 */
#include "app/options.h"

#include <gtest/gtest.h>

namespace racer::app {
namespace {

TEST(CommandLineTest, ServerNeedsValidAddress) {
  // Turns both outcomes into a string, so that one table can hold accepted and refused addresses.
  // All slashes at the end are removed, and port 99999 exceeds the limit of 65535.
  const auto getServer = [](const std::string& address) -> std::string {
    try {
      return Options::Parse({"--server", address}).server;
    } catch (const InvalidOption&) {
      return "refused";
    }
  };
  const std::pair<const char*, const char*> cases[] = {
      {"http://127.0.0.1:7350/", "http://127.0.0.1:7350"},
      {"https://game.example.com//", "https://game.example.com"},
      {"http://game.example.com", "refused"},  // would send the player's token in the clear
      {"127.0.0.1:7350", "refused"},
      {"ws://127.0.0.1:7350", "refused"},
      {"https://", "refused"},
      {"http://127.0.0.1:99999", "refused"}};
  for (const auto& [address, expected] : cases) EXPECT_EQ(getServer(address), expected) << address;
}

TEST(CommandLineTest, ServeAcceptsOptionalPort) {
  EXPECT_EQ(Options::Parse({}).serve, std::nullopt);
  EXPECT_EQ(Options::Parse({"--serve"}).serve, Options::DefaultPort);
  // An argument that is itself an option is not taken as the port, so the default applies.
  EXPECT_EQ(Options::Parse({"--serve", "--home", "/x"}).serve, Options::DefaultPort);
  EXPECT_EQ(Options::Parse({"--serve", "0", "--home", "/x"}).home, "/x");
  for (const char* port : {"70000", "x", "-1"}) {
    EXPECT_THROW(Options::Parse({"--serve", port}), InvalidOption) << port;
  }
}

TEST(CommandLineTest, SizeAcceptsSeveralWindowSizes) {
  const Options options = Options::Parse({"--size", "1280x720,540x960,800x800"});
  // The first size becomes the size itself, and the others follow in laterSizes in their order.
  EXPECT_EQ(options.size, engine::Vector2(1280, 720));
  EXPECT_EQ(options.laterSizes, (std::vector<engine::Vector2>{{540, 960}, {800, 800}}));
}

TEST(CommandLineTest, ErrorsNameTheInvalidOption) {
  const std::pair<std::vector<std::string>, const char*> cases[] = {
      {{"--pictur", "Sofa"}, "--pictur is unknown"},
      {{"--frob"}, "--frob is unknown"},
      {{"--picture"}, "--picture needs a value"},
      {{"--picture", "--out", "x.png"}, "--picture needs a value"},
      {{"--size", "big"}, "--size cannot be \"big\""},
      {{"--size", "540x960,"}, "--size cannot be \"540x960,\""},
      {{"--film", "x.png", "--time", "0"}, "--film cannot have --time 0"},
      {{"--server", "https://x.com", "--picture", "Sofa"}, "--server only works for playing"}};
  for (const auto& [arguments, mistake] : cases) {
    try {
      Options::Parse(arguments);
      // Reached only if Parse accepts the arguments, and needed because the test would otherwise
      // pass without comparing a message.
      ADD_FAILURE() << mistake;
    } catch (const InvalidOption& wrong) {
      EXPECT_STREQ(wrong.what(), mistake);
    }
  }
}

}  // namespace
}  // namespace racer::app
