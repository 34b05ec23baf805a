/*
 * Plays draws at the capture machine and at the steerable claw with a served player, and checks
 * the chances that are computed for the animals. A draw locks its dialog, waits for the server's
 * reward, plays the machine or claw and then opens a ResDetailDialog; when the rewards are
 * confirmed or skipped, the dialog is shown and can be closed again. The 3D side is reached
 * through the camera of the SubSceneManager, which the fixture creates before any dialog opens.
 * Several tests hold back the server's answer and send the reward later by hand.
 */
#include "athletes/capture/athlete_capture.h"
#include "athletes/capture/capture_gacha_3d_content.h"
#include "athletes/capture/capture_gacha_dialog.h"
#include "athletes/capture/capture_random_dialog.h"
#include "athletes/capture/capture_rates.h"
#include "athletes/capture/capture_touch.h"
#include "core/dialog/tips_dialog.h"
#include "core/screen/camera_fit.h"
#include "core/screen/sub_scene.h"
#include "economy/resources/res_anim_handler.h"
#include "economy/resources/res_detail_dialog.h"
#include "economy/resources/reward_list_dialog.h"
#include "engine/data/templates.h"
#include "engine/render/camera.h"
#include "engine/scene/copy.h"
#include "engine/text/text.h"
#include "net/config/boot_config_manager.h"
#include "roster/athletes/athlete.h"
#include "server/items.h"
#include "support/served_player_test.h"

namespace racer::athletes {
namespace {

using core::FindOpen;
using economy::ResDetailDialog;

// One token is enough for the "one" button and ten for "many".
constexpr int Token = 1301;

class CaptureTest : public test::ServedPlayerTest {
 protected:
  CaptureTest() { engine::SceneObject::Create("subScenes").AddComponent<core::SubSceneManager>(); }
  // Closes the dialogs first, because they notify objects of the test when they close.
  ~CaptureTest() override { core::Dialog<>::CloseAllDialogs(); }

