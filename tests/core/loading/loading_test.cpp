/*
 * Tests what covers the screen during waits: the splash with its progress bar, the loading panel,
 * and the fade and cloud transitions. Each test creates the object from its template, reaches its
 * component through a static Instance and advances time with Run. Many checks come in pairs, just
 * before and just after a change is due, so they fix the timing as well as the result. Several
 * also cover who receives the back key while the screen is covered.
 */
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/loading/loading_panel.h"
#include "core/loading/platform_splash.h"
#include "core/loading/transitions.h"
#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "engine/widgets/slider.h"
#include "support/engine_test.h"

namespace racer::core {
namespace {

class LoadingTest : public test::EngineTest {
 protected:
  // Has to come before Instance() is used, since the component exists only once its template has
  // been copied into the scene.
  engine::SceneObject& Make(const std::string& name) {
    return engine::Instantiate(*engine::FindTemplate("Loading/" + name));
  }
  // What the splash screen shows.
  struct Seen {
    float bar;
    std::string text, subText;
  };
  // Takes a snapshot of the bar and both texts, so call it again after each Run.
  static Seen Look(engine::SceneObject& splash) {
    const auto read = [&](const char* name) {
      return splash.Find(name)->GetComponent<engine::Text>()->GetText();
    };
    return {splash.Find("bar")->GetComponent<engine::Slider>()->GetValue(), read("loadingText"),
            read("subLoadingText")};
  }
};

TEST_F(LoadingTest, BarStartsByItselfThenFollowsProgress) {
  engine::SceneObject& splash = Make("PlatformSplash");
  const engine::SceneObject& picture = *splash.Find("loading");
  PlatformSplash& loading = *PlatformSplash::Instance();
  EXPECT_FALSE(picture.IsActive());

  loading.ShowNormalLoading(false);
  EXPECT_TRUE(picture.IsActive());
  Run(1.1);
  // The bar moves without any reported progress and stops at a point that varies within this
  // range.
  EXPECT_GE(Look(splash).bar, 0.45f);
  EXPECT_LE(Look(splash).bar, 0.6f);
  EXPECT_EQ(Look(splash).text, engine::Localise("label_loading"));

  // With true the bar starts again from 0 and stops earlier, leaving the rest for real progress.
  loading.ShowNormalLoading(true);
  EXPECT_EQ(Look(splash).bar, 0);
  Run(1.1);
  const float first = Look(splash).bar;
  EXPECT_GE(first, 0.3f);
  EXPECT_LE(first, 0.44f);
  for (const auto& [percent, share] :
       {std::pair(50, 0.5f), std::pair(0, 0.0f), std::pair(100, 1.0f)}) {
    loading.AddNormalProgress(percent);
    Run(0.6);
    // Progress fills what the bar has left: from 0.4, 50 percent gives 0.4 + 0.5 * 0.6 = 0.7.
    // Reporting 0 after 50 takes it back to the start of that range.
    EXPECT_NEAR(Look(splash).bar, first + share * (1 - first), 0.0101f) << percent;
  }
  loading.EndNormalLoading();
  // Late progress must not keep the splash open. It is still visible right after the end and gone
  // 0.2 s later.
  loading.AddNormalProgress(50);  // from a connection that has just been restored
  EXPECT_TRUE(picture.IsActive());
  Run(0.2);
  EXPECT_FALSE(picture.IsActive());
}

TEST_F(LoadingTest, AssetProgressReplacesOtherProgress) {
  engine::SceneObject& splash = Make("PlatformSplash");
  PlatformSplash& loading = *PlatformSplash::Instance();
  loading.ShowNormalAutoLoading("Off we go", true);
  Run(2.1);
  EXPECT_EQ(Look(splash).text, "Off we go");
  const float bar = Look(splash).bar;
  loading.ShowAssetLoading();
  // Changing to asset loading replaces the text but must not make the bar jump.
  EXPECT_EQ(Look(splash).bar, bar);
  EXPECT_EQ(Look(splash).text, engine::Localise("asset_load_check"));

  loading.ShowPreloadProgress(512, 1024, 100);
  // A frame has to pass before the new values are shown, even though no time does.
  Run(0);
  EXPECT_EQ(Look(splash).bar, 0.5f);
  EXPECT_EQ(Look(splash).text, engine::Localise("asset_load_progress") + " 50.00 %");
  EXPECT_EQ(Look(splash).subText, "512 B/1 KB    100 B/s");
  // All is loaded and the speed is 0, so there is no size or speed to show.
  loading.ShowPreloadProgress(1, 1, 0);
  Run(0);
  EXPECT_EQ(Look(splash).subText, "");
  loading.EndAssetLoading();
  Run(0);
  // The text from before the asset loading returns.
  EXPECT_EQ(Look(splash).text, "Off we go");
}

TEST_F(LoadingTest, BackKeyReachesOnlyDialogsAboveLoadingPanel) {
  CommonMsgDialogCtx question;
  Open<CommonMsgDialog>(question);
  // False leaves the key to the dialogs, true means that the panel has used it up.
  EXPECT_FALSE(LoadingPanel::HandleBackEvent());
  LoadingPanel::StartLoading();
  EXPECT_TRUE(LoadingPanel::HandleBackEvent());
  // A dialog above the panel is visible to the player, so the key must reach it although loading
  // goes on.
  question.SortingOrder = CommonMsgDialogCtx::OrderAboveLoading;
  Open<CommonMsgDialog>(question);
  EXPECT_FALSE(LoadingPanel::HandleBackEvent());
}

TEST_F(LoadingTest, FadeStaysWhiteForItsMinimumTime) {
  engine::SceneObject& object = Make("TransitionFade");
  const auto& white = *object.Find("whiteImage")->GetComponent<engine::Graphic>();
  TransitionFade& fade = *TransitionFade::Instance();
  std::string events;
  fade.Show([&] { events += "white "; });
  TipsDialog::ShowDialog("tip");
  Run(0.1);
  EXPECT_TRUE(object.Find("block")->IsActive());
  EXPECT_EQ(events, "");
  // Hide arrives while the screen is still turning white. It completes that step at once, runs the
  // first callback, lifts the block and closes the open toast.
  fade.Hide([&] { events += "back "; });
  EXPECT_EQ(events, "white ");
  EXPECT_FALSE(object.Find("block")->IsActive());
  EXPECT_EQ(Dialog<>::CheckDialogShowingCount(), 0);
  Run(0.15);
  EXPECT_EQ(events, "white ");
  // White is held for a minimum time: 0.15 s after Hide it is still full, and by 0.25 s the second
  // callback has run. Only then does it fade out.
  EXPECT_EQ(white.GetAlpha(), 1);
  Run(0.1);
  EXPECT_EQ(events, "white back ");
  Run(1);
  EXPECT_EQ(white.GetAlpha(), 0);
}

TEST_F(LoadingTest, LongFadeCanBeLeftWithBackKey) {
  engine::SceneObject& object = Make("TransitionFade");
  TransitionFade& fade = *TransitionFade::Instance();
  EXPECT_FALSE(fade.HandleBackEvent());
  int returns = 0;
  // Starts a wait that the player may leave. Cancelling hides the fade, which also withdraws the
  // offer, so a second press finds nothing to handle.
  const auto cover = [&] {
    fade.Show();
    fade.OfferCancel([&] {
      ++returns;
      fade.Hide();
    });
  };
  cover();
  Run(1);
  // The way out appears between 1 s and 2 s, so short waits never show it.
  EXPECT_FALSE(object.Find("wayOut")->IsActive());
  Run(1);
  EXPECT_TRUE(object.Find("wayOut")->IsActive());
  EXPECT_TRUE(fade.HandleBackEvent());
  EXPECT_EQ(returns, 1);
  EXPECT_FALSE(fade.HandleBackEvent());
  cover();
  // Hiding before the way out appears must also stop its timer, which would otherwise show it
  // during the 3 s below.
  fade.Hide();  // the answer has arrived
  Run(3);
  EXPECT_FALSE(object.Find("wayOut")->IsActive());
  EXPECT_FALSE(fade.HandleBackEvent());
  EXPECT_EQ(returns, 1);
}

TEST_F(LoadingTest, CloudsCoverTheWholeScreenAndLeaveIt) {
  engine::SceneObject& object = Make("TransitionCloud");
  const engine::RectTransform& clouds = *object.Find("cloudRect")->GetRect();
  // The position is that of the upper edge, so the lower one is the position minus the height. An
  // upper edge at 2000 with a height of 2100 reaches down to -100 and covers the 1920 units of the
  // screen.
  const auto isCovered = [&] {
    const float top = clouds.GetAnchoredPosition().y;
    return clouds.GetObject().IsActive() && top >= 1920 && top - clouds.GetHeight() <= 0;
  };
  TransitionCloud& transition = *TransitionCloud::Instance();
  transition.Show(0);
  Run(0);
  EXPECT_TRUE(isCovered());
  Run(0.5);
  EXPECT_TRUE(isCovered());
  bool wasCovered = false;
  // The callback runs while the clouds still cover everything, so the scene can be changed unseen.
  // They leave and are switched off afterwards.
  transition.Hide([&] { wasCovered = isCovered(); });
  Run(0.5);
  EXPECT_TRUE(wasCovered);
  EXPECT_FALSE(clouds.GetObject().IsActive());
}

}  // namespace
}  // namespace racer::core
