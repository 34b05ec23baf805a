#pragma once

#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "ui/redirect/redirect_manager.h"

namespace racer::progression {

// A row of the career road. The first one is at the bottom.
struct CareerRoadCfg {
  std::int32_t Start = 0, End = 0;  // range in trophies; End is exclusive, or -1 if open
  std::int32_t Index = 0;           // position in the list
  std::int32_t Trophy = 0;          // the trophy count beside the row
  ui::RedirectType RedirectType = ui::RedirectType::None;
  std::string StyleId;  // the template that shows this row
  std::string TitleKey, TitleParam;
  std::string BannerAsset, BannerBgAsset;
  std::vector<core::RewardData> Rewards;
};
BOOST_DESCRIBE_STRUCT(CareerRoadCfg, (),
                      (Start, End, Index, Trophy, RedirectType, StyleId, TitleKey, TitleParam,
                       BannerAsset, BannerBgAsset, Rewards))

// The colors behind a range of rows, by row index.
struct CareerRoadColorCfg {
  std::int32_t Start = 0, End = 0;
  std::string DarkAreaColor, LightAreaColor;
};
BOOST_DESCRIBE_STRUCT(CareerRoadColorCfg, (), (Start, End, DarkAreaColor, LightAreaColor))

struct CareerRoadCfgBundle {
  std::string ClaimStyleId;  // style of the rows whose rewards are claimed on the road
  std::vector<progression::CareerRoadCfg> CareerRoadCfg;
  std::vector<progression::CareerRoadColorCfg> CareerRoadColorCfg;
};
BOOST_DESCRIBE_STRUCT(CareerRoadCfgBundle, (), (ClaimStyleId, CareerRoadCfg, CareerRoadColorCfg))

}  // namespace racer::progression
