/*
 * Works out where on a track the chosen athletes will use their skills. Each athlete is reduced to
 * suitable segment types and a number of uses, which are then spent greedily from the first
 * segment onwards.
 */
#include "race/preview/map_preview_util.h"

#include "engine/data/assets.h"
#include "engine/render/texture.h"
#include "roster/athletes/trait_util.h"

namespace racer::race {

using roster::AthleteUtils;

MapPreviewAth MapPreviewUtil::CalMapPreviewAth(const roster::AthleteInfo& athlete) {
  const roster::AthleteBasicInfo& basic = athlete.BasicInfo;
  const net::SkillLvInfo* skill =
      athlete.Skills.empty()
          ? nullptr
          : AthleteUtils::GetSkillLvInfo(athlete.Skills[0].Id, athlete.Skills[0].Lv);
  // Without a skill or its level data the base count is 0, and only uses added by traits remain.
  const int uses = skill ? skill->EffectCnt : 0;
  return {
      .PreSegmentSet = AthleteUtils::GetAthPreSegmentList(basic.ModelId),
      .IgnoreSegment = basic.TraitDict.contains(static_cast<int>(net::TraitType::StressReaction)),
      .SkillCount = uses + roster::TraitUtil::GetTraitSkillTimesAdd(athlete, uses),
      .SkillIcon = engine::FindAsset<engine::Sprite>(AthleteUtils::GetSkillIcon(basic.ModelId))};
}

MapPreviewMark MapPreviewUtil::CalMapPreviewMark(const AthleteUtils::List& athletes,
                                                 const std::vector<PathSegmentData>& segments) {
  std::vector<MapPreviewAth> runners;
  for (const auto& athlete : athletes) runners.push_back(CalMapPreviewAth(*athlete));
  MapPreviewMark marks;
  int count = 0;
  for (int i = 0; i < std::ssize(segments); ++i) {
    for (MapPreviewAth& runner : runners) {
      const bool suits =
          runner.IgnoreSegment || runner.PreSegmentSet.contains(segments[i].PathSegmentType);
      if (runner.SkillCount <= 0 || !suits) continue;
      // Spent even if a later athlete replaces the mark. If A has two uses and B one, and both
      // suit segments 0 and 1, segment 0 shows B and segment 1 shows A.
      --runner.SkillCount;
      const EnergyMarkVm mark{i, count, runner.SkillIcon};
      if (marks.SegmentMarkSet.insert(i).second) {
        marks.EnergyMarkList.push_back(mark);
        ++count;
      } else {
        // Segments are visited in order, so the last entry belongs to this segment.
        marks.EnergyMarkList.back() = mark;
      }
    }
  }
  return marks;
}

}  // namespace racer::race
