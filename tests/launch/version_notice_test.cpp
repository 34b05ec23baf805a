/*
 * Pushes version notices to a running game and compares the texts of the message box with the
 * expected ones. The notices use text keys that the game may not know, so the cases cover the
 * replacement texts as well as the buttons.
 */
#include "core/dialog/common_msg_dialog.h"
#include "engine/scene/scene.h"
#include "engine/text/text.h"
#include "net/push/ws_client_events.h"
#include "proto/launch.pb.h"
#include "support/game_test.h"

namespace racer::launch {
namespace {

class VersionNoticeTest : public test::GameTest {
 protected:
  // Null while no such box is showing, which lets `WaitFor` use the function as its condition.
  static core::CommonMsgDialog* GetMessageDialog() {
    return dynamic_cast<core::CommonMsgDialog*>(
        core::Dialog<>::GetShowingDialog("CommonMsgDialog"));
  }
  static std::set<std::string> ReadBox() {
    // A set ignores the order of the texts, yet an unexpected one, such as a raw key or an extra
    // button, still breaks the comparison.
    std::set<std::string> words;
    for (engine::Text* text : GetMessageDialog()->GetComponentsInChildren<engine::Text>())
      words.insert(text->GetText());
    return words;
  }
};

TEST_F(VersionNoticeTest, StaysOpenOnlyIfUpdateIsRequired) {
  engine::Scene::Instance().Load("First");
  ASSERT_TRUE(WaitFor(IsHome));
  pb::LaunchCheckResp notice;
  notice.set_titlekey("version_check_title");
  notice.set_tipkey("version_check_tip_of_next_year");  // which an old game does not have
  notice.set_defaulttipkey("version_check_tip");
  // An unknown or empty key for the positive button gives "Confirm", so the box can always be
  // answered. An unknown key for the negative button removes that button. The required update
  // comes last because its box stays open, and a following case would find the old box at once.
  const struct {
    bool isRequired;
    const char *positive, *negative;
    std::set<std::string> words;
  } cases[] = {
      {false, "version_check_of_next_year", "version_check_quit", {"Confirm", "Quit"}},
      {false, "", "version_check_of_next_year", {"Confirm"}},
      {false, "version_check_update", "version_check_of_next_year", {"Update"}},
      {true, "version_check_update", "version_check_quit", {"Update", "Quit"}},
  };
  // Copied, not referenced, because the cases are constant and `words` is extended below.
  for (auto [isRequired, positive, negative, words] : cases) {
    SCOPED_TRACE(fmt::format("{} {}", positive, negative));
    notice.set_closetype(isRequired);
    notice.set_positivebtnkey(positive);
    notice.set_negativebtnkey(negative);
    server->Push(net::WsClientEvents::LaunchVersion, &notice);
    ASSERT_TRUE(WaitFor(&GetMessageDialog));
    // These two texts belong to each case. The second comes from the default key, since the tip
    // key is unknown.
    words.insert({"New version", "A new version is ready. Get it and race on!"});
    EXPECT_EQ(ReadBox(), words);
    GetMessageDialog()->OnPositiveBtnClick();
    Run(1);
    EXPECT_EQ(GetMessageDialog() != nullptr, isRequired);
  }
}

}  // namespace
}  // namespace racer::launch
