/*
 * Lets the player choose a lineup for an attack on one opponent or for the defense. The dialogs
 * fill ctx with the selection, the map and a callback before they hand it to the panel, and each
 * change of the selection then runs CheckGo to refresh button and power. A confirmed attack
 * becomes a start request, and the dialog hides until matchmaking is cancelled. A confirmed
 * defense is sent to be saved, with oldSelectAth as the lineup that later changes are measured
 * against.
 */
#include "modes/arena/arena_select_dialogs.h"

#include "core/audio/audio_controller.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/events/launch_events.h"
#include "core/events/race_events.h"
#include "core/services/context.h"
#include "economy/resources/resource_cost_tips.h"
#include "economy/shop/goods_manager.h"
#include "economy/shop/shop_handler.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "modes/arena/arena_manager.h"
#include "modes/arena/arena_power_level.h"
#include "modes/arena/arena_ticket_display_item.h"
#include "modes/arena/arena_util.h"
#include "net/push/ws_client_events.h"
#include "roster/athletes/athlete.h"
#include "roster/athletes/athlete_utils.h"
#include "ui/widgets/animated_button.h"

namespace racer::modes {

using core::AudioConstant;
using core::AudioController;
using core::Context;
using core::TipsDialog;
using engine::Bind;
using engine::Tween;

RACER_COMPONENT(ArenaSelectScene);
RACER_COMPONENT(ArenaSelectAttackDialog);
RACER_COMPONENT(ArenaSelectDefenseDialog);

namespace {

// Marks an empty position in a lineup.
constexpr std::int32_t Nobody = -1;

ArenaManager& GetArena() { return Context::Services<ArenaManager>(); }

// Returns the saved lineup, cut or padded to the current size.
std::vector<std::int32_t> GetSavedLineup(ArenaLayoutType type) {
  const auto& layouts = GetArena().ArenaData.LayoutData.LayoutData;
  // A copy, so that resizing leaves the manager's lineup as it was.
  std::vector<std::int32_t> line = engine::GetValue(layouts, type);
  // With three positions, {7, 9} becomes {7, 9, -1} and {1, 2, 3, 4} becomes {1, 2, 3}. A negative
  // setting counts as 0, because it would otherwise turn into a huge unsigned size.
  line.resize(std::max(ArenaUtil::CfgBundle().MaxAnimals, 0), Nobody);
  return line;
}

// A lineup with no positions at all also counts as complete.
bool IsLineupComplete(const std::vector<std::int32_t>& line) {
  return std::ranges::count(line, Nobody) == 0;
}

void RefuseIncomplete() {
  TipsDialog::ShowDialog(engine::Localise("tip_arena_team_edit"));
  AudioController::PlayShotWithLoad(AudioConstant::SfxFail);
}

}  // namespace

// In these templates, Context is the dialog's context type and hides core::Context, which the rest
// of the code uses for services.
template <class Context>
void ArenaSelectDialog<Context>::ActiveDialog() {
  core::Dialog<Context>::ActiveDialog();
  panel->OnPanelShow();
}

template <class Context>
void ArenaSelectDialog<Context>::InactiveDialog() {
  core::Dialog<Context>::InactiveDialog();
  panel->OnPanelHide();
}

template <class Context>
bool ArenaSelectDialog<Context>::HandleBackEvent() {
  OnBack();
  // Reports the event as handled, since OnBack has already closed the dialog and opened the
  // previous screen.
  return true;
}

template <class Context>
bool ArenaSelectDialog<Context>::ReachBattleCond() const {
  return IsLineupComplete(*ctx.SelectAth);
}

// Updates the button and animates the power.
template <class Context>
void ArenaSelectDialog<Context>::CheckGo() {
  constexpr float Seconds = 0.1f;
  // Only the look changes here. OnConfirm checks the conditions again and tells the player what is
  // missing.
  confirmBtn->SetFace(CanConfirm() ? confirmFace : disabledFace);
  // Quick changes restart the animation instead of overlapping. The power is read when the
  // callback runs, so the latest lineup is the one that shows.
  levelAnim.Kill();
  levelAnim = engine::Sequence(*this)
                  .Append(Tween::Scale(*powerLevel, 0.6f, Seconds))
                  .AppendCallback([this] { LevelPanelUpdate(); })
                  .Append(Tween::Scale(*powerLevel, 1, Seconds).SetEase(engine::Ease::OutBack))
                  .OnComplete([this] { LevelPanelUpdate(); });
}

template <class Context>
void ArenaSelectDialog<Context>::LevelPanelUpdate() {
  powerLevel->Setup(*ctx.SelectAth);
}

void ArenaSelectAttackDialog::OnCreated() {
  GetArena().ArenaTicketUpdate();
  core::Bus().Subscribe(Bind<&ArenaSelectAttackDialog::OnMatchCancel>(this));
  core::Bus().Subscribe(Bind<&ArenaSelectAttackDialog::OnRivals>(this));
}

void ArenaSelectAttackDialog::Show() {
  Dialog::Show();
  // InitView passes ctx to the panel, so InitData has to fill it first.
  InitData();
  InitView();
  CheckGo();
}

void ArenaSelectAttackDialog::InitData() {
  *ctx.SelectAth = PrepareSelect();
  ctx.Title = engine::Localise("ui_attack");
  ctx.MapId = dialogContext.Opponent.DefenseMapID;
  ctx.SelectChange = [this] { CheckGo(); };
}

std::vector<std::int32_t> ArenaSelectAttackDialog::PrepareSelect() {
  return GetSavedLineup(ArenaLayoutType::Attack);
}

void ArenaSelectAttackDialog::InitView() {
  panel->Setup(ctx);
  arenaTicketDisplayItem->Setup();
  // The cost is hidden if a race costs nothing.
  resTip->GetObject().SetActive(!ArenaUtil::CfgBundle().BattleCost.empty());
  resTip->Setup(ArenaUtil::CfgBundle().BattleCost);
}

void ArenaSelectAttackDialog::OnConfirm() {
  // An incomplete lineup is refused before the cost is checked, so nobody is offered tickets for a
  // race that can't start.
  if (!ReachBattleCond()) return RefuseIncomplete();
  // Comes before the cost check, so that the check works with the updated tickets.
  GetArena().ArenaTicketUpdate();
  if (!economy::ResHandler::ResEnough(ArenaUtil::CfgBundle().BattleCost)) return OfferTickets();
  std::vector<core::RewardData> items;
  for (const auto& [id, item] : *ctx.SelectItems) items.push_back(item);
  GetArena().GameStartReq(dialogContext.Opponent.UserInfo.UserID, *ctx.SelectAth, std::move(items));
  panel->HideMapPreview();
  // Hides the dialog instead of closing it, so that OnMatchCancel can bring it back with the
  // lineup intact.
  GetObject().SetActive(false);
}

// Opens the purchase of tickets, or only shows a tip if the goods are unknown or sold out.
void ArenaSelectAttackDialog::OfferTickets() {
  AudioController::PlayShotWithLoad(AudioConstant::SfxFail);
  const std::int32_t goodsId = GetArena().ArenaData.TicketData.PurchaseGoodsId;
  const auto goods = Context::Services<economy::GoodsManager>().GetGoodsViewModel(goodsId);
  if (!goods || goods->IsSoldOut())
    return TipsDialog::ShowDialog(engine::Localise("tip_no_resource"));
  economy::ShopHandler::OnPurchaseClick(goods);
}

void ArenaSelectAttackDialog::ActiveDialog() {
  ArenaSelectDialog::ActiveDialog();
  // Catches up on lists that arrived while the dialog was inactive, which OnRivals ignores.
  OnRivals({});
}

void ArenaSelectAttackDialog::OnMatchCancel(const core::EventMatchCancel&) {
  // Must come before OnRivals, which returns at once for an inactive dialog.
  GetObject().SetActive(true);
  InitView();
  OnRivals({});  // new rivals may have arrived during matchmaking
}

// Closes the dialog if the opponent is no longer on offer, because the player can no longer attack
// them. Otherwise, shows their current track.
void ArenaSelectAttackDialog::OnRivals(const EventArenaMatchList&) {
  if (!GetObject().IsActive()) return;  // during matchmaking, or while a reward covers the dialog
  const auto& rivals = GetArena().ArenaMatchData.OpponentList;
  // Searches by user ID because the context holds its own opponent from when the dialog was
  // opened, whose map may be outdated.
  const auto rival = std::ranges::find_if(rivals, [&](const ArenaMatchOpponent& one) {
    return one.UserInfo.UserID == dialogContext.Opponent.UserInfo.UserID;
  });
  if (rival == rivals.end()) return OnBack();
  const std::int32_t map = rival->DefenseMapID;
  // Stores the new map and compares it with the old one in a single step, so the track is only
  // reloaded if it differs.
  if (std::exchange(ctx.MapId, map) != map) panel->ShowTrack(map);
}

void ArenaSelectAttackDialog::OnBack() {
  Close();
  core::OpenOnce<ArenaMatchSelectionDialog>();
}

void ArenaSelectDefenseDialog::Show() {
  Dialog::Show();
  *ctx.SelectAth = PrepareSelect();
  ctx.Title = engine::Localise("ui_defence");
  ctx.MapId = GetArena().ArenaData.LayoutData.DefenseMapID;
  ctx.SelectChange = [this] { CheckGo(); };
  // Taken after PrepareSelect, so positions it has filled don't count as a change by the player.
  // CheckGo and the handlers subscribed below find it ready.
  oldSelectAth = *ctx.SelectAth;
  panel->Setup(ctx);
  CheckGo();
  core::Bus().Subscribe(Bind<&ArenaSelectDefenseDialog::OnRefused>(this));
  core::Bus().Subscribe(Bind<&ArenaSelectDefenseDialog::OnStateReceived>(this));
  core::Bus().Subscribe(Bind<&ArenaSelectDefenseDialog::OnArenaUpdate>(this));
}

// After each attack, the defense races on another map.
void ArenaSelectDefenseDialog::OnArenaUpdate(const EventArenaUpdate&) {
  const std::int32_t map = GetArena().ArenaData.LayoutData.DefenseMapID;
  if (std::exchange(ctx.MapId, map) != map) panel->ShowTrack(map);
}

void ArenaSelectDefenseDialog::OnRefused(const net::EventPushRefused& refusal) {
  // Refusals of other requests don't concern the lineup.
  if (refusal.EventName == net::WsClientEvents::ArenaSaveLayout) ShowSaved();
}

// Compares the selected lineup with the saved lineup again. If the server has refused the selected
// lineup, the player can then confirm it once more.
void ArenaSelectDefenseDialog::ShowSaved() {
  oldSelectAth = GetSavedLineup(ArenaLayoutType::Defense);
  CheckGo();
}

// Shows a lineup that was saved on another device, unless the player has changed the lineup here.
void ArenaSelectDefenseDialog::OnStateReceived(const core::EventStateReceived&) {
  // Must be read before ShowSaved replaces the lineup it compares with. If {1, 2, 3} was saved and
  // selected and {1, 2, 4} arrives, the dialog takes it over. If the player had already selected
  // {1, 2, 5}, that selection stays.
  const bool wasChanged = HadChange();
  ShowSaved();
  if (wasChanged || !HadChange()) return;
  *ctx.SelectAth = oldSelectAth;
  panel->Setup(ctx);
  CheckGo();
}

// Returns the lineup to show. If GetShowSelect has filled empty positions, saves the lineup at
// once, so that the player has a defense even without confirming it.
std::vector<std::int32_t> ArenaSelectDefenseDialog::PrepareSelect() {
  const auto& layouts = GetArena().ArenaData.LayoutData.LayoutData;
  const auto* const saved = engine::FindValue(layouts, ArenaLayoutType::Defense);
  // Counts saved positions, including those left empty. A saved {4, -1, 6} has size 3, so with
  // three positions nothing is filled in, whereas a saved {4} gets two more athletes.
  const std::size_t hadSelect = saved ? saved->size() : 0;
  const std::vector<std::int32_t> line = GetShowSelect(hadSelect);
  // With too few athletes the lineup keeps empty positions and isn't saved.
  if (hadSelect < line.size() && IsLineupComplete(line))
    GetArena().ArenaSaveLayoutReq(ArenaLayoutType::Defense, line);
  return line;
}

// Fills positions that were never saved with the strongest other athletes.
std::vector<std::int32_t> ArenaSelectDefenseDialog::GetShowSelect(std::size_t hadSelect) {
  std::vector<std::int32_t> line = GetSavedLineup(ArenaLayoutType::Defense);
  if (hadSelect >= line.size()) return line;
  roster::AthleteUtils::List others;
  for (const auto& [id, athlete] : Context::Services<roster::Athlete>().AthleteInfoDict) {
    // Leaves out athletes who are already in the lineup, so nobody is placed twice.
    if (std::ranges::count(line, id) == 0) others.push_back(athlete);
  }
  for (const auto& athlete : roster::AthleteUtils::GetSortedAth(
           std::move(others), roster::AthleteSortType::CombatPower)) {
    // The parameter is a copy and serves as the next free position. Athletes beyond the last
    // position are passed over.
    if (hadSelect < line.size()) line[hadSelect++] = athlete->Id;
  }
  return line;
}

void ArenaSelectDefenseDialog::OnConfirm() {
  // An unchanged lineup is not sent again; the player only hears the fail sound.
  if (!HadChange()) return AudioController::PlayShotWithLoad(AudioConstant::SfxFail);
  if (!ReachBattleCond()) return RefuseIncomplete();
  // Treats the lineup as saved before the server has answered, which disables a second
  // confirmation. If the server refuses it, OnRefused goes back to the lineup that the manager
  // holds.
  oldSelectAth = *ctx.SelectAth;
  CheckGo();
  GetArena().ArenaSaveLayoutReq(ArenaLayoutType::Defense, oldSelectAth);
  TipsDialog::ShowDialog(engine::Localise("tip_arena_team_edit_saved"));
}

// Leaves without saving, so a selection that wasn't confirmed is dropped.
void ArenaSelectDefenseDialog::OnBack() {
  Close();
  core::OpenOnce<ArenaRankDialog>();
}

}  // namespace racer::modes
