#include "race/hud/hud_tools.h"

#include "core/items/reward_data.h"
#include "social/profile/avatar_util.h"

namespace racer::race {

void ShowAthleteHead(engine::Icon& icon, int modelId, int skinId) {
  const bool isSkin = core::RewardData{skinId}.GetMainType() == core::ResMainType::Skin;
  for (const int avatarId : {isSkin ? skinId : modelId, modelId}) {
    const std::string name = social::AvatarUtil::GetAthleteAvatarPath(avatarId);
    if (engine::FindIconLook(name)) return icon.SetIcon(name);
  }
}

}  // namespace racer::race
