/*
 * Keeps the server's table of where each item can be obtained and turns an entry into a dialog or
 * a jump to a screen. A sync replaces the table, then collects the task groups it mentions; from
 * then on, an update of one of those groups makes the manager publish EventSourceTaskRedDot.
 * Listeners ask ItemTaskStatus or SkinTaskSourceRedDot for the actual state. ResSourceHandler
 * holds no state of its own: it looks the manager up on each call and works without one.
 */
#include "economy/resources/source_manager.h"

#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/text/language_rules.h"
#include "net/push/ws_client_events.h"
#include "ui/bubbles/bubble_controller.h"
#include "ui/items/res_display_handler.h"
#include "ui/items/reward_data_ext.h"
#include "ui/redirect/redirect_manager.h"

namespace racer::economy {

using core::Context;
using engine::Bind;
using engine::Localise;

RACER_PLAYER_SERVICE(SourceManager);

void SourceMsgHandler::AddListener() {
  routes.On(net::WsClientEvents::ItemResSourceSync, Bind<&SourceManager::SyncItemResSource>(&Mgr));
}

void SourceManager::Init() {
  ManagerOf::Init();
  core::Bus().Subscribe(Bind<&SourceManager::OnTaskGroupUpdate>(this));
}

void SourceManager::SyncItemResSource(const pb::ItemResSourceSync& message) {
  // Each push is the complete table, so an item that is absent from the message loses its source.
  // If an id occurs twice, the later entry wins.
  ItemResSource.clear();
  for (const pb::ItemResSource& source : message.itemlist()) ItemResSource[source.id()] = source;
  UpdateTaskSource();
}

void SourceManager::UpdateTaskSource() {
  for (const auto& [itemId, source] : ItemResSource) {
    // A task id of 0 or less marks a source without a task. Several items may share a group, which
    // the set stores once.
    if (source.taskid() > 0) TaskGroupIds.insert(source.taskgroupid());
  }
  RefreshTask();
  if (Tasks) Tasks->AddNoRedDotGroup({TaskGroupIds.begin(), TaskGroupIds.end()});
}

// Publishes only if the player has at least one of the groups. The event has no payload, so
// listeners must query the status again.
void SourceManager::RefreshTask() const {
  const bool isHeld = Tasks && std::ranges::any_of(TaskGroupIds, [&](std::int32_t id) {
                        return Tasks->HasGroup(id);
                      });
  if (isHeld) core::Bus().Publish(EventSourceTaskRedDot{});
}

void SourceManager::OnTaskGroupUpdate(const TaskGroupUpdate& update) {
  if (TaskGroupIds.contains(update.GroupId)) RefreshTask();
}

bool SourceManager::ItemTaskStatus(std::int32_t itemId) const {
  const auto* const source = engine::FindValue(ItemResSource, itemId);
  // If the player does not have the task, FindStatus returns nullopt, which never equals CanClaim,
  // so the result is false.
  return source && Tasks &&
         Tasks->FindStatus(source->taskgroupid(), source->taskid()) == RewardStatus::CanClaim;
}

bool SourceManager::SkinTaskSourceRedDot(std::int32_t modelId) const {
  constexpr int SkinsOfASpecies = 100;
  for (int i = 0; i < SkinsOfASpecies; ++i) {
    // A species owns a block of 100 consecutive skin ids: model 12 covers 1200 to 1299. The ids
    // are converted to item ids first, because the source table is keyed by item.
    const std::int32_t skin = modelId * SkinsOfASpecies + i;
    if (ItemTaskStatus(ui::RewardDataExt::ConvertId(skin, core::ResMainType::Skin))) return true;
  }
  return false;
}

// The pointer leads into the manager's table, which the next sync clears. Use it at once, and copy
// the source if it is needed later.
const pb::ItemResSource* ResSourceHandler::GetSourceDefault(std::int32_t itemId) {
  const auto* const sources = Context::FindService<SourceManager>();
  if (!sources) return nullptr;
  return engine::FindValue(sources->ItemResSource, itemId);
}

void ResSourceHandler::ResNotEnoughTip(core::ResType type) {
  // The numeric value of a ResType serves as the item id here.
  if (const pb::ItemResSource* source = GetSourceDefault(static_cast<std::int32_t>(type))) {
    return ResGoNotEnough(*source);
  }
  core::TipsDialog::ShowDialog(Localise("tip_no_resource"));
}

void ResSourceHandler::ResGoNotEnough(const pb::ItemResSource& source) {
  core::CommonMsgDialogCtx ctx;
  ctx.Title = Localise("tip_no_resource");
  ctx.Msg = Localise(fmt::format("label_jump_{}", source.id()));
  ctx.BtnTxtPositive = engine::ToUpperCase(Localise("label_go_1"));
  ctx.ShowCloseBtn = true;
  // Captures a copy of the source, because the dialog can stay open while a sync clears the table
  // that the reference may point into.
  ctx.PositiveAction = [source] { Redirect(source); };
  core::Open<core::CommonMsgDialog>(std::move(ctx));
}

void ResSourceHandler::Redirect(const pb::ItemResSource& source) {
  if (const auto* const redirects = Context::FindService<ui::RedirectManager>()) {
    redirects->DoRedirect(static_cast<ui::RedirectType>(source.redirecttype()),
                          source.redirectdata());
  }
}

void ResSourceHandler::ShowResourceTip(const core::RewardData& reward, engine::Transform& at,
                                       engine::Vector2 offset) {
  ui::BubbleController::Instance().ShowTextBubble(
      {ui::ResDisplayHandler::GetNameText(reward.ItemId)}, at,
      [offset](ui::TextTipsBubble& bubble) { bubble.SetOffset(offset); });
}

}  // namespace racer::economy
