/*
 * Chooses an athlete's portrait: a unit found in the battle room gets one made with its clothes,
 * and otherwise the avatar icons are searched by name.
 */
#include "race/hud/hud_tools.h"

#include "core/items/reward_data.h"
#include "engine/base/find_value.h"
#include "race/room/battle_room_manager.h"
#include "roster/model/dress_up_util.h"
#include "roster/model/portrait.h"
#include "social/profile/avatar_util.h"

namespace racer::race {

void ShowAthleteHead(engine::Icon& icon, int modelId, int skinId, int unitId) {
  const auto& units = BattleRoomManager::Room().Animals;
  if (const auto* const unit = engine::FindValue(units, unitId)) {
    const auto clothes = roster::DressUpUtil::ToFashionPart(unit->clothes());
    return icon.SetIcon(roster::GetPortrait(modelId, skinId, clothes));
  }
  const bool isSkin = core::RewardData{skinId}.GetMainType() == core::ResMainType::Skin;
  // The skin is tried before the species. If skinId is not a skin, modelId is simply tried twice
  // with the same result.
  for (const int avatarId : {isSkin ? skinId : modelId, modelId}) {
    const std::string name = social::AvatarUtil::GetAthleteAvatarPath(avatarId);
    if (engine::FindIconLook(name)) return icon.SetIcon(name);
  }
}

}  // namespace racer::race
