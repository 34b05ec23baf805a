/*
 * Runs the athlete screens against a server in the same process and checks what the player would
 * see, from the roster and training to star-ups and the wardrobe. The fixture first puts a stage
 * with athlete models behind the dialogs. A typical test adds athletes or resources on the server,
 * lets time pass so that the client catches up, opens a dialog and taps objects found by name. The
 * server's player and the client's athlete service are separate states. Some tests change only one
 * of them, so the order of changes and waits matters.
 */
#include "athletes/badges/athlete_badge_list_dialog.h"
#include "athletes/dress_up/athlete_dress_up.h"
#include "athletes/roster/athlete_detail_dialog.h"
#include "athletes/roster/athlete_list_dialog.h"
#include "athletes/roster/athlete_list_panel.h"
#include "athletes/training/athlete_attr_panel.h"
#include "athletes/training/athlete_upgrade_detail_panel.h"
#include "athletes/training/athlete_upgrade_dialog.h"
#include "athletes/training/athlete_upgrade_res_dialog.h"
#include "athletes/training/athlete_upgrade_tip_dialog.h"
#include "athletes/traits/trait_tips_dialog.h"
#include "athletes/widgets/select_athlete_item.h"
#include "core/settings/player_prefs.h"
#include "economy/resources/currency_manager.h"
#include "economy/resources/res_detail_dialog.h"
#include "economy/shop/quick_pur_dialogs.h"
#include "economy/shop/shop_confirm_dialog.h"
#include "economy/shop/shop_screens.h"
#include "engine/animation/animator.h"
#include "engine/data/localisation.h"
#include "engine/render/camera.h"
#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/widgets/list_view.h"
#include "progression/guide/common_guide_dialog.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"
#include "roster/athletes/trait_util.h"
#include "roster/model/sub_scene_athlete.h"
#include "server/athletes.h"
#include "server/entries.h"
#include "server/items.h"
#include "server/player_data.h"
#include "support/served_player_test.h"
#include "ui/items/res_display_handler.h"
#include "ui/widgets/animated_button.h"

