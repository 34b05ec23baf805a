/*
 * Applies marks to the track model and plays its entrance. SetPathMark stores the marks and shows
 * them right away; PlayPathShowAnim later hides the model and replays everything from the stored
 * marks. Segments must exist in the Path3DRender before marks or the finish flag are set.
 */
#include "race/preview/path_3d_decorator.h"

#include "engine/tween/tween.h"

namespace racer::race {

using namespace engine;

RACER_COMPONENT(Path3DDecorator);

Path3DRender& Path3DDecorator::PathRender() {
  if (!pathRender) pathRender = GetComponent<Path3DRender>();
  return *pathRender;
}

// Built on first use and then kept, so later changes to segmentDecorates have no effect. If a type
// is listed twice, the first entry counts.
const std::map<PathSegmentType, SegmentDecorateData>& Path3DDecorator::DecorateDict() {
  if (!decorateDictCache.empty()) return decorateDictCache;
  for (const SegmentDecorateData& decorate : segmentDecorates) {
    decorateDictCache.emplace(decorate.SegmentType, decorate);
  }
  // Throws if the list has no entry for Straight.
  const SegmentDecorateData marked = decorateDictCache.at(PathSegmentType::Straight);
  for (const auto kind :
       {PathSegmentType::Curve, PathSegmentType::Uphill, PathSegmentType::Downhill}) {
    decorateDictCache[kind] = marked;
  }
  return decorateDictCache;
}

void Path3DDecorator::SetPathMark(MapPreviewMark mark) {
  pathMarkData = std::move(mark);
  SetMarkSegment(pathMarkData.SegmentMarkSet);
  SetEnergyMark(pathMarkData.EnergyMarkList);
}

void Path3DDecorator::SetMarkSegment(const std::set<int>& segmentMarkSet) {
  const std::vector<PathSegmentData>& segments = PathRender().SegmentDataList;
  for (int i = 0; i < std::ssize(segments); ++i) {
    const bool isMarked = segmentMarkSet.contains(i);
    const PathSegmentType look = isMarked ? segments[i].PathSegmentType : PathSegmentType::None;
    // Marks refer to positions in the list, but entities are keyed by SegmentIndex.
    PathSegmentEntity& entity = PathRender().SegmentEntityDic.at(segments[i].SegmentIndex);
    entity.SetMaterial(*DecorateDict().at(look).SegmentMaterial);
    // Unmarked segments get no collider, so taps pass through them.
    entity.SetColliderEnable(isMarked);
  }
}

void Path3DDecorator::ChangeEnergyMark(const std::vector<EnergyMarkVm>& marks, float delay) {
  const std::vector<EnergyMark*> shown =
      energyMarkPool.InstantiateAll(static_cast<int>(marks.size()), *content);
  for (std::size_t i = 0; i < marks.size(); ++i) {
    const PathSegmentData& segment = PathRender().SegmentDataList.at(marks[i].SegmentDataIndex);
    shown[i]->Setup(segment.GetMiddle(), *imgLookAt, marks[i], delay);
  }
}

void Path3DDecorator::SetPathEndMark() {
  if (PathRender().SegmentDataList.empty()) return;
  const std::vector<Vector3>& points = PathRender().SegmentDataList.back().SegmentPoints;
  // Takes the last point but one, so the last segment needs at least two points.
  pathEndMark->SetPosition(points[points.size() - 2]);
}

void Path3DDecorator::KillShowAnim() {
  const auto hide = [](Transform& transform) {
    // A tween left running would overwrite the zero scale.
    Tween::KillAll(transform);
    transform.SetLocalScale(0);
  };
  hide(*pathEndMark);
  for (auto& [index, entity] : PathRender().SegmentEntityDic) hide(entity.Root->GetTransform());
}

void Path3DDecorator::PlayPathShowAnim() {
  KillShowAnim();
  float delay = 0;
  for (auto& [index, entity] : PathRender().SegmentEntityDic) {
    Tween::Scale(entity.Root->GetTransform(), 1, segmentAnimTime)
        .SetDelay(delay)
        .SetEase(Ease::OutBack);
    delay += segmentAnimDelay;
  }
  // With default times, three segments start at 0, 0.25 and 0.5 seconds, the flag at 1 and the
  // first mark at 1.25.
  delay += segmentAnimDelay;
  Tween::Scale(*pathEndMark, pathEndMarkScale, segmentAnimTime).SetDelay(delay);
  constexpr float MarksAfterEnd = 0.25f;
  // Setting the marks up again also resets their scale, which KillShowAnim leaves alone.
  ChangeEnergyMark(pathMarkData.EnergyMarkList, delay + MarksAfterEnd);
}

}  // namespace racer::race
