/*
 * Loses, delays, doubles or refuses the server's answers and checks that the game's screens still
 * show the truth. Tables of screens say how to open a dialog and which taps lead to a request.
 * AnswersTest plays a row of a table: it opens the screen, disturbs the server, taps, and lets
 * things settle. It then reads the visible texts, reopens the screen and compares, since a screen
 * opened again shows the current state. Tests for single features follow, some with server routes
 * that change the player as if from another device.
 */
#include <fmt/format.h>

#include <boost/json.hpp>

#include "app/played_game.h"
#include "app/screen_faults.h"
#include "athletes/badges/badge_screens.h"
#include "athletes/boutique/boutique_screens.h"
#include "athletes/capture/capture_screens.h"
#include "athletes/roster/athlete_screens.h"
#include "athletes/training/training_screens.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/services/context.h"
#include "economy/gifts/gifts_screens.h"
#include "economy/resources/resources_screens.h"
#include "economy/shop/goods_manager.h"
#include "economy/shop/quick_purchase_handler.h"
#include "economy/shop/shop_handler.h"
#include "engine/data/localisation.h"
#include "engine/text/text_input.h"
#include "engine/ui/pointer_events.h"
#include "engine/widgets/dropdown.h"
#include "home/beat_run/beat_run_manager.h"
#include "home/hub/hub_manager.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_screens.h"
#include "modes/pvp/pvp_manager.h"
#include "modes/pvp/pvp_screens.h"
#include "net/push/push_msg_controller.h"
#include "net/push/receive_push.h"
#include "net/push/resp_code.h"
#include "progression/battle_pass/battle_pass_manager.h"
#include "progression/career_road/career_road_mgr.h"
#include "progression/career_road/career_road_screens.h"
#include "progression/tasks/task_group_view.h"
#include "progression/tasks/tasks_screens.h"
#include "roster/athletes/athlete.h"
#include "server/arena/arena.h"
#include "server/athletes.h"
#include "server/game_session.h"
#include "server/items.h"
#include "server/mail/mails.h"
#include "server/player_data.h"
#include "server/player_state.h"
#include "server/progression/tasks.h"
#include "server/route.h"
#include "server/social/friends.h"
#include "server/social/groups.h"
#include "server/world.h"
#include "social/clan/clan_handler.h"
#include "social/clan/clan_screens.h"
#include "social/friends/friend.h"
#include "social/hub/hub_screens.h"
#include "social/mail/mail_manager.h"
#include "social/mail/mail_screens.h"
#include "social/user/avatar_select_dialog.h"
#include "ui/loading/scene_mag.h"
#include "ui/widgets/animated_button.h"

