/*
 * Tests that the back key closes one layer at a time. For each screen with a popup, the first
 * press must close the popup and leave the dialog and the tab as they were. The second must leave
 * the screen, with a sound if there was something to leave. A last test covers the end of a visit.
 */
#include "app/played_game.h"
#include "core/audio/audio_controller.h"
#include "engine/ui/popup.h"

namespace racer::app {
namespace {

class BackKeyTest : public PlayedGameTest {
 protected:
  static bool IsPopupOpen() {
    for (const engine::SceneObject* root : engine::Scene::Instance().GetRoots()) {
      const auto all = root->GetComponentsInChildren<engine::Popup>();
      if (std::ranges::any_of(all, &engine::Popup::IsPopupOpen)) return true;
    }
    return false;
  }
  void PressBack() {
    engine::Input::FeedKey({engine::Key::Back});
    RunFor(0.1);
  }
};

// The screens are samples of dialogs. A tap opens the popup if the sample does not show it.
TEST_F(BackKeyTest, ClosesPopupsBeforeTheirScreen) {
  struct Case {
    std::string_view screen, state, button;
  };
  constexpr Case cases[] = {{"HomeTabSocialDialog", "Menu"},
                            {"MainPanel", "Menu"},
                            {"ClanSettingDialog", "Rules"},
                            {"ClanRoleDialog", "", "ClanRoleDialog/dropdown"},
                            {"TeamHallDialog", "Member"},
                            {"TeamHallDialog", "Rules"},
                            {"ChatDialog", "Actions"},
                            {"ChatDialog", "Mention"},
                            {"ShopDiscountGiftDialog", "", "ShopDiscountGiftDialog/mainItem"}};
  const auto isAtRaces = [] { return ui::HomeUI::InsHome()->IsAt(net::ModuleType::Pvp); };
  for (const auto& [screen, state, button] : cases) {
    SCOPED_TRACE(fmt::format("{} {}", screen, state));
    // An empty state in a case picks the sample that has no state name. An empty button means that
    // the sample shows the popup itself.
    for (const core::DialogSample& sample : core::GetDialogSamples()) {
      if (sample.dialog == screen && sample.state == state) sample.open();
    }
    RunFor(3);
    if (!button.empty()) Tap(button);
    EXPECT_TRUE(IsPopupOpen());
    const core::Dialog<>* const dialog = core::Dialog<>::GetTop();
    // The dialog may be null, for a popup of the lobby itself. The checks then look at the tab
    // instead.
    const bool wasAtRaces = isAtRaces();
    PressBack();
    EXPECT_FALSE(IsPopupOpen());
    EXPECT_EQ(core::Dialog<>::GetTop(), dialog);
    EXPECT_EQ(isAtRaces(), wasAtRaces);
    const int soundsBefore = core::AudioController::GetShotCount();
    PressBack();
    // A sound is expected if a dialog closes or the lobby leaves another tab. At the races with no
    // dialog, the press must be silent.
    EXPECT_EQ(core::AudioController::GetShotCount() > soundsBefore, dialog || !wasAtRaces);
    EXPECT_TRUE(dialog ? core::Dialog<>::GetTop() != dialog : isAtRaces());
    // Goes back to the races tab, so that a case does not start on the tab that the previous one
    // opened.
    ui::HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::Pvp);
    RunFor(0.5);
  }
}

TEST_F(BackKeyTest, EndsVisitAudibly) {
  OpenSample("VisitorHomeInfoDialog");
  RunFor(1);
  const int soundsBefore = core::AudioController::GetShotCount();
  PressBack();
  EXPECT_EQ(core::AudioController::GetShotCount(), soundsBefore + 1);
  RunFor(1);
  EXPECT_FALSE(core::Dialog<>::IsAnyOpen());
}

}  // namespace
}  // namespace racer::app
