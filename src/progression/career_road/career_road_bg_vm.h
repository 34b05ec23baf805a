#pragma once

#include "progression/career_road/career_road_cfg.h"

namespace racer::progression {

// The layout of the road's background. Positions are measured from the lower end.
struct CareerRoadBgVm {
  struct Row {
    const CareerRoadCfg* RoadCfg;
    float Height;
    float ExpAnchoredY;  // position of its trophy count within the row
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
  std::vector<Band> ColorRangeList;  // separated halfway between two rows

  // `rows` starts with the lowest one. If there are too few colors, the last one continues.
  static CareerRoadBgVm Create(const std::vector<Row>& rows,
                               const std::vector<CareerRoadColorCfg>& colors, float bottomInset,
                               float topInset, float spacing);
  float GetSliderStart() const { return RangeList.empty() ? 0 : RangeList.front().ExpAnchorY; }
  float GetSliderSize() const {
    return RangeList.empty() ? 0 : RangeList.back().ExpAnchorY - GetSliderStart();
  }
  // The position of a trophy count between the first marker (0) and the last (1).
  float CalSliderValue(std::int32_t exp) const;
};

}  // namespace racer::progression