  void SetTokens(std::int64_t count) {
    server::Rewards change;
    // Adds the difference to the present balance: going from 10 tokens to 1 adds -9.
    server::AddReward(change, Token, count - server::GetBalance(GetServerPlayer(), Token));
    server::ChangeBalances(GetServerPlayer(), change);
    Play(0.1);
  }
  CaptureGachaDialog& OpenMachine() {
    core::Open<CaptureGachaDialog>(CaptureGachaCtx{});
    Play(1.5);
    return *FindOpen<CaptureGachaDialog>();
  }
  static std::size_t CountAthletes() {
    // Counts the athletes that the client knows, not those on the server. A new player already has
    // one, so ten new athletes make 11.
    return core::Context::Services<roster::Athlete>().AthleteInfoDict.size();
  }
};

TEST_F(CaptureTest, TenNewAthletesAreShownOneByOne) {
  SetTokens(10);
  CaptureGachaDialog& dialog = OpenMachine();
  EXPECT_TRUE(core::Dialog<>::IsHomeCovered());
  TapOn(dialog, "many");
  // The dialog is locked from the tap on, before any reward is shown.
  EXPECT_FALSE(dialog.Closable());
  // Taken right after the tap, so that the check below measures the whole animation: more than 2.6
  // + 10 * 0.6 = 8.6 s.
  const double pressed = engine::Time::SinceStart();
  ASSERT_TRUE(PlayUntil([] { return core::IsOpen<ResDetailDialog>(); }, 20));
  // The machine works for at least 2.6 s, with at least 0.6 s between two capsules.
  EXPECT_GT(engine::Time::SinceStart() - pressed, 2.6 + 10 * 0.6);
  EXPECT_EQ(CountAthletes(), 11u);
  int shown = 0;
  // Confirming one athlete brings up the next, so the open dialog is looked up anew in each round.
  // The loop ends when none is left.
  while (auto* const reveal = FindOpen<ResDetailDialog>()) {
    EXPECT_TRUE(PlayUntil([&] { return reveal->GetObject().Find("uiView")->IsActive(); }, 6));
    ++shown;
    reveal->OnConfirmClick();
    Play(0.1);
  }
  EXPECT_EQ(shown, 10);
  EXPECT_TRUE(dialog.GetObject().Find("many")->IsActiveInHierarchy());
  // The effects belong to the 3D content, which is found as a parent of the sub-scene's camera and
  // not inside the dialog.
  const auto* const machine =
      core::SubSceneManager::Instance()->GetCamera()->GetComponentInParent<CaptureGacha3DContent>();
  for (const char* effect : {"enterParticle", "completeParticle"}) {
    EXPECT_FALSE(machine->GetObject().Find(effect)->IsActive()) << effect << " plays again";
  }
  EXPECT_TRUE(dialog.Closable());
  // The escape request can close the machine only because it is closable again. Home is then no
  // longer covered.
  core::Dialog<>::ProcessEscapeRequest();
  EXPECT_FALSE(core::Dialog<>::IsHomeCovered());
}

TEST_F(CaptureTest, SkippingShowsAllRewardsAtOnce) {
  SetTokens(10);
  CaptureGachaDialog& dialog = OpenMachine();
  TapOn(dialog, "many");
  ASSERT_TRUE(PlayUntil([] { return core::IsOpen<ResDetailDialog>(); }, 20));
  Play(0.5);
  FindOpen<ResDetailDialog>()->OnSkipClick();
  Play(2);
  ASSERT_TRUE(core::IsOpen<economy::RewardListDialog>());
  // The machine stays hidden behind the reward list and must return as soon as the list closes,
  // without any time being played.
  EXPECT_FALSE(dialog.GetObject().IsActive());
  FindOpen<economy::RewardListDialog>()->Close();
  EXPECT_TRUE(dialog.GetObject().Find("many")->IsActiveInHierarchy());
  EXPECT_TRUE(dialog.Closable());
}

TEST_F(CaptureTest, MachineStaysHiddenBehindOtherReward) {
  constexpr int Crown = 3420;
  SetTokens(1);
  CaptureGachaDialog& dialog = OpenMachine();
  TapOn(dialog, "one");
  economy::ResAnimHandler::ShowAnim({{Crown, 1}}, pb::ResourceAnimationNone);
  // Keeps the crown's dialog, because FindOpen returns the athlete's dialog once that opens on
  // top.
  auto* const crown = FindOpen<ResDetailDialog>();
  ASSERT_TRUE(PlayUntil([&] { return FindOpen<ResDetailDialog>() != crown; }));
  FindOpen<ResDetailDialog>()->OnConfirmClick();
  // Confirming the athlete uncovers the crown, not the machine. The machine may return only after
  // the crown is confirmed too.
  EXPECT_TRUE(crown->GetObject().IsActive());
  EXPECT_FALSE(dialog.GetObject().IsActive());
  crown->OnConfirmClick();
  EXPECT_TRUE(dialog.GetObject().Find("one")->IsActiveInHierarchy());
}

TEST_F(CaptureTest, SlowFrameDoesNotLeaveMachineEnlarged) {
  SetTokens(1);
  CaptureGachaDialog& dialog = OpenMachine();
  const engine::Camera& camera = *core::SubSceneManager::Instance()->GetCamera();
  const auto& lens = camera.Require<core::VertMinusCameraFov>();
  // Read before the tap, as the draw changes the field of view for a while. The comparison at the
  // end is exact, so the old value must be fully restored.
  const float before = lens.designTimeVerticalFieldOfView;
  ignoresRequests = true;  // the reward arrives after the slow frame
  TapOn(dialog, "one");
  engine::Time::AdvanceManualClock(3);
  server::Rewards reward;
  server::AddReward(reward, 202, 1);
  server::Grant(GetServerPlayer(), reward, net::ItemChangeType::CawRandomType);
  ASSERT_TRUE(PlayUntil([] { return core::IsOpen<ResDetailDialog>(); }, 10));
  EXPECT_EQ(lens.designTimeVerticalFieldOfView, before);
}

TEST_F(CaptureTest, RefusedOrUnansweredDrawDoesNotLockMachine) {
  SetTokens(2);
  CaptureGachaDialog& dialog = OpenMachine();
  ignoresRequests = true;
  TapOn(dialog, "one");
  Play(9);
  // Still locked after 9 s, and free at most 4 s later, with a tip that tells the player.
  EXPECT_FALSE(dialog.Closable());
  EXPECT_TRUE(PlayUntil([&] { return dialog.Closable(); }, 4));
  EXPECT_TRUE(core::IsOpen<core::TipsDialog>());
  ignoresRequests = false;

  // A reward that arrives late is still shown.
  server::Rewards late;
  server::AddReward(late, 202, 1);
  server::Grant(GetServerPlayer(), late, net::ItemChangeType::CawRandomType);
  Play(0.1);
  // The late reward locks the dialog again, although the machine had already given up on it.
  EXPECT_FALSE(dialog.Closable());
  ASSERT_TRUE(PlayUntil([] { return core::IsOpen<ResDetailDialog>(); }, 6));
  FindOpen<ResDetailDialog>()->Close();
  Play(1);

  // Removes tokens on the server only, so that the server refuses the draw.
  server::Rewards loss;
  server::AddReward(loss, Token, -2);
  // Without a session the client does not hear of the loss. It still counts 2 tokens and sends a
  // request that the server cannot grant.
  GetServerPlayer().session = nullptr;
  server::ChangeBalances(GetServerPlayer(), loss);
  GetServerPlayer().session = &GetSession();
  TapOn(dialog, "one");
  EXPECT_FALSE(dialog.Closable());
  EXPECT_TRUE(PlayUntil([&] { return dialog.Closable(); }, 5));
  // The first athlete and the late one: the refused draw has added nothing.
  EXPECT_EQ(CountAthletes(), 2u);
}

TEST_F(CaptureTest, ClawCanBeSteeredAndLiftsNewAthlete) {
  SetTokens(1);
  core::Open<CaptureRandomDialog>();
  auto& dialog = *FindOpen<CaptureRandomDialog>();
  const auto isReady = [&] { return dialog.GetObject().Find("grab")->IsActiveInHierarchy(); };
  ASSERT_TRUE(PlayUntil(isReady, 12));
  const auto& content = *engine::Ref(core::SubSceneManager::Instance()->GetCamera())
                             ->GetComponentInParent<Capture3DContent>();
  const engine::Transform& claw = content.GetTool().moveTransform->GetTransform();
  // A copy of the starting position, whereas claw is a reference and follows the movement.
  const engine::Vector3 middle = claw.GetPosition();
  const engine::Vector2 stick = GetCenter(*dialog.GetObject().Find("joystick"));
  Press(stick);
  // The stick is held 150 pixels to the right for 2 s, long enough to reach the limit. The
  // player's right is negative x here, so x drops by 1.6.
  MoveTo(stick + engine::Vector2(150, 0));
  Play(2);
  Release(stick);
  // The claw has moved as far to the player's right as it can.
  EXPECT_NEAR(claw.GetPosition().x, middle.x - 1.6f, 0.01f);
  EXPECT_NEAR(claw.GetPosition().y, middle.y, 0.01f);

  TapOn(dialog, "grab");
  EXPECT_FALSE(dialog.Closable());
  Play(3);
  // The caught athlete hangs below the claw as a CaptureEntity. It must be gone again once the
  // reward has been closed.
  EXPECT_TRUE(content.GetTool().GetComponentInChildren<CaptureEntity>());
  ASSERT_TRUE(PlayUntil([] { return core::IsOpen<ResDetailDialog>(); }, 4));
  FindOpen<ResDetailDialog>()->Close();
  Play(1);
  EXPECT_FALSE(content.GetTool().GetComponentInChildren<CaptureEntity>());
  EXPECT_TRUE(dialog.Closable());
  EXPECT_TRUE(isReady());
  EXPECT_EQ(CountAthletes(), 2u);
}

TEST_F(CaptureTest, ClawRisesWhileAnimalsAreReplaced) {
  core::Open<CaptureDialog>();
  Play(3);
  const auto& content = *engine::Ref(core::SubSceneManager::Instance()->GetCamera())
                             ->GetComponentInParent<Capture3DContent>();
  const auto getHeight = [&] {
    return content.GetTool().moveTransform->GetTransform().GetPosition().y;
  };
  const float before = getHeight();
  // Raises the event directly, without a draw. The claw must climb by more than 1 within 0.6 s and
  // be back at its old height 2 s later.
  core::Context::Services<AthleteCapture>().Listener.OnCaptureFixedPoolReset.Raise({});
  Play(0.6);
  EXPECT_GT(getHeight(), before + 1);
  Play(2);
  EXPECT_NEAR(getHeight(), before, 0.01f);
}

struct DirectionRecorder : engine::Tracked {
  // Adds one entry for each call, so the final text proves the number and order of the calls as
  // well as their directions.
  void OnHeld(engine::Vector3 way) { ways += fmt::format("{},{},{} ", way.x, way.y, way.z); }
  std::string ways;
};

TEST_F(CaptureTest, HeldPadButtonSteersUntilReleased) {
  std::vector<std::string> problems;
  DirectionRecorder recorder;
  for (const char* type : {"Forward", "Backward", "Left", "Right"}) {
    engine::SceneObject* const button = engine::ReadTemplate(
        fmt::format(R"(<Object><CaptureTouch touchType="{}"/></Object>)", type), type, problems);
    auto& touch = *engine::Instantiate(*button).GetComponent<CaptureTouch>();
    touch.OnButtonHeld += engine::Bind<&DirectionRecorder::OnHeld>(&recorder);
    engine::PointerEvent finger;
    // Three frames are run for each button: before the press, while it is held and after the
    // release. Only the middle one may report a direction, which gives one entry per button.
    Run(0);
    touch.OnPointerDown(finger);
    Run(0);
    touch.OnPointerUp(finger);
    Run(0);
    engine::Destroy(button);
  }
  EXPECT_EQ(recorder.ways, "0,0,1 0,0,-1 -1,0,0 1,0,0 ");
}

TEST_F(CaptureTest, ClawRestsIfTableIsEmpty) {
  auto& table = net::BootConfigManager::DrawCard;
  // The table is shared by everything that reads DrawCard, so it is put back at the end. The check
  // in between is an EXPECT, which does not leave the test before that.
  const auto whole = table.GetValue();
  table.SetValue(std::make_shared<net::DrawCardCfgBundle>());
  core::Open<CaptureRandomDialog>();
  // As long as the claw is given to get ready with a filled table.
  Play(12);
  auto& dialog = *FindOpen<CaptureRandomDialog>();
  EXPECT_FALSE(dialog.GetObject().Find("grab")->IsActiveInHierarchy());
  dialog.Close();
  table.SetValue(whole);
}

TEST_F(CaptureTest, ChancesCoverOnlyAvailableAnimals) {
  const auto getRates = [](const std::vector<std::int32_t>& ids, std::int32_t trophies) {
    // The pairs give each rarity its weight. No animal in these pools has rarity 4, so the weight
    // of 10 must not count.
    const net::CaptureRandomCfg machine{{}, ids, {}, {{1, 700}, {2, 250}, {3, 50}, {4, 10}}};
    std::string text;
    for (const GachaRateGroup& group : GetAnimalRates(machine, trophies)) {
      text += fmt::format("{} {}:", static_cast<int>(group.Rarity), group.Rate);
      for (const net::RewardRatio& animal : group.Animals) {
        text += fmt::format(" {} {}", animal.Id, animal.Rate);
      }
      text += "; ";
    }
    return text;
  };
  // Of the epic animals, 502 can be drawn from the start, and 702 from 700 trophies on.
  const std::vector<std::int32_t> pool{702, 502, 1102, 202, 1302, 402};
  // The weights 700, 250 and 50 add up to 1000, so rarity 1 gets 70000 of 100000. Its three
  // animals share that equally, rounded down to 23333. Groups run from the highest rarity to the
  // lowest, with ids ascending.
  EXPECT_EQ(getRates(pool, 700),
            "3 5000: 502 2500 702 2500; 2 25000: 402 25000; "
            "1 70000: 202 23333 1102 23333 1302 23333; ");
  // One trophy short, 702 is still listed but with rate 0, and its weight is left out of the sum:
  // 250 / 950 gives 26315 and 700 / 950 gives 73684.
  EXPECT_EQ(getRates({702, 202, 402}, 699), "3 0: 702 0; 2 26315: 402 26315; 1 73684: 202 73684; ");
  // No weight is left at all, and the rate must still come out as 0.
  EXPECT_EQ(getRates({702}, 0), "3 0: 702 0; ");
}

}  // namespace
}  // namespace racer::athletes
