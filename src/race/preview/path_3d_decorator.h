#pragma once

#include "race/preview/energy_mark.h"
#include "ui/pools/instantiate_pool.h"

namespace racer::race {

struct SegmentDecorateData {
  PathSegmentType SegmentType = PathSegmentType::None;
  engine::Ref<engine::Material> SegmentMaterial;
  BOOST_DESCRIBE_CLASS(SegmentDecorateData, (), (SegmentType, SegmentMaterial), (), ())
};

// Decorates the model of the Path3DRender on the same object: colors marked segments, places marks
// and finish flag, and lets all of it appear piece by piece.
class Path3DDecorator : public engine::Component {
 public:
  engine::Ref<engine::SceneObject> content;  // holds the marks
  // Contains None for unmarked segments, and Straight for all marked segments.
  std::vector<SegmentDecorateData> segmentDecorates;
  engine::Ref<engine::Transform> pathEndMark;
  engine::Vector3 pathEndMarkScale{12};
  engine::Ref<EnergyMark> energyMarkPre;
  float segmentAnimTime = 0.5f, segmentAnimDelay = 0.25f;  // seconds
  engine::Ref<engine::Transform> imgLookAt;                // marks copy its rotation

  void SetPathMark(MapPreviewMark mark);
  void SetMarkSegment(const std::set<int>& segmentMarkSet);
  void SetEnergyMark(const std::vector<EnergyMarkVm>& marks) { ChangeEnergyMark(marks, 0); }
  void ChangeEnergyMark(const std::vector<EnergyMarkVm>& marks, float delay);
  void SetPathEndMark();

  void PlayPathShowAnim();
  // Stops the animation and hides the model and the flag.
  void KillShowAnim();

  void OnCreated() override { energyMarkPool = ui::InstantiatePool<EnergyMark>(energyMarkPre); }

  // All marked segments look like marked straight segments, whatever their type.
  const std::map<PathSegmentType, SegmentDecorateData>& DecorateDict();
  Path3DRender& PathRender();

 private:
  std::map<PathSegmentType, SegmentDecorateData> decorateDictCache;
  engine::Ref<Path3DRender> pathRender;
  MapPreviewMark pathMarkData;
  ui::InstantiatePool<EnergyMark> energyMarkPool;

  BOOST_DESCRIBE_CLASS(Path3DDecorator, (Component),
                       (content, segmentDecorates, pathEndMark, pathEndMarkScale, energyMarkPre,
                        segmentAnimTime, segmentAnimDelay, imgLookAt),
                       (), ())
};

}  // namespace racer::race
