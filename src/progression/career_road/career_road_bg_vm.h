#pragma once

#include "progression/career_road/career_road_cfg.h"

namespace racer::progression {

// How the ground of the road is laid out under its rows. Heights count from the lower end.
struct CareerRoadBgVm {
  struct Row {
    const CareerRoadCfg* RoadCfg;
    float Height;
    float ExpAnchoredY;  // where on the row its trophies stand
  };
  struct Marker {
    const CareerRoadCfg* RoadCfg;
    float ExpAnchorY;
  };
  struct Band {
    const CareerRoadColorCfg* ColorCfg;
    float AnchorY, Height;
  };

  float TotalHeight = 0;
  std::vector<Marker> RangeList;     // one for each row
  std::vector<Band> ColorRangeList;  // their borders lie between two rows

  // The rows from the lowest on. More changes of colour than there are colours keep the last one.
  static CareerRoadBgVm Create(const std::vector<Row>& rows,
                               const std::vector<CareerRoadColorCfg>& colors, float bottomInset,
                               float topInset, float spacing);
  float GetSliderStart() const { return RangeList.empty() ? 0 : RangeList.front().ExpAnchorY; }
  float GetSliderSize() const {
    return RangeList.empty() ? 0 : RangeList.back().ExpAnchorY - GetSliderStart();
  }
  // The part of the way between the first and the last marker that so many trophies have covered.
  float CalSliderValue(std::int32_t exp) const;
};

}  // namespace racer::progression
