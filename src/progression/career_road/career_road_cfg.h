#pragma once

#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "ui/redirect/redirect_manager.h"

namespace racer::progression {

// A row of the career road, which begins at the bottom.
struct CareerRoadCfg {
  std::int32_t Start = 0, End = 0;  // trophies; End is the first beyond, -1 leaves it open
  std::int32_t Index = 0;           // its place in the list
  std::int32_t Trophy = 0;          // where it stands
  ui::RedirectType RedirectType = ui::RedirectType::None;
  std::string StyleId;  // how it looks
  std::string TitleKey, TitleParam;
  std::string BannerAsset, BannerBgAsset;
  std::vector<core::RewardData> Rewards;
};
BOOST_DESCRIBE_STRUCT(CareerRoadCfg, (),
                      (Start, End, Index, Trophy, RedirectType, StyleId, TitleKey, TitleParam,
                       BannerAsset, BannerBgAsset, Rewards))

// The colours behind some rows, by their indexes.
struct CareerRoadColorCfg {
  std::int32_t Start = 0, End = 0;
  std::string DarkAreaColor, LightAreaColor;
};
BOOST_DESCRIBE_STRUCT(CareerRoadColorCfg, (), (Start, End, DarkAreaColor, LightAreaColor))

struct CareerRoadCfgBundle {
  std::string ClaimStyleId;  // of rows whose rewards are claimed here
  std::vector<progression::CareerRoadCfg> CareerRoadCfg;
  std::vector<progression::CareerRoadColorCfg> CareerRoadColorCfg;
};
BOOST_DESCRIBE_STRUCT(CareerRoadCfgBundle, (), (ClaimStyleId, CareerRoadCfg, CareerRoadColorCfg))

}  // namespace racer::progression
