/*
 * Taps elements that a new player has not unlocked, in the lobby and in two dialogs. TapLocked
 * checks that no dialog opens and returns the tip's text, which must name the level that opens the
 * element.
 */
#include "app/played_game.h"
#include "athletes/roster/athlete_screens.h"
#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "engine/text/text.h"
#include "progression/career_road/career_road_screens.h"
#include "roster/athletes/athlete.h"

namespace racer::app {
namespace {

// A player who has yet to unlock most of the game.
class LockedPartsTest : public PlayedGameTest {
 protected:
  LockedPartsTest() : PlayedGameTest(&server::FinishGuides) {}

  // Taps a locked element, which must open no dialog. Returns the message that appears.
  std::string TapLocked(std::string_view name) {
    // Compares the top dialog before and after the tap, so the check also works when a dialog is
    // already open below.
    const core::Dialog<>* const before = core::Dialog<>::GetTop();
    Tap(name);
    EXPECT_EQ(core::Dialog<>::GetTop(), before) << name;
    const auto* const tip = core::FindOpen<core::TipsDialog>();
    const std::string message =
        tip ? tip->GetObject().Find("label")->GetComponent<engine::Text>()->GetText() : "";
    // Closes the tip after its text is copied; otherwise, the next call could read this message
    // and pass wrongly.
    core::Close<core::TipsDialog>();
    return message;
  }
};

TEST_F(LockedPartsTest, LockedButtonsShowUnlockLevel) {
  EXPECT_EQ(TapLocked("shop/content"), "Opens at level 2");
  EXPECT_EQ(TapLocked("resourceGroup/addBtn"), "Opens at level 2");
  EXPECT_EQ(TapLocked("events/content"), "Opens at level 6");

  athletes::AthleteDetailDialogCtx athlete;
  athlete.AthleteId = core::Context::Services<roster::Athlete>().MainAthleteId;
  athlete.TabType = athletes::AthDetailTabType::AthSkin;
  core::Open<athletes::AthleteDetailDialog>(std::move(athlete));
  RunFor(1);
  EXPECT_EQ(TapLocked("skinTab/boutiqueBtn"), "Opens at level 7");
  EXPECT_EQ(TapLocked("resourceGroup/addBtn"), "Opens at level 2");
  // Returns to the lobby, so that the next dialog does not open above the wardrobe.
  core::Dialog<>::CloseAllDialogs();

  core::Open<progression::CareerRoadDialog>(progression::CareerRoadDialogContext());
  RunFor(1);
  EXPECT_EQ(TapLocked("news/bannerImg"), "Opens at level 2") << "banner of the capsule machine";
}

}  // namespace
}  // namespace racer::app