namespace racer::app {
namespace {

using core::Context;

constexpr int CapsuleToken = 1301, EventCoin = 801, TrainingCoin = 401, Hat = 3320;
constexpr int DailyMilk = 1304, PaidGems = 2101;  // ids of goods

// The amounts are far above single prices, because the tests pay on the same screens again and
// again with one player.
void MakeRichPlayer(server::Player& player) {
  MakeSamplePlayer(player);
  server::Rewards gifts;
  server::AddReward(gifts, CapsuleToken, 1000);
  server::AddReward(gifts, EventCoin, 50'000);
  server::AddReward(gifts, Hat, 1);
  server::AddReward(gifts, TrainingCoin, 1000);
  server::ChangeBalances(player, gifts);
  // Adds a partner for star-ups, with enough stars to make the star-up certain to succeed.
  auto partner = *server::FindAthlete(player, server::AddAthlete(player, 302));
  partner.mutable_athletebasicinfo()->set_star(5);
  server::StoreAthlete(player, partner);
  // Several requests are needed, since an answered one leaves the list and a table's screen is
  // played more than once.
  for (const char* admirer : {"200007", "200011", "200013"}) {
    server::AskToBeFriends(*player.GetWorld().players.Find(admirer), player);
  }
}

// Makes the player the leader of a clan and of a team that other players want to join.
void MakeLeader(server::Player& player) {
  MakeRichPlayer(player);
  auto& players = player.GetWorld().players;
  for (const auto type : {social::GroupType::Clan, social::GroupType::Team}) {
    pb::GroupInfo wanted;
    wanted.set_grouptype(static_cast<int>(type));
    wanted.set_groupname("Mud Larks");
    server::Group group(player, wanted);
    group.info.set_needverification(1);
    group.info.set_faceurl("local://avatar_animal_1602");
    group.info.set_lang("en");
    server::Enter(group, *players.Find("200041"));
    // Only the clan gets newcomers. Five of them let the rows that accept and refuse an
    // application be played repeatedly.
    for (int i = 0; group.IsClan() && i < 5; ++i) {
      server::AskToJoin(group, players.Create(fmt::format("newcomer {}", i)), "Hello!");
    }
  }
}

std::int32_t GetAthlete() { return Context::Services<roster::Athlete>().MainAthleteId; }

economy::Goods GetGoods(std::int32_t id) {
  return Context::Services<economy::GoodsManager>().GetGoodsViewModel(id);
}

// A screen, and what the player taps on it.
struct Screen {
  const char* dialog;  // null: the lobby
  void (*open)();
  std::vector<const char*> taps;  // the last one sends a request
  const char* part = "";          // if set, only texts with this part in their path count
};

// Returns the first unread letter with a reward, or an empty letter if there is none.
// DoubleClaimShowsNoError ends its loop when the Id is 0.
social::LocalMailModel FindGift() {
  const auto letters = Context::Services<social::MailManager>().GetThisMails();
  const auto gift = std::ranges::find_if(letters, [](const social::LocalMailModel& one) {
    return one.HasReward() && one.IsReviewed == social::LocalMailModel::Unread;
  });
  return gift == letters.end() ? social::LocalMailModel() : *gift;
}

// The tab is a template parameter, not an argument, because Screen::open is a plain function
// pointer and cannot carry a value.
template <net::ModuleType Module>
void ShowTab() {
  ui::HomeUI::InsHome()->ModuleShowImmediately(Module);
}

template <athletes::AthDetailTabType Tab>
void OpenDetails() {
  athletes::AthleteDetailDialogCtx context;
  context.AthleteId = GetAthlete();
  context.TabType = Tab;
  core::Open<athletes::AthleteDetailDialog>(std::move(context));
}

// On these screens, the player pays, receives something or answers a request.
const Screen paymentScreens[] = {
    {"CaptureGachaDialog",
     [] { core::Open<athletes::CaptureGachaDialog>(athletes::CaptureGachaCtx{}); },
     {"CaptureGachaDialog/many"}},
    {"BoutiqueDialog",
     [] { core::Open<athletes::BoutiqueDialog>(athletes::BoutiqueCtx{}); },
     {"BoutiqueDialog/many"}},
    {"AthleteDetailDialog",
     &OpenDetails<athletes::AthDetailTabType::AthAttr>,
     {"AthleteDetailDialog/attrBottom"}},
    {"AthleteRenameDialog",
     [] {
       // The name must be typed before the tap, since the table's taps can press buttons but
       // cannot enter text.
       core::Open<athletes::AthleteRenameDialog>(
           athletes::AthleteRenameDialogContext{{}, GetAthlete()});
       core::FindOpenNamed("AthleteRenameDialog")
           ->GetComponentInChildren<engine::TextInput>()
           ->SetText("Comet");
     },
     {"AthleteRenameDialog/continueBtn"}},
    {"AthleteUpgradeDialog",
     [] {
       core::Open<athletes::AthleteUpgradeDialog>(athletes::AthUpgradeCtx{{}, GetAthlete()});
     },
     {"autoToggle", "AthleteUpgradeDialog/upgradeBtn", "AthleteUpgradeTipDialog/continueBtn"}},
    {"AthleteBadgeListDialog",
     [] {
       core::Open<athletes::AthleteBadgeListDialog>(
           athletes::AthleteBadgeListCtx{{}, GetAthlete()});
     },
     {"AthleteBadgeListDialog/refreshBtn"}},
    {"TaskTabListDialog",
     [] { core::Open<progression::TaskTabListDialog>(); },
     {"TaskTabListDialog/claim"}},
    {"TaskTabListDialog",
     [] {
       core::Open<progression::TaskTabListDialog>();
       // Otherwise, the dialog would open another tab once everything on this one is claimed.
       core::FindOpenNamed("TaskTabListDialog")
           ->GetComponentInChildren<progression::TaskGroupView>()
           ->SetGroup(progression::TaskGroupData::Career);
     },
     {"claimAllBtn/button"}},
    {"BattlePassDialog",
     [] { Context::Services<progression::BattlePassManager>().ShowPass(); },
     {"BattlePassDialog/claimPlate"}},
    {"CareerRoadDialog",
     [] { core::Open<progression::CareerRoadDialog>(progression::CareerRoadDialogContext{}); },
     {"CareerRoadDialog/claimGroup"},
     "claimGroup"},
    {"MailBoxDialog", [] { core::Open<social::MailBoxDialog>(); }, {"MailBoxDialog/collectAllBtn"}},
    {"FriendApplicationDialog",
     [] { core::OpenNamed("FriendApplicationDialog"); },
     {"FriendApplicationDialog/refuseBtn"}},
    {"ArenaMatchSelectionDialog",
     [] { core::Open<modes::ArenaMatchSelectionDialog>(); },
     {"ArenaMatchSelectionDialog/refreshBtn"}},
    {"OfflineResDialog",
     [] { core::Open<economy::OfflineResDialog>(); },
     {"OfflineResDialog/claimBtn"}},
    {"QuickPurCollectionDialog",
     [] {
       economy::QuickPurchaseHandler::TryShowQuickCollection({101, 100});
     },
     {"QuickPurCollectionDialog/GoodsItem_item", "ShopConfirmDialog/confirmBtn"}},
    {nullptr,
     [] { economy::ShopHandler::OnPurchaseClick(GetGoods(DailyMilk)); },
     {"ShopConfirmDialog/confirmBtn"}},
    {nullptr,
     [] { economy::ShopHandler::OnPurchaseClick(GetGoods(PaidGems)); },
     {"StoreSheetDialog/buyBtn"}},
};

void OpenWardrobe() { OpenDetails<athletes::AthDetailTabType::AthSkin>(); }

// On these screens, the player decides something that costs nothing.
const Screen decisionScreens[] = {
    {"AthleteDetailDialog", &OpenWardrobe, {"tabs/hat", "dress_up_item", "content/btn"}},
    {"TaskTabListDialog",
     [] { core::Open<progression::TaskTabListDialog>(); },
     {"TaskTabListDialog/daily", "TaskTabListDialog/refreshBtn"}},
    {"PvpLeagueRankDialog",
     [] {
       // Gives the game a league state directly, without the server. It has to arrive before the
       // dialog opens, so that the dialog is built from it.
       net::ReceivePush("game.pvp.league.sync",
                        R"({"nowPid": 7, "settlementPid": 6, "selfRank": 3, "isJoin": 1})");
       core::Open<modes::PvpLeagueRankDialog>();
     },
     {"PvpLeagueRankDialog/btn"}},
    {nullptr,
     [] {
       economy::QuickPurchaseHandler::TryShowItemConvert({201, 10});
     },
     {"ShopConfirmDialog/confirmBtn"}},
    {"VisitHomeListDialog",
     [] { core::OpenNamed("VisitHomeListDialog"); },
     {"VisitHomeListDialog/othersTab", "VisitHomeListDialog/refreshBtn"}},
    {nullptr,
     [] { core::OpenNamed("LayoutAthListDialog"); },
     {"list/layoutCell", "LayoutAthListDialog/confirmBtn"}},
    {nullptr,
     [] { core::OpenNamed("LayoutAthListDialog"); },
     {"LayoutAthListDialog/hubResetBtn", "CommonMsgDialog/positiveBtn"}},
    {"SettingRenameDialog",
     [] {
       core::OpenNamed("SettingRenameDialog");
       core::FindOpenNamed("SettingRenameDialog")
           ->GetComponentInChildren<engine::TextInput>()
           ->SetText("Comet");
     },
     {"panel/button"}},
    {"AvatarSelectDialog",
     [] { social::AvatarSelectDialog::ShowUserSetting(); },
     {"AvatarSelectDialog/row", "AvatarSelectDialog/confirmBtn"}},
    {"MailContentDialog",
     [] {
       core::Open<social::MailContentDialog>(social::MailContentDialogContext{{}, FindGift()});
     },
     {"MailContentDialog/confirmBtn"}},
    {"MailBoxDialog",
     [] {
       // Claims a gift first, so that there is a letter for the button that deletes what has been
       // read.
       social::MailBehavior::ClaimMail(FindGift());
       core::Open<social::MailBoxDialog>();
     },
     {"MailBoxDialog/deleteAllReadBtn", "CommonMsgDialog/positiveBtn"}},
    {"FriendRecDialog", [] { core::OpenNamed("FriendRecDialog"); }, {"FriendRecDialog/applyBtn"}},
    {"PlayerInfoDialog",
     [] {
       core::Open<social::PlayerInfoDialog>(social::PlayerInfoContext{{}, "200025"});
     },
     {"PlayerInfoDialog/applyBtn"}},
    {"ClanCreateDialog",
     [] {
       core::Open<social::ClanCreateDialog>();
       core::FindOpenNamed("ClanCreateDialog")
           ->GetComponentInChildren<engine::TextInput>()
           ->SetText("Comets");
     },
     {"ClanCreateDialog/createBtn"}},
    {"ClanSearchDialog",
     [] { core::Open<social::ClanSearchDialog>(); },
     {"ClanSearchDialog/row", "ClanJoinDetailDialog/joinBtn"}},
};

// Opens the settings of the player's clan. With `isChanged`, it writes an introduction that
// differs from the stored one: "Run!" becomes "Walk!", and anything else becomes "Run!". So there
// is something to save however often the screen is opened.
void OpenClanSettings(bool isChanged) {
  const auto clan = social::ClanHandler::GetLocalClan();
  core::Open<social::ClanSettingDialog>(social::ClanSettingCtx{{}, clan.value()});
  const auto inputs =
      core::FindOpenNamed("ClanSettingDialog")->GetComponentsInChildren<engine::TextInput>();
  if (isChanged) inputs.back()->SetText(clan->Introduction == "Run!" ? "Walk!" : "Run!");
}

const Screen leaderScreens[] = {
    {"ClanSettingDialog", [] { OpenClanSettings(true); }, {"ClanSettingDialog/confirmBtn"}},
    {"ClanApplicationDialog",
     [] {
       core::Open<social::ClanApplicationDialog>(
           social::ClanApplicationCtx{{}, social::ClanHandler::GetLocalClan()->GroupID});
     },
     {"ClanApplicationDialog/acceptBtn"}},
    {"ClanApplicationDialog",
     [] {
       core::Open<social::ClanApplicationDialog>(
           social::ClanApplicationCtx{{}, social::ClanHandler::GetLocalClan()->GroupID});
     },
     {"ClanApplicationDialog/refuseBtn"}},
    {"ClanRoleDialog",
     [] {
       core::OpenNamed("ClanRoleDialog");
       // Chooses another entry than the first before the taps confirm it.
       core::FindOpenNamed("ClanRoleDialog")
           ->GetComponentInChildren<engine::Dropdown>()
           ->SetValue(1);
     },
     {"editorItemParent/tick", "ClanRoleDialog/confirmPermBtn"}},
    {"TeamHallDialog",
     [] { core::OpenNamed("TeamHallDialog"); },
     {"TeamHallDialog/settingBtn", "TeamHallDialog/mute"}},
    {"TeamHallDialog",
     [] { core::OpenNamed("TeamHallDialog"); },
     {"TeamHallDialog/settingBtn", "TeamHallDialog/recommend"}},
    {"TeamHallDialog", [] { core::OpenNamed("TeamHallDialog"); }, {"TeamHallDialog/shareBtn"}},
    {"TeamHallDialog", [] { core::OpenNamed("TeamHallDialog"); }, {"TeamHallDialog/leaveBtn"}},
};

// While true, the server omits the push that ends its state. A server may do so, except at the
// launch.
std::atomic<bool> omitsEndOfState = false;
// Runs at each login but acts only while the flag is set. The flag is atomic because the test sets
// it while the server reads it.
const server::LoginStep omitEndOfState(
    0, +[](server::Player& player) {
      if (omitsEndOfState) player.session->SkipLaunchEnd();
    });
// While `omitsEndOfState` is true, the server also sends an empty push every second.
const server::StartStep emptyPushes(+[](server::World& world) {
  // The timer runs in tests of other kinds too, so it checks the flag each second and does nothing
  // while it is false.
  world.timers.Every(1, [&world] {
    if (!omitsEndOfState) return;
    for (server::Player* player : world.players.GetConnected())
      player->Push(server::Events::ItemBalance, pb::ItemBalanceResp());
  });
});

// How a dropped connection is restored.
enum class Reconnection {
  Button,        // with the button of the message box
  NoEndOfState,  // with the button, and the server omits the push that ends its state
  AppPaused      // without a message, because it dropped while the app was paused
};

// Holds the steps shared by the tests below. The Play functions differ in how they disturb the
// server; they all open a screen from a table, tap, and pass a comparison to ExpectUpToDate or
// check the messages themselves.
class AnswersTest : public PlayedGameTest {
 protected:
  explicit AnswersTest(Reconnection reconnection = Reconnection::Button,
                       PreparePlayer welcome = &MakeRichPlayer)
      : PlayedGameTest(std::move(welcome)), reconnection(reconnection) {
    // Set in the body, after the base class has been constructed with a normal server. The
    // destructor resets it, because the flag is global and would affect the next test.
    omitsEndOfState = reconnection == Reconnection::NoEndOfState;
  }
  ~AnswersTest() override { omitsEndOfState = false; }

  // Drops the connection and restores it in the way that the test's parameter asks for. Tests that
  // have called StopResponding rely on this to get a server that answers again, as they do not
  // switch it back themselves.
  void Reconnect() {
    if (reconnection == Reconnection::AppPaused) return PauseApp();
    server->Disconnect(0);
    ASSERT_TRUE(Await([] { return core::IsOpen<core::CommonMsgDialog>(); }));
    RunFor(1);
    // The player must be able to reach the button, even if the game had blocked input while it
    // waited for an answer.
    EXPECT_TRUE(engine::IsInterfaceInputOn());
    Tap("CommonMsgDialog/positiveBtn");
    ASSERT_TRUE(Await(&IsConnected));
    // Without the push that ends the state, the game needs longer to decide that the state is
    // complete, so this waits 8 seconds instead of 1.
    RunFor(reconnection == Reconnection::NoEndOfState ? 8 : 1);
    EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());
  }
  // The order matters: the app pauses, the connection drops, time passes, and only then does the
  // app resume. The game therefore learns of the loss on its return and must reconnect by itself,
  // without a new message box.
  void PauseApp() {
    const bool wasMessageOpen = core::IsOpen<core::CommonMsgDialog>();  // before the app was left
    running->Pause();
    server->Disconnect(0);
    test::WaitForOtherThreads(std::chrono::milliseconds(200));
    engine::Time::AdvanceManualClock(50);
    running->Resume();
    // Compares with the earlier state instead of expecting no box, because the screen under test
    // may itself have a box open.
    EXPECT_EQ(core::IsOpen<core::CommonMsgDialog>(), wasMessageOpen);
    ASSERT_TRUE(Await(&IsConnected));
    RunFor(1);
    EXPECT_FALSE(core::IsOpen<core::CommonMsgDialog>());
  }
  // Expects a request that the game sends once it has received the server's state.
  void ExpectRequest(const std::string& event) {
    std::vector<std::string> journal;
    EXPECT_TRUE(Await([&] {
      // TakeRequestLog empties the log, so the requests are gathered over the attempts of Await.
      // Requests taken here are gone for a later call, so a test that waits for two events needs
      // care with their order.
      std::ranges::move(server->TakeRequestLog(), std::back_inserter(journal));
      return std::ranges::find(journal, event) != journal.end();
    })) << event;
  }
  // Closes what opens by itself, such as rewards, until the player sees the screen again.
  void GoBackTo(const char* dialog) {
    // The player is back when nothing lies above the wanted screen. If it is open, one dialog may
    // show; if it has closed or `dialog` is null, none may. With a reward above the screen, the
    // count is 2 and the player is not back yet.
    const auto isBack = [&] {
      const auto* const screen = dialog ? core::FindOpenNamed(dialog) : nullptr;
      // While the result of a draw is playing, the boutique is open but its button cannot be
      // touched. The count of dialogs alone would not reveal this.
      const bool isDrawing =
          core::FindOpenNamed("BoutiqueDialog") && !FindTouchPoint("BoutiqueDialog/many");
      if (isDrawing) return false;
      return core::Dialog<>::CheckDialogShowingCount() <= (screen ? 1 : 0) &&
             (!screen || screen->Closable()) && !FindContinueButton();
    };
    // Gives up after 200 rounds, at least 100 seconds of the game's time, and then reports the
    // dialog that is in the way.
    for (int i = 0; i < 200; ++i) {
      RunFor(0.5);
      // Looks again after a pause, because another reward may open shortly after the last one has
      // closed.
      if (isBack()) Run(3);
      if (isBack()) return;
      // A button to continue is preferred to the escape request, which is sent only if more
      // dialogs are open than expected.
      if (const char* const button = FindContinueButton()) {
        Tap(button);
      } else if (core::Dialog<>::CheckDialogShowingCount() >
                 (dialog && core::FindOpenNamed(dialog) ? 1 : 0)) {
        core::Dialog<>::ProcessEscapeRequest();
      }
    }
    // Names the top dialog and its texts, so that a failure tells what could not be closed.
    const auto* const top = core::Dialog<>::GetTop();
    ADD_FAILURE() << "Cannot return to the screen because of "
                  << (top ? top->GetObject().GetName() : "the lobby")
                  << fmt::format(": {}", fmt::join(top ? GetVisibleTexts(top->GetObject())
                                                       : std::vector<std::string>(),
                                                   ", "));
  }
  // Loads the scene again instead of only closing dialogs, so the lobby is built from the current
  // state. Comparisons of the lobby depend on this, since it cannot be closed and reopened like a
  // dialog.
  void ShowLobby() {
    ui::SceneMag::Instance().LoadScene(ui::Scenes::c_Camp);
    ASSERT_TRUE(
        Await([] { return !ui::SceneMag::Instance().IsLoading() && ui::HomeUI::InsHome(); }));
    RunFor(1);
    ui::HomeUI::InsHome()->ModuleShowImmediately(net::ModuleType::Shop);
  }
  // These two buttons belong to displays that must be tapped to go on. Returns null if neither can
  // be touched.
  static const char* FindContinueButton() {
    for (const char* button : {"BoutiqueDialog/tap", "AthleteUpgradeResDialog/continueBtn"}) {
      if (FindTouchPoint(button)) return button;
    }
    return nullptr;
  }

  // Adds red dots, marks and the faces of buttons.
  static void AddMarks(const engine::SceneObject& object, const std::string& above,
                       std::vector<std::string>& marks) {
    // Hidden objects are skipped with their children, so a red dot counts only while it is
    // visible.
    if (!object.IsActive()) return;
    const std::string name = above + "/" + object.GetName();
    const auto* const button = object.GetComponent<ui::AnimatedButton>();
    if (button) marks.push_back(fmt::format("{}: {}", name, button->GetFace()));
    // "Dot" may be anywhere in the path, so objects inside a dot are listed too; "Mark" counts
    // only at the end of the path.
    if (name.find("Dot") != name.npos || name.ends_with("Mark")) marks.push_back(name);
    for (const engine::SceneObject* child : object.GetChildren()) AddMarks(*child, name, marks);
  }
  // Returns the texts on the screen, except those that change by themselves, such as the time left.
  std::vector<std::string> Read(const Screen& screen) {
    // Collects the texts with their paths from the screen, or from the lobby if the screen has no
    // dialog. The list is empty if the screen is not open, which CompareWithReopened takes as
    // closed.
    const auto read = [&] {
      const engine::Component* const shown =
          screen.dialog ? core::FindOpenNamed(screen.dialog)
                        : dynamic_cast<engine::Component*>(ui::HomeUI::InsHome().Get());
      std::vector<std::string> words;
      if (shown) words = GetVisibleTexts(shown->GetObject());
      if (shown && readsMarks) AddMarks(shown->GetObject(), "", words);
      std::erase_if(words, [&](const std::string& one) {
        // Skips dots that depend on other players, and a tip that disappears by itself.
        const auto has = [&](const char* part) { return one.find(part) != one.npos; };
        // An empty part is found in every text, so a screen without a part keeps them all.
        return has("navBar") || has("mailRedDot") || has("taskTip") || !has(screen.part);
      });
      // Both set_intersection here and set_difference in GetDifference need sorted input.
      std::ranges::sort(words);
      return words;
    };
    const std::vector<std::string> words = read();
    // Waits a little over a second, so that a countdown in seconds shows another text at the
    // second reading. The intersection then drops it: "0:59" and "0:58" are both left out.
    Run(1.1);
    std::vector<std::string> lasting;
    std::ranges::set_intersection(words, read(), std::back_inserter(lasting));
    return lasting;
  }
  bool readsMarks = false;

  // Lists what `a` has and `b` lacks. Repeated texts count: if `a` holds a text twice and `b`
  // once, it is listed once.
  static std::string GetDifference(const std::vector<std::string>& a,
                                   const std::vector<std::string>& b) {
    std::vector<std::string> only;
    std::ranges::set_difference(a, b, std::back_inserter(only));
    std::string text;
    for (const std::string& one : only) text += "\n  " + one;
    return text;
  }

  // Reconnects. Returns how the open screen then differs from the same screen when it is opened
  // again; empty if it does not.
  std::string FindOutdatedTexts(const Screen& screen, const std::function<void()>& reopen,
                                const std::function<void()>& chooseAgain = {}) {
    Reconnect();
    return CompareWithReopened(screen, reopen, chooseAgain);
  }
  std::string CompareWithReopened(const Screen& screen, const std::function<void()>& reopen,
                                  const std::function<void()>& chooseAgain = {}) {
    // Rewards or messages may have opened above the screen, and they must be gone before its texts
    // are read.
    GoBackTo(screen.dialog);
    const std::vector<std::string> shown = Read(screen);
    core::Dialog<>::CloseAllDialogs();
    RunFor(0.5);
    if (shown.empty()) return "";  // the screen has closed
    // Starts from the lobby, opens the screen, clears what opens above it, and reads it the same
    // way as the first time, so the two lists can be compared directly.
    const auto reopenAndRead = [&](const std::function<void()>& open) {
      GoBackTo(nullptr);
      open();
      GoBackTo(screen.dialog);
      const std::vector<std::string> words = Read(screen);
      core::Dialog<>::CloseAllDialogs();
      RunFor(0.5);
      return words;
    };
    const std::vector<std::string> reopened = reopenAndRead(reopen);
    // `chooseAgain` is a second valid result. It is opened only if the first comparison fails,
    // because opening the screen takes time and may change the state.
    if (shown == reopened || (chooseAgain && shown == reopenAndRead(chooseAgain))) return "";
    return "The open screen shows outdated texts:" + GetDifference(shown, reopened) +
           "\nThe open screen lacks:" + GetDifference(reopened, shown);
  }
  // Other players may interfere, so only a difference that occurs twice is a fault.
  static void ExpectUpToDate(const std::function<std::string()>& findOutdatedTexts) {
    // Runs the whole scenario a second time only if the first attempt found something. The
    // scenario must therefore be able to start again from the state it leaves behind.
    const std::string outdated = findOutdatedTexts();
    if (!outdated.empty()) EXPECT_EQ(findOutdatedTexts(), "") << "First attempt:\n" << outdated;
  }
  void Open(const Screen& screen, std::size_t taps = 0) {
    // A dialog opens at once, and the lobby is loaded first for the other screens. Their `open`
    // acts on the lobby, so it is called only after the lobby has had time to appear.
    screen.dialog ? screen.open() : ShowLobby();
    RunFor(0.5);
    Run(2.5);
    if (!screen.dialog) screen.open(), RunFor(1);
    for (std::size_t i = 0; i < taps; ++i) Tap(screen.taps[i]);
  }
  // Makes the first `taps` taps of the screen, then drops the connection. If `isReceived`, the
  // server has received the request of the last tap.
  void Play(const Screen& screen, std::size_t taps, bool isReceived) {
    SCOPED_TRACE(fmt::format("{} is {}received", screen.taps[taps - 1], isReceived ? "" : "not "));
    // For the upgrade dialog and `taps` 2, this opens the dialog, taps the toggle, makes the
    // server silent and taps the upgrade button. As that is not the last tap, the screen is
    // compared with one on which the same two taps were made again. After the last tap, it is
    // compared with a freshly opened screen.
    ExpectUpToDate([&] {
      Open(screen, taps - 1);
      // The argument is inverted: true means that requests are lost on the way, false that only
      // the answers are lost.
      server->StopResponding(!isReceived);
      Tap(screen.taps[taps - 1]);
      const bool isLast = taps == screen.taps.size();
      const auto choose = [&] { Open(screen, 1); };
      // If the server has not received the request, the screen may still show what the player had
      // chosen.
      return FindOutdatedTexts(
          screen, [&] { Open(screen, isLast ? 0 : taps); },
          isLast && taps > 1 && !isReceived ? std::function<void()>(choose) : nullptr);
    });
  }
  static bool IsMessageShown() {
    return core::IsOpen<core::TipsDialog>() || core::IsOpen<core::CommonMsgDialog>();
  }
  // Taps again, starting where the player left off.
  void TapAgain(const Screen& screen) {
    // Searches from the last tap backwards for one that can still be made. After a refusal, an
    // earlier dialog may be all that is left, and then the later taps must be repeated from there.
    const auto last =
        std::ranges::find_if(screen.taps.rbegin(), screen.taps.rend(),
                             [](const char* tap) { return FindTouchPoint(tap).has_value(); });
    const bool isClosed = last == screen.taps.rend();
    if (isClosed) Open(screen);
    // A reverse iterator's base points one past its element, hence the -1. If only the second of
    // three taps can be made, base() is at index 2 and the loop starts at index 1.
    for (auto tap = isClosed ? screen.taps.begin() : last.base() - 1; tap != screen.taps.end();
         ++tap) {
      // Stops tapping once a message is shown, because a further tap could close it before the
      // caller sees it.
      if (!IsMessageShown()) Tap(*tap);
    }
  }
  // The server refuses the request twice. Each time the game must show why.
  void PlayRefused(const Screen& screen) {
    SCOPED_TRACE(screen.taps.back());
    ExpectUpToDate([&] {
      Open(screen, screen.taps.size() - 1);
      server->SetRefusesAll(true);
      std::string silent;
      for (int i = 0; i < 2 && silent.empty(); ++i) {
        // Closes the tip of the refusal before; otherwise, the second round would pass without a
        // new message.
        core::Close<core::TipsDialog>();
        // The first tap is the one that Open has left out. The second has to find its own way, as
        // the refusal may have closed a dialog.
        i == 0 ? Tap(screen.taps.back()) : TapAgain(screen);
        if (!Await(&IsMessageShown, 5)) silent = fmt::format("No message after refusal {}", i);
        core::Close<core::CommonMsgDialog>();
        RunFor(0.5);
      }
      server->SetRefusesAll(false);
      if (!silent.empty()) core::Dialog<>::CloseAllDialogs();
      // A missing message is returned like an outdated text, so ExpectUpToDate repeats the
      // scenario before it reports a fault. The server must accept requests again before that,
      // which is why the refusal ends above.
      if (!silent.empty()) return silent;
      // With several taps, the first one only selects a tab or an entry, so it is made again to
      // get the same view.
      return CompareWithReopened(screen, [&] { Open(screen, screen.taps.size() > 1 ? 1 : 0); });
    });
  }

  // The answer comes late, or twice, and the player taps again in the meantime.
  void PlaySlow(const Screen& screen, double seconds) {
    // Skips screens that show other suggestions each time, or have nothing left to do the second
    // time.
    constexpr std::string_view others[] = {
        "VisitHomeListDialog/othersTab", "PvpLeagueRankDialog/btn",
        "MailBoxDialog/deleteAllReadBtn", "FriendRecDialog/applyBtn", "ClanSearchDialog/row"};
    if (std::ranges::count(others, screen.taps.front()) > 0) return;
    SCOPED_TRACE(screen.taps.back());
    // Decides what the game should do: for a delay below the answer time it waits quietly, and for
    // a longer one it reports the missing answer.
    const bool isAwaited = seconds < net::AwaitedAnswer::AnswerTime;
    ExpectUpToDate([&] {
      Open(screen, screen.taps.size() - 1);
      server->DelayPushes(true);
      Tap(screen.taps.back());
      RunFor(seconds / 2);
      // The second tap comes halfway through the delay. It is skipped if the game has already
      // hidden or covered the button.
      if (const auto place = FindTouchPoint(screen.taps.back())) TapAt(*place);
      if (isAwaited) {
        RunFor(seconds / 2);
      } else {
        // Half of the time has passed before the second tap, so the message must come within
        // `seconds` of the first one.
        EXPECT_TRUE(Await(&IsMessageShown, seconds / 2)) << "must report the missing answer";
      }
      // Must be set before the pushes are released, so that the delayed answers come twice. Late
      // answers after a timeout are sent once.
      server->SetAnswersTwice(isAwaited);
      server->DelayPushes(false);
      // Runs past the moment at which a request that was still counted as open would be reported.
      // With a delay of 3 seconds, the total is 3 + AnswerTime - 2, one second more than the
      // limit.
      RunFor(isAwaited ? net::AwaitedAnswer::AnswerTime - 2 : 1);
      server->SetAnswersTwice(false);
      EXPECT_FALSE(isAwaited && core::IsOpen<core::TipsDialog>())
          << "must not report a completed request as failed";
      core::Close<core::TipsDialog>();
      return CompareWithReopened(screen, [&] { Open(screen, screen.taps.size() > 1 ? 1 : 0); });
    });
  }

  // The game reports a missing answer. The player leaves the screen, returns and taps again.
  void PlayLate(const Screen& screen) {
    // Requests that the game may send twice.
    constexpr std::string_view free[] = {"athlete.rename", "friend.response", "iap.order.verify"};
    SCOPED_TRACE(screen.taps.back());
    Open(screen, screen.taps.size() - 1);
    RunFor(0.3);
    // Discards what opening the screen has requested, so that `ordered` holds only what the tap
    // has caused.
    server->TakeRequestLog();
    server->DelayPushes(true);
    Tap(screen.taps.back());
    const std::vector<std::string> ordered = server->TakeRequestLog();
    EXPECT_TRUE(Await(&IsMessageShown, 12)) << "must report the missing answer";
    // Leaves and opens the screen again while the answer is still held back. The game must
    // remember the pending request even though the dialog that sent it is gone.
    core::Dialog<>::CloseAllDialogs();
    Open(screen);
    for (const char* tap : screen.taps) {
      // Tries the whole sequence of taps but skips what cannot be touched, because the game may
      // disable a button while its request is pending.
      if (const auto place = FindTouchPoint(tap)) TapAt(*place);
    }
    for (const std::string& event : server->TakeRequestLog()) {
      // Only events that the first tap had already sent are faults. Other requests, such as those
      // for lists, may appear.
      const bool isAgain = std::ranges::count(ordered, event) > 0;
      EXPECT_FALSE(isAgain && std::ranges::count(free, event) == 0) << event;
    }
    // Removes the report of the missing answer before the answers are released, so a tip after
    // that can only be a new one.
    core::Close<core::TipsDialog>();
    server->DelayPushes(false);
    RunFor(1);
    EXPECT_FALSE(core::IsOpen<core::TipsDialog>())
        << "must not report a completed request as failed";
    core::Dialog<>::CloseAllDialogs();
    GoBackTo(nullptr);
  }

  const Reconnection reconnection;
};

// Runs its tests once for each value of Reconnection, while tests of AnswersTest itself run once,
// with the button.
class LostAnswersTest : public AnswersTest, public testing::WithParamInterface<Reconnection> {
 protected:
  LostAnswersTest() : AnswersTest(GetParam()) {}
};

TEST_P(LostAnswersTest, OpenScreenIsCurrentAfterReconnect) {
  for (const Screen& screen : paymentScreens) {
    // Drops the connection after each tap in turn. A screen with three taps is played four times:
    // with the request lost after one, two and three taps, and then with the last request
    // received.
    for (std::size_t taps = 1; taps <= screen.taps.size(); ++taps) Play(screen, taps, false);
    Play(screen, screen.taps.size(), true);
  }
}

TEST_F(AnswersTest, RefusedPaymentShowsReasonAndCurrentState) {
  for (const Screen& screen : paymentScreens) PlayRefused(screen);
}

TEST_F(AnswersTest, RefusedDecisionShowsReasonAndCurrentState) {
  for (const Screen& screen : decisionScreens) PlayRefused(screen);
}

class LeadersAnswersTest : public AnswersTest {
 protected:
  // Makes only the first player a leader, because this function is also called for the players that
  // MakeLeader creates.
  LeadersAnswersTest()
      : AnswersTest(Reconnection::Button, [isFirst = true](server::Player& player) mutable {
          if (std::exchange(isFirst, false)) MakeLeader(player);
        }) {}
};

// Needs its own fixture because these screens exist only for the leader of a clan and a team.
TEST_F(LeadersAnswersTest, RefusedRequestShowsReasonAndCurrentState) {
  for (const Screen& screen : leaderScreens) PlayRefused(screen);
}

TEST_F(LeadersAnswersTest, RepeatedLateAnswerCountsOnce) {
  for (const Screen& screen : leaderScreens) PlaySlow(screen, 3);
}

// Requests that the player has not made by a tap must not disturb with a message when they are
// refused.
TEST_F(AnswersTest, AutomaticRequestsFailSilently) {
  Context::Services<home::HubManager>().SaveInteractState(134, 1);
  RunFor(0.5);
  server->SetRefusesAll(true);
  Reconnect();  // the game sends the player's home again
  Context::Services<modes::ArenaManager>().ArenaRewardClaimReq();
  RunFor(1);
  EXPECT_FALSE(core::IsOpen<core::TipsDialog>());
}

TEST_F(AnswersTest, RepeatedLateAnswerCountsOnce) {
  for (const Screen& screen : paymentScreens) PlaySlow(screen, 3);
  for (const Screen& screen : decisionScreens) PlaySlow(screen, 3);
}

TEST_F(AnswersTest, AnswerAfterTimeoutIsApplied) {
  // The answer comes after the game has reported it missing. It must still be applied, so that the
  // reopened screen and the open one agree.
  for (const Screen& screen : paymentScreens) PlaySlow(screen, 12);
}

TEST_F(AnswersTest, PendingRequestIsNotRepeated) {
  for (const Screen& screen : paymentScreens) PlayLate(screen);
}

// One answer never comes, though the connection is up. The game reconnects to get the state again.
TEST_F(AnswersTest, MissingAnswerCausesReconnect) {
  constexpr std::string_view orders[] = {"AthleteDetailDialog/attrBottom",
                                         "BattlePassDialog/claimPlate",
                                         "MailBoxDialog/collectAllBtn"};
  for (const Screen& screen : paymentScreens) {
    if (std::ranges::count(orders, screen.taps.front()) == 0) continue;
    for (const bool isReceived : {false, true}) {
      SCOPED_TRACE(fmt::format("{} is {}received", screen.taps.front(), isReceived ? "" : "not "));
      ExpectUpToDate([&] {
        Open(screen);
        server->StopResponding(!isReceived);
        Tap(screen.taps.front());
        EXPECT_TRUE(Await(&IsMessageShown, 12)) << "must report the missing answer";
        core::Close<core::TipsDialog>();
        // No one drops the connection here. The game has to do it itself and then connect again
        // without help.
        EXPECT_TRUE(Await([] { return !IsConnected(); }, 25));
        EXPECT_TRUE(Await(&IsConnected, 5));
        RunFor(1);
        // If the request was lost, the game tells the player after the reconnect that it did not
        // go through. If the server had received it, the new state shows the success and no
        // message may appear.
        EXPECT_EQ(IsMessageShown(), !isReceived);
        return CompareWithReopened(screen, [&] { Open(screen); });
      });
    }
  }
}

// The server has completed the first purchase. The game must not send the second purchase again
// while it is pending.
TEST_F(AnswersTest, CompletedPurchaseDoesNotEndPendingOne) {
  constexpr int Milk = 3201, Medals = 4501;
  server->DelayPushes(true);
  for (const int goods : {Milk, Medals}) economy::ShopHandler::DoPurchase(GetGoods(goods));
  // Delivers the goods of the first purchase only, while the answers to both are held back. The
  // game must match it to the right purchase instead of ending both.
  net::ReceivePush("game.item.change",
                   R"({"rewardType": 13, "changes": [{"itemId": 101, "itemCnt": 100}]})");
  RunFor(0.1);
  server->TakeRequestLog();
  // The medals are still pending, so this must send nothing. The milk below has arrived and may be
  // bought again, which shows that the game is not simply blocking the shop.
  economy::ShopHandler::DoPurchase(GetGoods(Medals));
  RunFor(0.1);
  EXPECT_THAT(server->TakeRequestLog(), testing::Not(testing::Contains("shop.buy")));
  economy::ShopHandler::DoPurchase(GetGoods(Milk));
  RunFor(0.1);
  EXPECT_THAT(server->TakeRequestLog(), testing::Contains("shop.buy"));
  server->DelayPushes(false);
}

// Claims the same rewards twice before the first answer arrives. The player receives everything, so
// the game must not show the error of the second claim.
TEST_F(AnswersTest, DoubleClaimShowsNoError) {
  while (const std::int64_t gift = FindGift().Id) {
    server->DelayPushes(true);
    core::Open<social::MailContentDialog>(social::MailContentDialogContext{{}, FindGift()});
    RunFor(1);
    Tap("MailContentDialog/confirmBtn");
    core::Close<social::MailContentDialog>();
    core::Open<social::MailBoxDialog>();
    RunFor(1);
    Tap("MailBoxDialog/collectAllBtn");
    server->DelayPushes(false);
    // Waits until another letter, or none, is the next gift; otherwise, the loop would claim the
    // same one again.
    ASSERT_TRUE(Await([&] { return FindGift().Id != gift; }, 5));
    RunFor(1);
    EXPECT_FALSE(core::IsOpen<core::TipsDialog>());
    core::Dialog<>::CloseAllDialogs();
  }
  auto& road = Context::Services<progression::CareerRoadMgr>();
  std::vector<int> rows;
  // Goes from the highest row down, so rows[0] is the highest. When it has been claimed, the
  // claims for the lower rows are late, and the server's refusals must stay hidden.
  for (int row = road.GetAllowClaimIndex(); row > road.GetClaimIndex(); --row) {
    if (road.CellClaimable(row)) rows.push_back(row);
  }
  // With fewer than two rows there would be no second claim, and the test would prove nothing.
  ASSERT_GT(rows.size(), 1u);
  for (const int row : rows) road.ClaimReq(row);
  ASSERT_TRUE(Await([&] { return road.GetClaimIndex() == rows[0]; }, 5));
  RunFor(1);
  EXPECT_FALSE(core::IsOpen<core::TipsDialog>());
}

// The player pays, and leaves without waiting for the result.
TEST_F(AnswersTest, LateOutcomeIsShownInLobby) {
  constexpr std::pair<std::string_view, const char*> outcomes[] = {
      {"CaptureGachaDialog/many", "RewardListDialog"},
      {"BoutiqueDialog/many", "RewardListDialog"},
      {"AthleteUpgradeTipDialog/continueBtn", "AthleteUpgradeResDialog"}};
  enum { StaysInGame, ClosesGameBefore, ClosesGameAfter };
  for (const auto turn : {StaysInGame, ClosesGameBefore, ClosesGameAfter}) {
    for (const auto& [tap, outcome] : outcomes) {
      SCOPED_TRACE(fmt::format("{}, {}", tap, static_cast<int>(turn)));
      // Finds the screen by its last tap, because that is the one that pays.
      const auto screen =
          std::ranges::find(paymentScreens, tap, [](const Screen& one) { return one.taps.back(); });
      Open(*screen, screen->taps.size() - 1);
      // Before closing the game, the server receives the payment but its answer is lost. In the
      // two other cases, the answer is held back and released later.
      turn == ClosesGameBefore ? server->StopResponding(false) : server->DelayPushes(true);
      Tap(tap);
      if (turn != ClosesGameBefore) {
        EXPECT_TRUE(Await(&IsMessageShown, 12));
        core::Dialog<>::CloseAllDialogs();
        // The answer arrives while another dialog is open, and the game closes soon after. The
        // outcome must still be shown after the restart.
        if (turn == ClosesGameAfter) core::Open<progression::TaskTabListDialog>();
        server->SetAnswersTwice(true);
        server->DelayPushes(false);
        RunFor(0.5);
        server->SetAnswersTwice(false);
      }
      if (turn != StaysInGame) {
        Restart(60);
        ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
      }
      ASSERT_TRUE(Await([&] { return core::FindOpenNamed(outcome); }, 10));
      core::FindOpenNamed(outcome)->Close();
      RunFor(1);
      EXPECT_FALSE(core::FindOpenNamed(outcome)) << "must show the outcome only once";
      GoBackTo(nullptr);
    }
  }
}

// Taps just after the dialog has opened do not count, because the player meant them for the screen
// below.
TEST_F(AnswersTest, PurchaseConfirmationIgnoresEarlyTaps) {
  economy::ShopHandler::OnPurchaseClick(GetGoods(DailyMilk));
  RunFor(0.3);
  const auto button = FindTouchPoint("ShopConfirmDialog/confirmBtn");
  ASSERT_TRUE(button);
  // Taps about every 0.35 seconds, beginning 0.3 seconds after the dialog has opened, and none of
  // the four may confirm. The last tap comes after a rest of about 0.55 seconds, and that one must
  // count.
  for (int i = 0; i < 4; ++i) {
    engine::Input::FeedTouch(0, engine::TouchPhase::Began, *button);
    RunFrames(1);
    engine::Input::FeedTouch(0, engine::TouchPhase::Ended, *button);
    RunFor(0.35);
  }
  EXPECT_TRUE(core::FindOpenNamed("ShopConfirmDialog"));
  RunFor(0.2);
  TapAt(*button);
  EXPECT_FALSE(core::FindOpenNamed("ShopConfirmDialog"));
}

TEST_F(AnswersTest, DoubleTapSendsOneRequest) {
  // Requests that a second tap may send again, because it hits the next entry or undoes the first
  // tap.
  constexpr std::string_view others[] = {"friend.response", "athlete.wear.clothes"};
  const auto play = [&](const Screen& screen) {
    SCOPED_TRACE(screen.taps.back());
    Open(screen, screen.taps.size() - 1);
    const auto place = FindTouchPoint(screen.taps.back());
    // Only notes the fault and goes on, so that the remaining screens are still checked; the taps
    // below are skipped without a place.
    if (!place) ADD_FAILURE() << "The button is missing";
    server->TakeRequestLog();
    // The server receives the requests but stays silent, so no answer can change the screen
    // between the two taps.
    server->StopResponding(false);
    // Taps the same place both times, whatever is there by then, as a player's finger would.
    for (int i = 0; place && i < 2; ++i) TapAt(*place);
    std::map<std::string, int> asked;
    for (const std::string& event : server->TakeRequestLog()) ++asked[event];
    EXPECT_FALSE(asked.empty());
    for (const auto& [event, count] : asked) {
      // Counts by event, so a tap may send several different requests but none of them twice.
      if (std::ranges::count(others, event) == 0) EXPECT_EQ(count, 1) << event;
    }
    core::Dialog<>::CloseAllDialogs();
    Reconnect();
    GoBackTo(nullptr);
  };
  for (const Screen& screen : decisionScreens) {
    // Skips the search for a clan, because the player leads a clan by then.
    if (screen.taps.front() != std::string_view("ClanSearchDialog/row")) play(screen);
  }
  for (const Screen& screen : paymentScreens) play(screen);
}

TEST_P(LostAnswersTest, AthletesDrawnBeforeDropAreShownAfterReconnect) {
  const auto& athletes = Context::Services<roster::Athlete>();
  const std::size_t before = athletes.NewAthlete.size();
  core::Open<athletes::CaptureGachaDialog>(athletes::CaptureGachaCtx{});
  RunFor(3);
  server->StopResponding(false);
  Tap("CaptureGachaDialog/many");
  Reconnect();
  EXPECT_TRUE(Await([] { return core::IsOpen<economy::ResDetailDialog>(); }));
  // The draw was paid for and completed on the server. Its ten athletes must be announced once,
  // neither lost nor counted again with the state that arrives on the reconnect.
  EXPECT_EQ(athletes.NewAthlete.size(), before + 10);
}

TEST_P(LostAnswersTest, HatStaysOnAndIsResentAfterReconnect) {
  athletes::AthleteDetailDialogCtx wardrobe;
  wardrobe.AthleteId = GetAthlete();
  wardrobe.TabType = athletes::AthDetailTabType::AthSkin;
  core::Open<athletes::AthleteDetailDialog>(std::move(wardrobe));
  RunFor(2);
  Tap("tabs/hat");
  Tap("dress_up_item");
  // Compares the end of the text's path and its content, so only the label of the button counts
  // and not the same word elsewhere.
  const auto says = [](const char* wanted) {
    return std::ranges::any_of(
        GetVisibleTexts(core::FindOpenNamed("AthleteDetailDialog")->GetObject()),
        [&](const std::string& one) {
          return one.ends_with(std::string("btn/body/label: ") + wanted);
        });
  };
  EXPECT_TRUE(says("Wear"));
  server->StopResponding(true);
  Tap("content/btn");
  // The game shows the hat as worn before the server has confirmed it. The last check makes sure
  // that the server's older state does not take it off again.
  EXPECT_TRUE(says("Take off"));
  // Clears the log, so that ExpectRequest can only find a request that was sent after the drop.
  server->TakeRequestLog();
  Reconnect();
  ExpectRequest("athlete.wear.clothes");
  RunFor(0.1);
  EXPECT_TRUE(says("Take off"));
}

// The game sends the friend request again after the reconnect, because the server's state does not
// contain the requests that the player has sent.
TEST_P(LostAnswersTest, LostFriendRequestIsResent) {
  core::OpenNamed("FriendRecDialog");
  RunFor(1);
  server->StopResponding(true);
  Tap("FriendRecDialog/applyBtn");
  const auto* const toast = core::FindOpen<core::TipsDialog>();
  ASSERT_TRUE(toast);
  EXPECT_THAT(GetVisibleTexts(toast->GetObject()),
              testing::Contains(testing::HasSubstr(engine::Localise("label_friend_applied"))));
  server->TakeRequestLog();
  Reconnect();
  // Closes the notice of the first request, so that the last check sees only one caused by the
  // repetition.
  core::Close<core::TipsDialog>();
  ExpectRequest("friend.add");
  RunFor(0.5);
  EXPECT_FALSE(core::IsOpen<core::TipsDialog>()) << "must not notify the player twice";
}

TEST_P(LostAnswersTest, LostLikeIsResent) {
  Context::Services<home::HubManager>().LoadOtherLayout("200007");
  ASSERT_TRUE(Await([] { return FindTouchPoint("likeBtn").has_value(); }));
  server->StopResponding(true);
  Tap("likeBtn");
  server->TakeRequestLog();
  Reconnect();
  ExpectRequest("home.praise");
}

TEST_F(AnswersTest, UnansweredVisitCanBeLeft) {
  server->StopResponding(true);
  Context::Services<home::HubManager>().LoadOtherLayout("200007");
  RunFor(0.5);
  // The lobby's button cannot be reached during a visit, so it serves as a sign of whether the
  // player is at home.
  EXPECT_FALSE(FindTouchPoint("HomePvp"));
  Tap("wayOut/backBtn");
  EXPECT_TRUE(FindTouchPoint("HomePvp"));
}

// Uses up the player's likes for today.
constexpr SocketEvent<Empty, No> UseUpLikes{"test.use_up_likes"};
// Registers a route that only tests use. The game sends its event over the normal connection, so
// the change happens on the server in order with the other requests.
const server::Route useUpLikes(
    UseUpLikes, +[](server::Player& player) {
      auto& liked = server::GetState<server::NumbersById>(player, "likedHomes");
      for (int i = 0; i < 20; ++i) liked[std::to_string(i)] = server::Timers::Now();
    });

TEST_F(AnswersTest, RefusedLikeAndFriendRequestAreRolledBack) {
  net::WsClient::Instance().SendEvent(UseUpLikes);
  Context::Services<home::HubManager>().LoadOtherLayout("200058");
  Tap("likeBtn");
  EXPECT_TRUE(Await([] { return core::IsOpen<core::TipsDialog>(); }, 5));
  // The button must come back, since the game had counted the like before the server refused it.
  EXPECT_TRUE(FindTouchPoint("likeBtn"));
  // Keeps the server out of the rest of the test, so that the refusal made by hand below is the
  // only answer.
  server->StopResponding(true);
  const auto& friends = Context::Services<social::Friend>();
  // The second round shows that the player can ask again after the refusal has been rolled back.
  for (int i = 0; i < 2; ++i) {
    Tap("VisitorHomeInfoDialog/addBtn");
    EXPECT_TRUE(friends.IsRequestPending("200058"));
    pb::GeneralMsgData refusal;
    refusal.set_event("friend.add");
    refusal.set_errcode(net::RespCode::Friend_1014);
    net::PushMsgController::Instance().HandlePushMsg(refusal);
    EXPECT_FALSE(friends.IsRequestPending("200058"));
  }
}

// Each of these dialogs requests a list when it opens.
TEST_P(LostAnswersTest, RequestedListsLoadAfterReconnect) {
  // The second name is a tab to tap after the dialog has opened, or null if the list is on the
  // first page.
  constexpr std::pair<const char*, const char*> lists[] = {
      {"PvpRankTabsDialog", nullptr},
      {"PvpRankListDialog", nullptr},
      {"PvpLeagueRankDialog", nullptr},
      {"ArenaRankDialog", "ArenaRankDialog/worldTab"},
      {"ClanSearchDialog", nullptr},
      {"FriendRecDialog", nullptr},
      {"TeamHallDialog", "TeamHallDialog/teamsTab"},
      {"VisitHomeListDialog", "VisitHomeListDialog/othersTab"}};
  for (const auto& [dialog, tab] : lists) {
    SCOPED_TRACE(dialog);
    server->StopResponding(true);
    core::OpenNamed(dialog);
    RunFor(1);
    if (tab) Tap(tab);
    const auto countRows = [&] {
      // The rows of a list are copies of a template and carry "(Clone)" in their path, so their
      // number tells whether the list has loaded.
      return std::ranges::count_if(
          GetVisibleTexts(core::FindOpenNamed(dialog)->GetObject()),
          [](const std::string& one) { return one.find("(Clone)") != one.npos; });
    };
    const auto before = countRows();
    Reconnect();
    // Compares with the number before the reconnect, because some dialogs show other copies even
    // without the list.
    EXPECT_TRUE(Await([&] { return countRows() > before; }, 5)) << before;
    core::Dialog<>::CloseAllDialogs();
    RunFor(0.5);
  }
}

TEST_P(LostAnswersTest, MiniGameResultsSurviveDrop) {
  auto& hub = Context::Services<home::HubManager>();
  auto& songs = Context::Services<home::BeatRunManager>();
  songs.LoadLevelConfigData();
  ASSERT_TRUE(songs.OnRaceLevelResp(1));
  const auto getBest = [&] {
    return hub.MiniGameRecord[static_cast<int>(home::GameModel::GameBoxing)];
  };
  // Reports one result to both kinds of mini-game, so each call of this sends two requests.
  const auto play = [&](int score) {
    hub.RecordMiniGame(home::GameModel::GameBoxing, score, score, true);
    songs.BeatRunFinishReq(score);
  };
  const int best = getBest();
  // The game also sends results below the best score, because tasks count every result.
  for (const char* event : {"home.game.finish", "activity.game.finish"}) {
    // Each event gets its own drop, because ExpectRequest empties the log and could take the other
    // event along with the one it waits for.
    server->StopResponding(true);
    play(best / 2);
    server->TakeRequestLog();
    Reconnect();
    ExpectRequest(event);
  }
  server->StopResponding(true);
  play(best + 40);  // is lost, unnoticed by the game
  // The two scores above the best differ, +40 and +80, so the second check cannot pass with the
  // result of the first.
  Reconnect();
  EXPECT_TRUE(
      Await([&] { return getBest() == best + 40 && songs.GetBestScore(1) == best + 40; }, 5));
  // This time, the game knows that it is offline when the result is recorded, unlike with the
  // silent server above.
  server->Disconnect(0);
  ASSERT_TRUE(Await([] { return !IsConnected(); }));
  play(best + 80);
  Reconnect();
  EXPECT_TRUE(
      Await([&] { return getBest() == best + 80 && songs.GetBestScore(1) == best + 80; }, 5));
}

TEST_F(AnswersTest, BestScorePersistsAcrossRestarts) {
  constexpr int Boxing = static_cast<int>(home::GameModel::GameBoxing), Points = 4321;
  auto& songs = Context::Services<home::BeatRunManager>();
  songs.LoadLevelConfigData();
  ASSERT_TRUE(songs.OnRaceLevelResp(1));
  server->StopResponding(true);
  Context::Services<home::HubManager>().RecordMiniGame(home::GameModel::GameBoxing, Points, Points,
                                                       true);
  songs.BeatRunFinishReq(Points);
  RunFor(0.5);
  Restart(60);
  ASSERT_TRUE(Await([] { return IsHome() && ui::HomeUI::InsHome(); }));
  EXPECT_TRUE(Await(
      [&] {
        // Fetches the services again, because the restarted game has new ones and `songs` still
        // refers to the old one.
        return Context::Services<home::HubManager>().MiniGameRecord[Boxing] == Points &&
               Context::Services<home::BeatRunManager>().GetBestScore(1) == Points;
      },
      5));
}

// Turns off the lamp and moves a plant, as if on another device.
constexpr int Lamp = 734, Plant = 1134;
constexpr SocketEvent<Empty, No> RearrangeHome{"test.rearrange_home"};
const server::Route rearrangeHome(
    RearrangeHome, +[](server::Player& player) {
      auto& home = server::GetPush(player, server::Events::HubLayoutSync);
      for (auto& lamp : *home.mutable_interactunitstatemap()) lamp.mutable_value()->set_state(0);
      for (auto& thing : *home.mutable_interactunitmap()) {
        // The server stores hundredths, so 77 here is the 0.77 that the test expects in the game.
        thing.mutable_value()->mutable_pos()->set_x(77);
      }
    });

TEST_P(LostAnswersTest, HomeChangesOfOtherDeviceAreKept) {
  auto& hub = Context::Services<home::HubManager>();
  home::HubData& home = *hub.HubData;
  const auto change = [&](int state, float x) {
    hub.SaveInteractState(Lamp, home.InteractStateDict[Lamp] = state);
    hub.SaveInteractPos(Plant, home.InteractPosDict[Plant] = {x, 0, 0.5f});
  };
  // The game first sends 0 and 0.77, the same values that the other device sets later, and then 1
  // and 0.5. After the reconnect the older values must stand, and the game must not take them for
  // its own outdated state and send 1 and 0.5 again.
  change(0, 0.77f);
  RunFor(30);
  change(1, 0.5f);
  RunFor(30);  // until the server has received it
  net::WsClient::Instance().SendEvent(RearrangeHome);
  RunFor(0.5);
  Reconnect();
  EXPECT_EQ(home.InteractStateDict[Lamp], 0);
  EXPECT_NEAR(home.InteractPosDict[Plant].x, 0.77f, 0.01f);
}

TEST_P(LostAnswersTest, HomeChangesSurviveDrop) {
  const home::HubData& home = *Context::Services<home::HubManager>().HubData;
  // A copy, because `home` refers to the live data that the taps change.
  const auto living = home.AthleteLayout;
  server->StopResponding(true);
  Tap("hubLayoutBtn");
  Tap("list/layoutCell");  // an athlete who lives there
  Tap("LayoutAthListDialog/confirmBtn");
  EXPECT_EQ(home.AthleteLayout.size(), living.size() - 1);
  for (int i = 0; i < 2; ++i) {  // the second time, the server sends it
    Reconnect();
    EXPECT_EQ(home.AthleteLayout.size(), living.size() - 1);
  }
}

// Changes the player's balances, athletes, mail, tasks and arena.
constexpr SocketEvent<Empty, No> EarnRewards{"test.earn_rewards"};
const server::Route earnRewards(
    EarnRewards, +[](server::Player& player) {
      server::Rewards gains;
      for (const auto& [item, count] : {std::pair(core::ResType::Coin, 1234),
                                        {core::ResType::Milk, 500},
                                        {core::ResType::GreenGem, 77},
                                        {core::ResType::BpExp, 300},
                                        {core::ResType::ArenaScore, 15},
                                        {core::ResType::Trophy, 40}}) {
        server::AddReward(gains, static_cast<int>(item), count);
      }
      server::ChangeBalances(player, gains);
      server::AddAthlete(player, 202);
      server::SendMail(player, {{"type", 1}, {"days", 3}, {"contentMap", boost::json::object()}});
      for (const server::TaskAction action :
           {server::TaskAction::race, server::TaskAction::win, server::TaskAction::levelup}) {
        server::CountAction(player, action);
      }
      server::PushArena(player);
    });

// Earns resources, and trains and renames the athletes, as if on another device.
constexpr SocketEvent<Empty, No> TrainAthletes{"test.train_athletes"};
const server::Route trainAthletes(
    TrainAthletes, +[](server::Player& player) {
      server::Rewards gains;
      for (const auto item : {core::ResType::Coin, core::ResType::Milk, core::ResType::TrainCoin}) {
        server::AddReward(gains, static_cast<int>(item), 1234);
      }
      server::ChangeBalances(player, gains);
      server::AddAthlete(player, 202);
      // Copies the list, so that storing an athlete does not change what the loop goes through.
      auto athletes = server::GetPush(player, server::Events::AthSync).athleteinfo();
      for (auto& athlete : athletes) {
        // Level and name change with each call, up to level 50. After that the name still
        // alternates, so a repeated attempt has something new to show.
        athlete.set_lv(std::min(athlete.lv() + 1, 50));
        athlete.set_name(athlete.name() == "Comet" ? "Breeze" : "Comet");
        server::UpdateStats(athlete);
        server::StoreAthlete(player, athlete, server::Events::AthChange);
      }
    });

// An open screen must show the same as after it was closed and opened again.
TEST_F(AnswersTest, OpenScreensFollowServerUpdates) {
  // Red dots and the faces of buttons carry no text, so they have to be read explicitly to be
  // compared.
  readsMarks = true;
  const Screen all[] = {
      {nullptr, &ShowTab<net::ModuleType::Shop>, {}},
      {nullptr, &ShowTab<net::ModuleType::AthleteList>, {}},
      {"AthleteDetailDialog", &OpenDetails<athletes::AthDetailTabType::AthCareer>, {}},
      {"AthleteDetailDialog", &OpenDetails<athletes::AthDetailTabType::AthAttr>, {}},
      {"AthleteDetailDialog", &OpenDetails<athletes::AthDetailTabType::AthSkin>, {}},
      {"AthleteUpgradeDialog",
       [] {
         core::Open<athletes::AthleteUpgradeDialog>(athletes::AthUpgradeCtx{{}, GetAthlete()});
       },
       {}},
      {"AthleteBadgeListDialog",
       [] {
         core::Open<athletes::AthleteBadgeListDialog>(
             athletes::AthleteBadgeListCtx{{}, GetAthlete()});
       },
       {}},
      {"CaptureGachaDialog",
       [] { core::Open<athletes::CaptureGachaDialog>(athletes::CaptureGachaCtx{}); },
       {}},
      {"BoutiqueDialog", [] { core::Open<athletes::BoutiqueDialog>(athletes::BoutiqueCtx{}); }, {}},
      {"QuickPurCollectionDialog",
       [] {
         economy::QuickPurchaseHandler::TryShowQuickCollection({101, 100});
       },
       {}},
      {"ShopConfirmDialog", [] { economy::ShopHandler::OnPurchaseClick(GetGoods(DailyMilk)); }, {}},
  };
  for (const Screen& screen : all) {
    SCOPED_TRACE(screen.dialog ? screen.dialog : "lobby");
    ExpectUpToDate([&] {
      Open(screen);
      net::WsClient::Instance().SendEvent(TrainAthletes);
      // Waits for the exchange with the server, so that the open screen has had its chance to
      // update before it is read.
      SyncWithServer(0);
      RunFor(3);
      return CompareWithReopened(screen, [&] { Open(screen); });
    });
  }
}

TEST_F(AnswersTest, LobbyUpdatesAfterRewards) {
  readsMarks = true;
  const Screen tabs[] = {{nullptr, &ShowTab<net::ModuleType::Pvp>, {}},
                         {nullptr, &ShowTab<net::ModuleType::Shop>, {}},
                         {nullptr, &ShowTab<net::ModuleType::AthleteList>, {}},
                         {nullptr, &ShowTab<net::ModuleType::Activity>, {}}};
  for (const Screen& tab : tabs) {
    // The tabs have no dialog name to show in a failure, so their index is used.
    SCOPED_TRACE(&tab - tabs);
    ExpectUpToDate([&] {
      Open(tab);
      net::WsClient::Instance().SendEvent(EarnRewards);
      SyncWithServer(0);
      RunFor(3);
      return CompareWithReopened(tab, [&] { Open(tab); });
    });
  }
}

TEST_P(LostAnswersTest, ScreensShowMissedUpdatesAfterReconnect) {
  const Screen all[] = {
      {nullptr, &ShowTab<net::ModuleType::Pvp>, {}},
      {nullptr, &ShowTab<net::ModuleType::Shop>, {}},
      {nullptr, &ShowTab<net::ModuleType::AthleteList>, {}},
      {nullptr, &ShowTab<net::ModuleType::Activity>, {}},
      {"TaskTabListDialog", [] { core::Open<progression::TaskTabListDialog>(); }, {}},
      {"BattlePassDialog",
       [] { Context::Services<progression::BattlePassManager>().ShowPass(); },
       {},
       "level"},
      {"BattlePassPayDialog",
       [] { Context::Services<progression::BattlePassManager>().ShowOffer(); },
       {}},
      {"CareerRoadDialog",
       [] { core::Open<progression::CareerRoadDialog>(progression::CareerRoadDialogContext{}); },
       {}},
      {"MailBoxDialog", [] { core::Open<social::MailBoxDialog>(); }, {}},
      {"AthleteUpgradeDialog",
       [] {
         core::Open<athletes::AthleteUpgradeDialog>(athletes::AthUpgradeCtx{{}, GetAthlete()});
       },
       {}},
      {"ArenaRankDialog", [] { core::Open<modes::ArenaRankDialog>(); }, {}},
      {"ArenaMatchSelectionDialog", [] { core::Open<modes::ArenaMatchSelectionDialog>(); }, {}},
      {"PvpSelectDialog", [] { Context::Services<modes::PvPManager>().UseTicket(); }, {}},
      {"SettingDialog", [] { core::OpenNamed("SettingDialog"); }, {}},
  };
  for (const Screen& screen : all) {
    SCOPED_TRACE(screen.dialog ? screen.dialog : "lobby");
    ExpectUpToDate([&] {
      Open(screen);
      // The server receives the event and changes the player, but the game hears nothing of it.
      // The new balances, mail and tasks must therefore come with the state after the reconnect.
      server->StopResponding(false);
      net::WsClient::Instance().SendEvent(EarnRewards);
      RunFor(0.5);
      return FindOutdatedTexts(screen, [&] { Open(screen); });
    });
  }
}

// The names of these values decide how Reconnect acts, so every LostAnswersTest covers the message
// box, a state without an end, and a paused app.
INSTANTIATE_TEST_SUITE_P(Reconnections, LostAnswersTest,
                         testing::Values(Reconnection::Button, Reconnection::NoEndOfState,
                                         Reconnection::AppPaused));

}  // namespace
}  // namespace racer::app
