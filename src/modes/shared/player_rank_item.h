#pragma once

#include <string>
#include <vector>

#include "engine/text/icon.h"
#include "net/ws/pb.h"
#include "progression/stages/stage_display_item.h"
#include "social/profile/user_head_frame.h"
#include "ui/ranks/rank_list.h"

namespace racer::modes {

// A rank, shown as a medal or a number. Template: ranks/place.
class RankPlace : public engine::Component {
 public:
  void SetRank(std::int32_t rank);

 private:
  engine::Ref<engine::Icon> rankIcon;
  std::vector<std::string> rankSprites;  // icons of the first ranks
  engine::Ref<engine::Text> rankText;

  BOOST_DESCRIBE_CLASS(RankPlace, (Component), (), (), (rankIcon, rankSprites, rankText))
};

// A player's row in a ranking: rank, avatar, name, clan, score and, if the template has it, the
// trophy stage. A tap shows the player's card. Modes derive from it to show other scores. Template:
// ranks/player_row, which includes ranks/row, the part that all rows share.
class PlayerRankItem : public ui::RankOSAViewBase<pb::RankUserInfo> {
 public:
  void Setup(const pb::RankUserInfo& data) override;
  void OnClick();

 protected:
  engine::Ref<engine::Text> scoreText;

 private:
  void SetClan(const pb::UserInfo& user);

  engine::Ref<RankPlace> place;
  engine::Ref<social::UserHeadFrame> picture;
  engine::Ref<engine::Text> playerName, clanName;
  engine::Ref<engine::SceneObject> clanInfo;
  engine::Ref<social::ClanAvatarFrame> clanIcon;
  engine::Ref<progression::StageDisplayItem> stageItem;
  std::string userId;

  BOOST_DESCRIBE_CLASS(PlayerRankItem, (ui::RankOSAViewBase<pb::RankUserInfo>), (OnClick),
                       (scoreText),
                       (place, picture, playerName, clanName, clanInfo, clanIcon, stageItem))
};

}  // namespace racer::modes
