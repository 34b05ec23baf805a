/*
 * Stacks the rows from the lower end upwards, noting where each trophy count sits and where the
 * color bands meet, and then uses those markers to turn a trophy count into a slider value. Create
 * has to fill RangeList before CalSliderValue has anything to interpolate. The result keeps
 * pointers into `colors` and to the rows' configs, so both must outlive it.
 */
#include "progression/career_road/career_road_bg_vm.h"

#include <algorithm>

#include "net/config/range.h"

namespace racer::progression {

CareerRoadBgVm CareerRoadBgVm::Create(const std::vector<Row>& rows,
                                      const std::vector<CareerRoadColorCfg>& colors,
                                      float bottomInset, float topInset, float spacing) {
  CareerRoadBgVm road;
  road.TotalHeight = bottomInset;
  auto color = colors.begin();
  if (color != colors.end()) road.ColorRangeList.push_back({&*color, 0, bottomInset});
  for (const Row& row : rows) {
    // Spacing lies only between rows, so the first row starts right at bottomInset.
    const float start = road.TotalHeight + (road.RangeList.empty() ? 0 : spacing);
    road.RangeList.push_back({row.RoadCfg, start + row.ExpAnchoredY});
    if (color != colors.end() && !net::InRange(*color, row.RoadCfg->Index) &&
        std::next(color) != colors.end()) {
      // With a height of 300 so far and a spacing of 20, the old band ends at 310 and the row
      // starts at 320.
      const float border = road.TotalHeight + spacing / 2;
      road.ColorRangeList.back().Height = border - road.ColorRangeList.back().AnchorY;
      road.ColorRangeList.push_back({&*++color, border, 0});
    }
    road.TotalHeight = start + row.Height;
  }
  road.TotalHeight += topInset;
  if (!road.ColorRangeList.empty()) {
    Band& last = road.ColorRangeList.back();
    last.Height = road.TotalHeight - last.AnchorY;
  }
  return road;
}

float CareerRoadBgVm::CalSliderValue(std::int32_t exp) const {
  const auto next = std::ranges::find_if(
      RangeList, [&](const Marker& marker) { return marker.RoadCfg->Trophy >= exp; });
  if (next == RangeList.end()) return RangeList.empty() ? 0 : 1;
  if (next == RangeList.begin()) return 0;
  const Marker& last = *std::prev(next);
  // `last` is below exp and `next` is not, so the divisor is above zero. Between 100 trophies at y
  // 200 and 200 at y 400, 150 gives 0.5 and y 300.
  const float part = static_cast<float>(exp - last.RoadCfg->Trophy) /
                     static_cast<float>(next->RoadCfg->Trophy - last.RoadCfg->Trophy);
  const float y = last.ExpAnchorY + (next->ExpAnchorY - last.ExpAnchorY) * part;
  return (y - GetSliderStart()) / GetSliderSize();
}

}  // namespace racer::progression
