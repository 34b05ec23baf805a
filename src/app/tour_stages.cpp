/*
 * Plays the game's stages by touching named objects, as a player would, and draws pictures on the
 * way. A table pairs the name of each stage with the method that plays it. A stage typically opens
 * a screen from home, awaits its dialog before touching anything inside it, and goes home again,
 * so that the next stage finds the navigation where it expects it. Races of different kinds share
 * RunRace, which whistles and takes the pictures until a given dialog opens. Where no dialog marks
 * progress, a fixed pause or a condition on the game's state takes its place.
 */
#include <fmt/core.h>

#include "app/auto_whistle.h"
#include "app/touch_points.h"
#include "app/tour.h"
#include "core/dialog/dialog.h"
#include "economy/resources/currency_manager.h"
#include "progression/guide/common_guide_dialog.h"
#include "race/flow/game_flow_manager.h"
#include "race/units/animals_run_manager.h"
#include "social/friends/friend_db.h"
#include "ui/loading/scene_mag.h"

namespace racer::app {

using namespace engine;

// Only the first stage is marked for a newcomer; the others keep the default of false.
// RaceForTrophies is absent because RiseToNextStage plays it as often as needed.
const std::vector<Tour::Stage> Tour::stages = {{"begin", &Tour::Begin, true},
                                               {"rewards", &Tour::ClaimRewards},
                                               {"shop", &Tour::Shop},
                                               {"capture", &Tour::Capture},
                                               {"training", &Tour::Train},
                                               {"dress-up", &Tour::DressUp},
                                               {"trophies", &Tour::RiseToNextStage},
                                               {"arena", &Tour::RaceInArena},
                                               {"relay", &Tour::RunRelay},
                                               {"trial", &Tour::RunTimeTrial},
                                               {"games", &Tour::PlayGames},
                                               {"beat", &Tour::RunToTheBeat},
                                               {"friends", &Tour::MakeFriends},
                                               {"clan", &Tour::JoinClan},
                                               {"mail", &Tour::ReadMail},
                                               {"pass", &Tour::OpenPass},
                                               {"road", &Tour::FollowRoad},
                                               {"settings", &Tour::ChangeSettings}};

namespace {

// Checks the race flow as well as the scene, so that a wait for home does not end while a race is
// still in progress. The scene may be null, which counts as not being home.
bool IsHome() {
  const SceneObject* scene = ui::SceneMag::Instance().GetCurrent();
  return scene && scene->GetName() == "Camp" && !race::GameFlowManager::Instance().InProgress();
}

// Returns the point that the open guide asks the player to tap, or nullopt.
std::optional<Vector2> FindGuideTarget() {
  // A closed guide and an open guide without a place both give nullopt, so callers treat them
  // alike.
  const auto* const guide = core::FindOpen<progression::CommonGuideDialog>();
  return guide ? guide->GetPlace() : std::nullopt;
}

// Without a race the frame is 0, which is below the first picture's frame and also passes the
// limit of 100 in Begin.
int GetRaceFrame() {
  const auto race = race::AnimalsRunManager::Instance();
  return race ? race->GetFrameId() : 0;
}

}  // namespace

// The condition given to RunUntil does the playing: it takes pictures, works the whistle and
// finally checks for the closing dialog.
void Tour::RunRace(std::string_view end) {
  // The frames must be in ascending order, because only the next entry is compared with the race's
  // frame.
  constexpr std::pair<const char*, int> Moments[] = {
      {"presentation", 80}, {"start", 130}, {"race", 190}, {"bend", 330}, {"later", 500}};
  auto moment = std::begin(Moments);
  bool isWhistling = false;
  RunUntil(end, [&] {
    // Draws at most one picture per check. If the frame jumps from 120 to 200, "start" is drawn at
    // this check and "race" at the next. Moments that a short race does not reach are left out.
    if (moment != std::end(Moments) && GetRaceFrame() >= moment->second) Draw((moment++)->first);
    // Touches the screen only when the wanted state differs from the current one, so that a held
    // whistle is not pressed again.
    if (ShouldWhistle(isWhistling) != isWhistling) {
      const std::optional<Vector2> whistle = FindTouchPoint("whistle");
      if (isWhistling) ReleaseTouch();
      if (!isWhistling && whistle) Press(*whistle);
      // Becomes true only if the whistle was found and pressed. If it cannot be touched yet, the
      // state stays false and a later check tries again.
      isWhistling = !isWhistling && whistle;
    }
    return core::FindOpenNamed(end) != nullptr;
  });
  // The dialog can open while the whistle is held. The finger must be lifted before the taps that
  // follow.
  if (isWhistling) ReleaseTouch();
  RunFor(3);
  Draw("finish");
}

void Tour::FollowGuide() {
  constexpr double Pause = 1.5;
  // The pause comes before every search for a target, including the first, so a guide that needs a
  // moment between two steps is not taken for finished. The loop ends when no target is there
  // after 1.5 seconds.
  for (RunFor(Pause); const auto lesson = FindGuideTarget(); RunFor(Pause)) {
    Draw("guide");
    TapAt(*lesson);
  }
}

void Tour::Begin() {
  RunFor(0.3);
  Draw("splash");
  Await("PrivacyPolicyDialog");
  Draw("consent");
  Tap("agreeBtn");
  // The first race is recognised by the guide's target, not by the name of a dialog.
  RunUntil("lesson", [] { return FindGuideTarget().has_value(); });
  Draw("lesson");
  RunRace("PvpResultDialog");
  TapUntil("NoviceCompleteDialog", "PvpResultDialog/finish_view");
  RunFor(2);
  // The condition itself runs the game forward through FollowGuide. The frame limit keeps the race
  // just finished from being taken for the next: at frame 900 the wait goes on, at frame 20 of a
  // new race it ends.
  RunUntil("way to the next race", [this] {
    FollowGuide();
    // This dialog is optional on the way to a race, so it is confirmed only if it can be touched.
    if (IsThere("SelectHardDialog/confirmBtn")) Tap("SelectHardDialog/confirmBtn");
    return race::GameFlowManager::Instance().InProgress() && GetRaceFrame() < 100;
  });
  RunRace("PvpStatisticalDialog");
  TapUntil("PvpCompleteDialog", "PvpStatisticalDialog/continueCanvas");
  RunFor(2);
  // The guide is followed both before and after the arrival at home, since it can lead there and
  // go on there.
  FollowGuide();
  RunUntil("home", &IsHome);
  FollowGuide();
  GoHome();
  Draw("home");
}

void Tour::ClaimRewards() {
  Tap("bottom/taskObj");
  Await("TaskTabListDialog");
  Draw("tasks");
  Tap("TaskTabListDialog/claimAllBtn");
  RunFor(1);
  Draw("claimed");
  GoHome();
}

void Tour::Shop() {
  Tap("navBar/shop");
  RunFor(1);
  Draw("offers");
  Swipe("shopPanel/scrollView", {0, 960});
  Draw("gems");
  Tap("GoodsItem_item");
  Await("StoreSheetDialog");
  Draw("store");
  Tap("StoreSheetDialog/buyBtn");
  RunFor(3);
  Draw("paid");
  // After this second swipe, the same object name leads to ShopConfirmDialog instead of the store
  // sheet, so the stage covers both ways of buying.
  Swipe("shopPanel/scrollView", {0, 960});
  Tap("GoodsItem_item");
  Await("ShopConfirmDialog");
  Draw("question");
  Tap("ShopConfirmDialog/confirmBtn");
  RunFor(1);
  Draw("bought");
  GoHome();
}

void Tour::Capture() {
  Tap("leftLayout/claw");
  RunFor(2);
  Draw("machine");
  Tap("captureBtnContent/one");
  Await("ResDetailDialog");
  RunFor(4);
  Draw("friend");
  GoHome();
}

void Tour::Train() {
  Tap("navBar/athletes");
  RunFor(1);
  Draw("roster");
  Tap("list_cell");
  Await("AthleteDetailDialog");
  Draw("athlete");
  Tap("attrTab/attrBottom");
  RunFor(0.5);
  Draw("level");
  Tap("AthleteDetailDialog/starUp");
  RunFor(2);
  Draw("star");
  GoHome();
}

void Tour::DressUp() {
  Tap("navBar/athletes");
  RunFor(1);
  Tap("list_cell");
  Await("AthleteDetailDialog");
  Tap("AthleteDetailDialog/skinBtn");
  RunFor(1);
  Draw("wardrobe");
  Tap("skinTab/hat");
  RunFor(0.5);
  Tap("skinTab/dress_up_item");
  RunFor(0.5);
  Draw("hat");
  // The boutique is opened from the layout at home, so the athlete's dialog has to be left first.
  GoHome();
  Tap("leftLayout/style");
  Await("BoutiqueDialog");
  Draw("boutique");
  GoHome();
}

// Starts and ends at home, so that RiseToNextStage can repeat it.
void Tour::RaceForTrophies() {
  Tap("HomePvp/race");
  Await("PvpSelectDialog");
  RunFor(1);
  Draw("choice");
  Tap("PvpSelectDialog/continueBtn");
  if (IsThere("SelectHardDialog/confirmBtn")) Tap("SelectHardDialog/confirmBtn");
  RunRace("PvpStatisticalDialog");
  TapUntil("PvpCompleteDialog", "PvpStatisticalDialog/continueCanvas");
  RunFor(3);
  Draw("result");
  Tap("PvpCompleteDialog/next");
  // Only waits for home. GoHome uses the back key, which could close the promotion dialog that
  // RiseToNextStage awaits next.
  RunUntil("home", &IsHome);
}

// Plays races until the player reaches the next stage. One race is enough unless the player loses.
void Tour::RiseToNextStage() {
  // Reads the balance anew before each race. With 1240 trophies, a win worth 30 gives 1270 and
  // ends the loop, while a loss leaves the count below 1250 and leads to another race.
  const auto getTrophies = [] { return economy::ResHandler::GetResCnt(core::ResType::Trophy); };
  while (getTrophies() < NextStage) RaceForTrophies();
  Await("StagePromotionDialog");
  RunFor(4);
  Draw("promotion");
  GoHome();
}

void Tour::RaceInArena() {
  Tap("navBar/events");
  RunFor(1);
  Draw("events");
  Tap("arenaItem");
  Await("ArenaRankDialog");
  Draw("rankings");
  Tap("ArenaRankDialog/startBtn");
  Await("ArenaMatchSelectionDialog");
  Draw("rivals");
  Tap("competitorContent/go");
  Await("ArenaSelectAttackDialog");
  Draw("line-up");
  Tap("ArenaSelectAttackDialog/confirmBtn");
  RunRace("ArenaResultDialog");
  TapUntil("ArenaCompleteDialog", "ArenaResultDialog/finish_view");
  RunFor(3);
  Draw("result");
  Tap("ArenaCompleteDialog/next");
  RunUntil("home", &IsHome);
  // The picture is taken before GoHome, which would leave whatever the game shows on the return
  // from the arena.
  RunFor(2);
  Draw("back");
  GoHome();
}

void Tour::RunRelay() {
  Tap("navBar/events");
  RunFor(1);
  Tap("CenterItemRelayRace/item");
  Await("RelayRaceMainDialog");
  Draw("start");
  Tap("RelayRaceMainDialog/btnObj");
  Await("RelayRaceSelectDialog");
  Draw("choice");
  Tap("RelayRaceSelectDialog/continueBtn");
  if (IsThere("SelectHardDialog/confirmBtn")) Tap("SelectHardDialog/confirmBtn");
  RunRace("RelayRaceResultDialog");
  // Leads from the result straight home, with no further dialog to name, so TapUntil does not fit.
  // The result is tapped only while it can be touched, because it vanishes before home is reached.
  RunUntil("home", [this] {
    if (const auto place = FindTouchPoint("RelayRaceResultDialog/finish_view")) TapAt(*place);
    return IsHome();
  });
  RunFor(2);
  Draw("next-round");
  GoHome();
}

void Tour::RunTimeTrial() {
  Tap("navBar/events");
  RunFor(1);
  Tap("CenterItemTimingRace/item");
  Await("TimingRaceMainDialog");
  Draw("start");
  Tap("TimingRaceMainDialog/btnObj");
  Await("TimingRaceSelectDialog");
  Draw("choice");
  Tap("TimingRaceSelectDialog/continueBtn");
  if (IsThere("SelectHardDialog/confirmBtn")) Tap("SelectHardDialog/confirmBtn");
  RunRace("TimingRaceCompleteDialog");
  Tap("TimingRaceCompleteDialog/next");
  RunUntil("home", &IsHome);
  RunFor(2);
  GoHome();
}

void Tour::PlayGames() {
  // These names serve both to find the furniture and to name its pictures.
  for (const char* thing : {"Treadmill", "Sandbag", "BasketBall", "Barbell", "PickBoard"}) {
    // Taps until the furniture's panel opens. The first tap selects the furniture, the second uses
    // it, but an athlete may be in front of it.
    RunUntil(thing, [&] {
      // If the furniture cannot be touched at the moment, the tap is skipped, but half a second
      // still passes before the next try.
      if (const auto place = FindTouchPoint(thing)) TapAt(*place);
      RunFor(0.5);
      return IsThere("panel/startBtn");
    });
    RunFor(0.5);
    Draw(thing);
    Tap("panel/startBtn");
    // Taps at 40% of the screen's width and height: on a screen of 1000 by 2000, at (400, 800).
    for (int i = 0; i < 3; ++i) TapAt(Engine::Instance().GetHost().GetScreenSize() * 0.4f);
    Draw(fmt::format("{}-play", thing));
    // Leaves the game early. The question has to be confirmed before the result opens.
    Tap("panel/backBtn");
    Tap("CommonMsgDialog/positiveBtn");
    Await("HubGameCompleteDialog");
    RunFor(2);
    Draw(fmt::format("{}-result", thing));
    GoHome();
  }
}

void Tour::RunToTheBeat() {
  Tap("navBar/events");
  RunFor(1);
  Tap("CenterItemBeatRun/item");
  Await("MenuDialog");
  Draw("songs");
  Tap("MenuDialog/startBtn");
  Await("BeatRunDialog");
  // The run gets no touches. After the picture, the stage simply waits until the game is over.
  RunFor(8);
  Draw("run");
  Await("GameOverDialog");
  RunFor(3);
  Draw("result");
  Tap("GameOverDialog/tapToContinue");
  GoHome();
}

void Tour::MakeFriends() {
  Tap("navBar/social");
  RunFor(1);
  Tap("tabButtonHub/friendsTab");
  Draw("nobody");
  Tap("recommendBtn");
  Await("FriendRecDialog");
  Draw("suggestions");
  Tap("FriendRecDialog/applyBtn");
  Draw("asked");
  Tap("FriendRecDialog/closeBtn");
  // No dialog tells when the request is accepted, so the friend list is watched. This relies on a
  // player without friends; otherwise the wait would end at once.
  RunUntil("friend", [] { return social::FriendDB::GetFriendListCount() > 0; });
  RunFor(1);
  Draw("friend");
  Tap("tabButtonHub/chatTab");
  RunFor(1);
  Draw("conversations");
  Tap("conversationPanel/row");
  Await("ChatDialog");
  // Selects the field first, because Type does not say where the text goes.
  Tap("ChatDialog/resizeVerticalInputField");
  Type("Race you to the barn! 🏁");
  Tap("ChatDialog/sendBtn");
  RunFor(10);
  Draw("chat");
  GoHome();
}

void Tour::JoinClan() {
  Tap("navBar/social");
  RunFor(1);
  Tap("tabButtonHub/clanTab");
  Draw("clans");
  Tap("clanView/createBtn");
  Await("ClanCreateDialog");
  Tap("ClanCreateDialog/nameInput");
  Type("Mud Larks");
  Draw("founding");
  Tap("ClanCreateDialog/createBtn");
  RunFor(3);
  Draw("hall");
  GoHome();
}

void Tour::ReadMail() {
  Tap("mailBtn");
  Await("MailBoxDialog");
  Draw("letters");
  Tap("MailBoxDialog/row");
  Await("MailContentDialog");
  Draw("letter");
  Tap("MailContentDialog/confirmBtn");
  RunFor(2);
  Draw("presents");
  GoHome();
}

void Tour::OpenPass() {
  Tap("battlePassEntry");
  Await("BattlePassDialog");
  Draw("steps");
  Tap("BattlePassDialog/claimPlate");
  RunFor(2);
  Draw("claimed");
  GoHome();
}

void Tour::FollowRoad() {
  Tap("careerRoadObj");
  Await("CareerRoadDialog");
  RunFor(1);
  Draw("prizes");
  Tap("CareerRoadDialog/claimGroup");
  RunFor(2);
  Draw("claimed");
  GoHome();
}

// Only opens the settings and draws them; no setting is changed.
void Tour::ChangeSettings() {
  Tap("top/profile");
  Await("SettingDialog");
  Draw("all");
  GoHome();
}

}  // namespace racer::app
