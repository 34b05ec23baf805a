/*
 * Queues results in the order of their arrival and writes the whole queue to the player's
 * preferences after each change. Init restores the queue, Add appends to it and announces that
 * something can be shown, and ShowNext takes out the oldest entry. An entry holds either rewards
 * or an encoded star-up, and an empty StarUp marks the rewards.
 */
#include "athletes/widgets/late_results.h"

#include "athletes/training/training_screens.h"
#include "core/events/advertise_show_next.h"
#include "core/events/event_bus.h"
#include "core/services/player_services.h"
#include "core/settings/player_prefs.h"
#include "economy/resources/res_anim_handler.h"
#include "economy/resources/resources_screens.h"
#include "engine/data/encoding.h"
#include "engine/data/json.h"
#include "engine/data/localisation.h"
#include "proto/parse_message.h"

namespace racer::athletes {

RACER_PLAYER_SERVICE(LateResults);

namespace {

constexpr core::PlayerKey Unseen{"late_results"};

// Several rewards are shown as a list, because the player is no longer waiting for them.
void ShowRewards(const std::vector<core::RewardData>& rewards) {
  if (rewards.size() == 1) return economy::ResAnimHandler::ShowAnim3d(rewards);
  core::Open<economy::RewardListDialog>(
      economy::RewardListCtx{{}, engine::Localise("ui_for_you"), rewards, {}});
}

}  // namespace

void LateResults::Init() {
  const std::string stored = core::CPlayerPrefs::GetString(Unseen);
  // Restored before the subscription, so new results are added behind the stored ones.
  if (!stored.empty()) engine::ReadJsonOrLog(stored, waiting, "late results");
  core::Bus().Subscribe(engine::Bind<&LateResults::OnStarUp>(this));
}

void LateResults::AddRewards(std::vector<core::RewardData> rewards) {
  if (!rewards.empty()) Add({std::move(rewards), {}});
}

void LateResults::OnStarUp(const pb::AthleteUpgradeStarResp& result) {
  // With this dialog open, the result isn't late and needs no place in the queue.
  if (core::IsOpen<AthleteUpgradeDialog>()) return;
  // Serialized messages are binary, and Base64 turns them into text that JSON can hold.
  Add({{}, engine::EncodeBase64(result.SerializeAsString())});
}

void LateResults::Add(Result result) {
  waiting.push_back(std::move(result));
  // Stored before the event, so a listener that calls ShowNext at once finds the queue already
  // saved.
  Store();
  core::Bus().Publish(core::AdvertiseShowNext{});
}

void LateResults::Store() const {
  if (waiting.empty()) return core::CPlayerPrefs::DeleteKey(Unseen);
  core::CPlayerPrefs::SetString(Unseen, engine::WriteJson(waiting));
}

void LateResults::ShowNext() {
  if (waiting.empty()) return;
  const Result next = std::move(waiting.front());
  waiting.erase(waiting.begin());
  // The shorter queue is stored before anything opens, so a restart doesn't show the same result
  // twice.
  Store();
  if (next.StarUp.empty()) return ShowRewards(next.Gains);
  const auto kept = engine::DecodeBase64(next.StarUp);
  pb::AthleteUpgradeStarResp result;
  // An entry that can't be decoded is dropped, since it has already left the queue.
  if (!kept || !ParseMessage(*kept, result)) return;
  core::Open<AthleteUpgradeResDialog>(AthleteUpgradeResCtx{{}, result.athleteid(), result, {}});
}

}  // namespace racer::athletes