namespace racer::athletes {
namespace {

using core::FindOpen;
using core::ResType;
using economy::ResHandler;
using Ids = std::vector<std::int32_t>;

constexpr int Milk = 101, Coin = 201, Gem = 901, Lion = 102, Cat = 202, Pig = 1302;

// Tests the screens about athletes, with the stage behind them.
class TrainingScreensTest : public test::ServedPlayerTest {
 protected:
  TrainingScreensTest() {
    engine::SceneObject::Create("subScenes").AddComponent<core::SubSceneManager>();
    auto& stage = *engine::Instantiate(*engine::FindTemplate("home/showcase"))
                       .GetComponent<roster::SubSceneAthlete>();
    core::SubSceneManager::Instance()->RegisterScene(stage);
  }
  // Sets the balance to count by sending the difference as a reward, which may be negative: with
  // 500 milk on the server, SetMilk(100) adds -400. The short wait lets the client learn of the
  // change before the test goes on.
  void SetBalance(int item, std::int64_t count) {
    server::Rewards change;
    server::AddReward(change, item, count - server::GetBalance(GetServerPlayer(), item));
    server::ChangeBalances(GetServerPlayer(), change);
    Play(0.1);
  }
  void SetMilk(std::int64_t count) { SetBalance(Milk, count); }
  // Creates the athlete on the server and returns its id. The wait gives the client time to
  // receive it, since Get reads the client's own athletes.
  int Add(int model) {
    const int id = server::AddAthlete(GetServerPlayer(), model);
    Play(0.05);
    return id;
  }
  // Returns the client's athlete, so a change through this reference sends nothing to the server.
  // The id must exist, because the result of Find is dereferenced at once, and Find gives null for
  // a deleted athlete.
  static roster::AthleteInfo& Get(int id) {
    return *core::Context::Services<roster::Athlete>().Find(id);
  }
  // Opens the details and waits 0.8 seconds before returning them, so that taps meet a dialog that
  // has finished opening. A test of the first moments must open the dialog itself, as
  // OneTabIsSelectedFromTheStart does.
  AthleteDetailDialog& OpenDetails(int id) {
    AthleteDetailDialogCtx context;
    context.AthleteId = id;
    core::Open<AthleteDetailDialog>(std::move(context));
    Play(0.8);
    return *FindOpen<AthleteDetailDialog>();
  }
  static bool IsLocked(const AthleteDetailDialog& dialog) {
    return dialog.GetObject().Find("lockMask")->IsActive();
  }
  static std::string GetText(const engine::Component& dialog, std::string_view name) {
    return dialog.GetObject().Find(name)->GetComponent<engine::Text>()->GetText();
  }
};

TEST_F(TrainingScreensTest, RosterHasFourSortOrdersAndOpensDetails) {
  const int cat = Add(Cat), lion = Add(Lion), pig = Add(Pig);
  engine::SceneObject& home = engine::SceneObject::CreateRect("home");
  home.AddComponent<engine::Canvas>();
  auto& dialog = engine::Instantiate(
      *engine::FindTemplate<AthleteListDialog>("Dialogs/AthleteListDialog"), &home);
  dialog.Open();
  Play(0.5);
  auto& panel = *dialog.GetComponentInChildren<AthleteListPanel>();
  const auto getIds = [&] {
    Ids ids;
    for (const auto& athlete : *panel.SortList) ids.push_back(athlete->Id);
    return ids;
  };
  constexpr int First = 103;
  EXPECT_EQ(getIds().front(), lion);
  // Each tap moves to the next order and stores it: the four taps give 1, 2, 3 and then 4 % 4 = 0,
  // the order of the start. That last step puts the lion first again, which the check of the left
  // arrow relies on.
  for (int order = 1; order <= 4; ++order) {
    TapOn(dialog, "sortBtn");
    EXPECT_EQ(core::CPlayerPrefs::GetInt(roster::AthleteUtils::SortKey), order % 4);
    if (order == 2) {
      // Athlete 103 was not added here. The player already owns it, which also explains the four
      // rows below.
      EXPECT_EQ(getIds(), (Ids{pig, lion, cat, First}));
    }
  }
  const auto rows = dialog.GetComponentInChildren<engine::ListView>()->GetRows();
  ASSERT_EQ(rows.size(), 4u);
  // Taps the second row, so that one step to the left leads to the first athlete, the lion.
  Tap(GetCenter(*rows[1].object));
  Play(0.5);
  auto* details = FindOpen<AthleteDetailDialog>();
  ASSERT_TRUE(details);
  const std::int32_t second = (*panel.SortList)[1]->Id;
  EXPECT_EQ(GetText(*details, "nameText"), Get(second).GetDisplayName());
  // The arrows step through the athletes in the same order, and wrap around.
  TapOn(*details, "leftBtn");
  EXPECT_EQ(GetText(*details, "nameText"), Get(lion).GetDisplayName());
}

TEST_F(TrainingScreensTest, TappedAthleteFlinches) {
  OpenDetails(Add(Cat));
  const auto stage = roster::SubSceneAthlete::Instance();
  ASSERT_EQ(stage->RunBases.size(), 1u);
  const roster::SoldierRunBase& athlete = *stage->RunBases[0];
  // Aims one unit above the athlete's position, so that the tap lands on the body.
  const engine::Vector3 belly = athlete.GetTransform().GetPosition() + engine::Vector3(0, 1, 0);
  Tap(engine::Vector2(stage->GetSceneCamera()->WorldToScreen(belly)));
  Play(0.1);
  EXPECT_EQ(athlete.GetComponent<engine::Animator>()->GetState()->name, "Impact");
}

TEST_F(TrainingScreensTest, TraitIsExplainedAtItsLevel) {
  const int id = Add(Lion);
  // Replaces all traits of the client's athlete by a single one, trait 326 at level 3, so that the
  // tapped view can only belong to it.
  Get(id).BasicInfo.TraitDict = {{326, 3}};
  TapOn(OpenDetails(id), "traitViewUGUI");
  const auto* tips = FindOpen<TraitTipsDialog>();
  ASSERT_TRUE(tips);
  EXPECT_EQ(GetText(*tips, "traitDesc"), roster::TraitUtil::GetTraitDesc(326, 3));
}

TEST_F(TrainingScreensTest, UnknownAttributeIsIgnored) {
  // This is a copy. Changes to it take effect only when StoreAthlete writes it back and tells the
  // client through the given event.
  auto athlete = *server::FindAthlete(GetServerPlayer(), Add(Cat));
  auto& later = *athlete.mutable_athletebasicinfo()->add_statscurrmap();
  later.set_key(9);
  later.set_value(100);
  server::StoreAthlete(GetServerPlayer(), athlete, server::Events::AthChange);
  Play(0.1);
  const AthleteDetailDialog& dialog = OpenDetails(athlete.id());
  // The entry with key 9 gets no item of its own, so the panel still shows three, and the power is
  // filled in as usual.
  EXPECT_EQ(dialog.GetComponentsInChildren<AthleteAttrItem>().size(), 3u);
  EXPECT_NE(GetText(dialog, "powerText"), "");
}

TEST_F(TrainingScreensTest, BadgesCanBeRefreshedUnlessAllAreKept) {
  auto athlete = *server::FindAthlete(GetServerPlayer(), Add(Cat));
  auto& badges = *athlete.mutable_badgeinfo();
  badges.set_maxbadgecnt(6);
  // Two of the six places are unlocked, and both hold a badge, so keeping two badges means keeping
  // all.
  badges.set_unlockbadge(2);
  for (const int badge : {1001, 2001}) badges.add_badge(badge);
  server::StoreAthlete(GetServerPlayer(), athlete, server::Events::AthChange);
  Play(0.1);
  core::Open<AthleteBadgeListDialog>(AthleteBadgeListCtx{{}, athlete.id()});
  Play(0.8);
  const auto& dialog = *FindOpen<AthleteBadgeListDialog>();
  const auto rows = dialog.GetComponentsInChildren<AthleteBadgeListItem>();
  std::string can;
  // A tap on the lock toggles whether a badge is kept. After the three taps, one, two and then one
  // badge is kept, so refreshing is possible, impossible and possible again, which gives "+-+".
  for (const int row : {0, 1, 0}) {
    Tap(GetCenter(*rows.at(row)->GetObject().Find("lockImg")));
    Play(0.5);
    can +=
        dialog.GetObject().Find("refreshBtn")->GetComponent<ui::AnimatedButton>()->IsInteractable()
            ? "+"
            : "-";
  }
  EXPECT_EQ(can, "+-+");
}

TEST_F(TrainingScreensTest, OneTabIsSelectedFromTheStart) {
  // Opens the dialog without OpenDetails, whose wait of 0.8 seconds would skip the first moments
  // that this test checks.
  AthleteDetailDialogCtx context;
  context.AthleteId = Add(Cat);
  core::Open<AthleteDetailDialog>(std::move(context));
  const engine::SceneObject& dialog = FindOpen<AthleteDetailDialog>()->GetObject();
  // Gives the opacity of a tab's selected look, counting an inactive one as 0. A sum of 0
  // therefore means that neither of two tabs looks selected.
  const auto getShown = [&](const char* tab) {
    const engine::SceneObject& look = *dialog.Find(tab)->Find("selectedGroup");
    return look.IsActive() ? look.GetComponent<engine::CanvasGroup>()->GetAlpha() : 0;
  };
  for (const double seconds : {0.05, 1.0}) {
    Play(seconds);
    EXPECT_EQ(getShown("careerBtn") + getShown("skinBtn"), 0) << seconds;
  }
  EXPECT_EQ(getShown("attrBtn"), 1);
}

TEST_F(TrainingScreensTest, HoldingButtonTrainsLevelAfterLevel) {
  const int id = Add(Cat);
  SetMilk(500);
  AthleteDetailDialog& dialog = OpenDetails(id);
  const engine::Vector2 button = GetCenter(*dialog.GetObject().Find("attrBottom"));
  Press(button);
  EXPECT_TRUE(PlayUntil([&] { return Get(id).Lv == 4; }));
  // Releasing the finger elsewhere also ends the training, after the current level. A finger that
  // drifts up does not swipe to another page.
  MoveTo(button + engine::Vector2(0, 400));
  Release(button + engine::Vector2(0, 400));
  Play(4);
  EXPECT_TRUE(dialog.GetObject().Find("attrTab")->IsActiveInHierarchy());
  const int reached = Get(id).Lv;
  // The training stood at level 4 when the finger moved away. The level under way may still be
  // completed, which gives 5, but no further one may start.
  EXPECT_LE(reached, 5);
  EXPECT_FALSE(IsLocked(dialog));
  // The steps from level 1 to 4 cost 20, 25 and 31 milk, 76 in total, so at most 500 - 76 = 424
  // may be left. The + 1 turns this into a strict comparison, and a fifth level only lowers the
  // balance further.
  EXPECT_LT(ResHandler::GetResCnt(ResType::Milk), 500 - 20 - 25 - 31 + 1);
  // The screen shows the power in hundreds, rounded down by the integer division.
  EXPECT_EQ(GetText(dialog, "powerText"), std::to_string(Get(id).BasicInfo.CombatPower / 100));

  // A tap trains one level. If the milk runs out while the button is held, the training ends, and
  // the game offers more milk.
  Tap(button);
  Play(3);
  EXPECT_EQ(Get(id).Lv, reached + 1);
  SetMilk(100);
  Press(button);
  EXPECT_TRUE(PlayUntil([] { return core::IsOpen<economy::QuickPurCollectionDialog>(); }));
  Play(0.5);
  EXPECT_FALSE(IsLocked(dialog));
  const int last = Get(id).Lv;
  Play(2);
  EXPECT_EQ(Get(id).Lv, last);
  Release(button);
}

// Higher levels cost two kinds of resources.
TEST_F(TrainingScreensTest, MissingResourcesAreRedAndOffered) {
  const int id = Add(Cat);
  auto athlete = *server::FindAthlete(GetServerPlayer(), id);
  athlete.set_lv(20);
  server::StoreAthlete(GetServerPlayer(), athlete, server::Events::AthChange);
  AthleteDetailDialog& dialog = OpenDetails(id);
  const auto isRed = [&](const char* count) {
    const auto& text = *dialog.GetObject().Find(count)->GetComponent<engine::Text>();
    return text.GetColor() != engine::Color();
  };
  // Each row gives the milk, the coins and the resource that the game should offer, with 0 for
  // none. Only the first row names std::tuple, which fixes the type for the others. The row
  // without an offer has to be last, since the loop ends there.
  for (const auto& [milk, coins, offered] :
       {std::tuple(9000, 0, Coin), {0, 90000, Milk}, {9000, 90000, 0}}) {
    SetMilk(milk);
    SetBalance(Coin, coins);
    EXPECT_EQ(isRed("count1"), offered == Milk) << milk;
    EXPECT_EQ(isRed("count2"), offered == Coin) << coins;
    TapOn(dialog, "attrBottom");
    auto* const offer = FindOpen<economy::QuickPurCollectionDialog>();
    ASSERT_EQ(offer != nullptr, offered != 0);
    if (!offer) break;
    EXPECT_EQ(GetText(*offer, "titleText"),
              engine::Localise("label_not_resource", ui::ResDisplayHandler::GetNameText(offered)));
    offer->Close();
    Play(0.3);
  }
}

TEST_F(TrainingScreensTest, WardrobeSellsAllShownSkins) {
  const int id = Add(Lion);
  SetBalance(Gem, 1000);
  AthleteDetailDialog& dialog = OpenDetails(id);
  TapOn(dialog, "skinBtn");
  const auto& wardrobe = *dialog.GetObject().Find("skinTab");
  // The shop offers some of the golden skins each week, but the wardrobe sells all of them.
  constexpr int Looks = 3, Golden = 1020232;
  const auto getButton = [&] { return GetText(wardrobe.Find("btn")->GetTransform(), "label"); };
  int offers = 0;
  const auto rows = dialog.GetComponentInChildren<engine::ListView>()->GetRows();
  // Tries the first three looks until one shows a price. Stopping at once keeps that look
  // selected, and the buttons below act on the selected one.
  for (int i = 0; i < Looks && offers == 0; ++i) {
    Tap(GetCenter(*rows[i].object));
    Play(0.3);
    offers += wardrobe.Find("resourceTip")->IsActive();
  }
  ASSERT_EQ(offers, 1);
  EXPECT_EQ(getButton(), engine::Localise("label_purchase"));
  TapOn(dialog, "btn");
  ASSERT_TRUE(FindOpen<economy::ShopConfirmDialog>());
  FindOpen<economy::ShopConfirmDialog>()->OnConfirmClick();
  ASSERT_TRUE(PlayUntil([] { return FindOpen<economy::ResDetailDialog>() != nullptr; }));
  EXPECT_EQ(ResHandler::GetResCnt(Gem), 0);
  FindOpen<economy::ResDetailDialog>()->Close();
  Play(0.5);
  EXPECT_EQ(getButton(), engine::Localise("label_equip"));
  TapOn(dialog, "btn");
  EXPECT_EQ(getButton(), engine::Localise("label_unequip"));
  EXPECT_EQ(Get(id).SkinId, Golden);
  // The player has just bought and put on the skin, so it must not be announced as new.
  EXPECT_TRUE(core::Context::Services<AthleteDressUp>().NewItemSet.empty());
}

// The list has room for all clothes of today, but a server may offer more.
TEST_F(TrainingScreensTest, EachTabOfWardrobeStartsWithItsFirstItem) {
  constexpr float Row = 160;
  AthleteDetailDialog& dialog = OpenDetails(Add(Cat));
  TapOn(dialog, "skinBtn");
  auto& list = *dialog.GetComponentInChildren<engine::ListView>();
  // Shrinks the view to 80, half a row, so that the list has to scroll even for a single item.
  list.GetObject().GetRect()->SetHeight(Row / 2);
  TapOn(dialog, "hat");
  const float start = list.GetStart(0);
  list.JumpTo(list.GetCount() - 1);
  // The first item has moved back by more than 80, which proves that the list left its start
  // before the tab changes.
  EXPECT_LT(list.GetStart(0), start - Row / 2);
  TapOn(dialog, "glasses");
  EXPECT_EQ(list.GetStart(0), start);
}

TEST_F(TrainingScreensTest, NewAthleteAlreadyWearsDefaultSkin) {
  // The player owns the default skin before the athlete joins. Its entry then shows a description
  // instead of a button, because there is nothing to buy or to put on.
  SetBalance(server::GetDefaultSkin(Cat), 1);
  AthleteDetailDialog& dialog = OpenDetails(Add(Cat));
  TapOn(dialog, "skinBtn");
  Tap(GetCenter(*dialog.GetComponentInChildren<engine::ListView>()->GetRows()[0].object));
  const auto& wardrobe = *dialog.GetObject().Find("skinTab");
  EXPECT_TRUE(wardrobe.Find("descText")->IsActive());
  EXPECT_FALSE(wardrobe.Find("btn")->IsActive());
}

TEST_F(TrainingScreensTest, RefusedOrUnansweredRequestDoesNotLockScreen) {
  const int id = Add(Cat);
  SetMilk(500);
  AthleteDetailDialog& dialog = OpenDetails(id);
  const engine::Vector2 button = GetCenter(*dialog.GetObject().Find("attrBottom"));
  // Removes milk on the server only, so that the server refuses the training.
  const auto loseMilk = [this] {
    server::Rewards loss;
    server::AddReward(loss, Milk, -server::GetBalance(GetServerPlayer(), Milk));
    // Without a session the change cannot be sent to the client, which goes on believing that it
    // has the milk and asks for the training. The session has to be restored, or the client would
    // miss later updates.
    GetServerPlayer().session = nullptr;
    server::ChangeBalances(GetServerPlayer(), loss);
    GetServerPlayer().session = &GetSession();
  };
  loseMilk();
  Press(button);
  Play(0.6);
  EXPECT_TRUE(PlayUntil([&] { return !IsLocked(dialog); }, 1));
  Release(button);
  EXPECT_EQ(Get(id).Lv, 1);

  // The rating is enlarged between two levels. It shrinks if the server refuses the second one.
  SetMilk(500);
  Press(button);
  EXPECT_TRUE(PlayUntil([&] { return Get(id).Lv == 2; }));
  loseMilk();
  Play(3);
  EXPECT_FALSE(IsLocked(dialog));
  const auto& rating = *dialog.GetObject().Find("powerText")->GetParent();
  EXPECT_EQ(rating.GetTransform().GetLocalScale(), engine::Vector3(1));
  Release(button);
  EXPECT_EQ(Get(id).Lv, 2);

  // From here on, requests get no answer. The lock set by the tap has to end by itself, within the
  // limit of 11, and the late refusal must not disturb the next training, which reaches level 3.
  ignoresRequests = true;
  Play(0.5);
  Tap(button);
  Play(0.5);
  EXPECT_TRUE(IsLocked(dialog));
  EXPECT_TRUE(PlayUntil([&] { return !IsLocked(dialog); }, 11));
  RefuseIgnoredRequest(server::Events::AthUpAttrReq);
  SetMilk(500);
  Tap(button);
  Play(3);
  EXPECT_EQ(Get(id).Lv, 3);
}

TEST_F(TrainingScreensTest, StarUpConsumesPartners) {
  constexpr int AtHome = 103;
  const int id = Add(Cat), twin = Add(Cat);
  std::vector<int> pigs;
  for (int i = 0; i < 8; ++i) pigs.push_back(Add(Pig));
  AthleteDetailDialog& details = OpenDetails(id);
  TapOn(details, "starUp");
  Play(1);
  auto* dialog = FindOpen<AthleteUpgradeDialog>();
  ASSERT_TRUE(dialog);
  auto& odds = *dialog->GetComponentInChildren<AthleteUpgradeDetailPanel>();
  const auto getEntries = [&] {
    return dialog->GetComponentInChildren<AthleteSelectPanelOsa>()->GetItems();
  };
  const auto find = [&](int athlete) {
    for (const auto& entry : getEntries()) {
      if (entry->Id == athlete) return entry;
    }
    return std::shared_ptr<SelectAthleteControl>();
  };
  // Makes one attempt with the chosen partners, from the button through the question to the
  // result. A failed ASSERT leaves only this lambda, not the test, so the code after a call still
  // runs.
  const auto attempt = [&] {
    TapOn(*dialog, "upgradeBtn");
    auto* question = FindOpen<AthleteUpgradeTipDialog>();
    ASSERT_TRUE(question);
    const auto chosen = std::ranges::count_if(getEntries(), &SelectAthleteControl::SelectBorder,
                                              [](const auto& entry) { return *entry; });
    EXPECT_EQ(GetText(*question, "partnerCount"), std::to_string(chosen));
    EXPECT_FALSE(question->GetObject().Find("returnObj")->IsActive());
    Play(0.3);
    TapOn(*question, "continueBtn");
    if (ignoresRequests) return;
    ASSERT_TRUE(PlayUntil([] { return FindOpen<AthleteUpgradeResDialog>() != nullptr; }));
    Play(4);
    TapOn(*FindOpen<AthleteUpgradeResDialog>(), "continueBtn");
  };
  // An athlete of the same kind comes first. An athlete that lives at home comes last, and cannot
  // be chosen.
  EXPECT_EQ(getEntries().front()->Id, twin);
  EXPECT_EQ(getEntries().back()->Id, AtHome);
  EXPECT_TRUE(getEntries().back()->SelectMask);

  // The player cannot leave before the result is known.
  dialog->GetComponentInChildren<AthleteUpgradePanel>()->ItemClick(*find(pigs.back()));
  ignoresRequests = true;
  attempt();
  EXPECT_FALSE(dialog->Closable());
  EXPECT_TRUE(PlayUntil([&] { return dialog->Closable(); }, 11));
  RefuseIgnoredRequest(server::Events::AthUpStarReq);
  dialog->GetComponentInChildren<AthleteUpgradePanel>()->Reset();

  // A single pig gives a low chance of success, so that an attempt fails sooner or later. After a
  // failure, the player must choose partners again.
  GetServerPlayer().GetWorld().random = engine::Random(1);
  // The fixed seed makes each run alike. The first attempt has to fail: a success closes the
  // dialog and ends the loop with failures at 0, while a failure ends it at the next pig.
  int failures = 0;
  for (const int pig : pigs) {
    if (failures > 0 || Get(id).BasicInfo.Star > 1) break;
    dialog->GetComponentInChildren<AthleteUpgradePanel>()->ItemClick(*find(pig));
    EXPECT_EQ(odds.Rate, 10);
    attempt();
    EXPECT_FALSE(core::Context::Services<roster::Athlete>().Find(pig));
    if (!FindOpen<AthleteUpgradeDialog>()) break;
    ++failures;
    EXPECT_FALSE(find(pig));
    EXPECT_EQ(odds.Rate, 0);
  }
  ASSERT_GT(failures, 0);

  // A certain star needs no refund, even for a trained partner.
  Get(twin).Lv = 5;
  // The toggle chooses the twin. A partner of the same kind raises the rate to 100, compared with
  // 10 for a pig.
  TapOn(*dialog, "autoToggle");
  EXPECT_TRUE(find(twin)->SelectBorder);
  EXPECT_EQ(odds.Rate, 100);
  attempt();
  EXPECT_EQ(Get(id).BasicInfo.Star, 2);
  EXPECT_FALSE(FindOpen<AthleteUpgradeDialog>());
  EXPECT_TRUE(details.GetObject().Find("frameContent")->IsActive());
}

// Other partners rarely bring a star, and leave the team all the same.
TEST_F(TrainingScreensTest, GuideToStarsWaitsForPartnerOfSameSpecies) {
  server::ChangePush(GetServerPlayer(), server::Events::GuideSync, [](auto& guides) {
    server::EraseEntry(*guides.mutable_guidestate(),
                       static_cast<int>(net::GuidePipelineType::AthleteStar));
  });
  SetBalance(static_cast<int>(ResType::ClawExp), 3);  // capsules that were drawn
  // The pig is the only one of its model here, while the cat gets a twin right after. Only the
  // cat's details may therefore open the guide.
  const int pig = Add(Pig), cat = Add(Cat);
  Add(Cat);
  OpenDetails(pig);
  EXPECT_FALSE(core::IsOpen<progression::CommonGuideDialog>());
  core::Close<AthleteDetailDialog>();
  OpenDetails(cat);
  EXPECT_TRUE(core::IsOpen<progression::CommonGuideDialog>());
}

TEST_F(TrainingScreensTest, PartnersHaveOneMarkInTheirCorner) {
  constexpr int AtHome = 103;
  const int id = Add(Cat);
  Add(Cat);
  // The athlete at home is marked as new too, so that two marks compete for its corner. Only
  // homeIcon may show.
  core::Context::Services<roster::Athlete>().NewAthlete.insert(AtHome);
  TapOn(OpenDetails(id), "starUp");
  Play(1);
  EXPECT_EQ(roster::SubSceneAthlete::Instance()->RunBases[0]->GetTransform().GetLocalScale(),
            engine::Vector3(1))
      << "must be as large as without the details";
  auto& dialog = *FindOpen<AthleteUpgradeDialog>();
  const auto getMarks = [&] {
    std::string marks;
    for (const auto& row : dialog.GetComponentInChildren<engine::ListView>()->GetRows()) {
      for (const char* mark : {"redDotNew", "tick", "homeIcon"}) {
        if (row.object->Find(mark)->IsActive()) marks += std::string(mark) + " ";
      }
    }
    return marks;
  };
  // The marks are listed row by row: the first belongs to the second cat, the last to athlete 103.
  // Choosing the cat replaces its red dot by a tick, and undoing the choice brings the dot back.
  EXPECT_EQ(getMarks(), "redDotNew homeIcon ");
  TapOn(dialog, "autoToggle");
  EXPECT_EQ(getMarks(), "tick homeIcon ");
  TapOn(dialog, "autoToggle");
  EXPECT_EQ(getMarks(), "redDotNew homeIcon ");
}

TEST_F(TrainingScreensTest, QuestionShowsGradeAfterNewStar) {
  const int id = Add(Cat);
  Get(id).BasicInfo.CombatPower = 39'900;  // just below the next grade
  core::Open<AthleteUpgradeTipDialog>(UpgradeTipCtx{{}, id});
  const auto getGrade = [](const char* cell) {
    const engine::SceneObject& question = FindOpen<AthleteUpgradeTipDialog>()->GetObject();
    return question.Find(cell)->Find("runStyleIcon")->GetComponent<engine::Icon>()->GetIcon();
  };
  EXPECT_EQ(getGrade("now"), "icon_power_D");
  EXPECT_EQ(getGrade("then"), "icon_power_C");
}

TEST_F(TrainingScreensTest, DialogsCloseWhenAthleteIsDeleted) {
  const int id = Add(Cat), twin = Add(Cat);
  TapOn(OpenDetails(id), "starUp");
  Play(1);
  auto& dialog = *FindOpen<AthleteUpgradeDialog>();
  TapOn(dialog, "autoToggle");
  TapOn(dialog, "upgradeBtn");
  ASSERT_TRUE(FindOpen<AthleteUpgradeTipDialog>());
  // The doubled braces are an escape of fmt, so an id of 7 gives {"athleteId": [7]}. The push
  // arrives while the details, the upgrade dialog and its question are all open, and all three
  // have to close.
  net::ReceivePush("game.athlete.del", fmt::format(R"({{"athleteId": [{}]}})", id));
  Play(1);
  EXPECT_EQ(core::Dialog<>::CheckDialogShowingCount(), 0);
  // The twin was chosen, but the question was not confirmed, so it is still on the team,
  // unchanged.
  EXPECT_EQ(Get(twin).BasicInfo.Star, 1);
}

}  // namespace
}  // namespace racer::athletes
