#pragma once

#include <set>
#include <vector>

#include "race/preview/path_3d_render.h"
#include "roster/athletes/athlete_utils.h"

namespace racer::engine {
class Sprite;
}

namespace racer::race {

// A place on the track model where an athlete will use its skill.
struct EnergyMarkVm {
  int SegmentDataIndex = 0;  // index in Path3DRender::SegmentDataList
  int MarkIndex = 0;         // the order in which marks appear
  engine::Ref<engine::Sprite> MarkSprite;
};

struct MapPreviewMark {
  std::set<int> SegmentMarkSet;  // indices in Path3DRender::SegmentDataList
  std::vector<EnergyMarkVm> EnergyMarkList;
};

// What decides where an athlete uses its skill.
struct MapPreviewAth {
  std::set<PathSegmentType> PreSegmentSet;
  bool IgnoreSegment = false;  // the skill suits any kind of track
  int SkillCount = 0;          // uses that are left
  engine::Ref<engine::Sprite> SkillIcon;
};

struct MapPreviewUtil {
  // Each segment shows a single mark, for the last athlete that uses its skill there.
  static MapPreviewMark CalMapPreviewMark(const roster::AthleteUtils::List& athletes,
                                          const std::vector<PathSegmentData>& segments);
  static MapPreviewAth CalMapPreviewAth(const roster::AthleteInfo& athlete);
};

}  // namespace racer::race
