/*
 * Checks the map preview on two levels: a table of bare points goes straight to the code that cuts
 * a track into segments, and the fixture tests instantiate the preview template and let the engine
 * run until a track is shown. The fixture prepares the event bus, the clock, the platform API and
 * an empty native call log before it creates the preview. Tests that inspect a track call Show
 * first, since segments, colliders and the fitted camera are read after loading. Failed loads are
 * observed through the native call log, which the tests share.
 */
#include "race/preview/map_preview.h"

#include "core/events/event_bus.h"
#include "core/kits/time_kit.h"
#include "core/platform/desktop_native.h"
#include "core/platform/reg.h"
#include "engine/data/templates.h"
#include "engine/input/input.h"
#include "engine/physics/queries.h"
#include "engine/render/camera.h"
#include "engine/scene/copy.h"
#include "net/config/boot_config_manager.h"
#include "race/stage/path_export.h"
#include "support/engine_test.h"

namespace racer::race {
namespace {

using namespace engine;
using Kind = PathSegmentType;

// A run of one point yields no segment, yet it still counts for the start indices. In {level,
// level, up, wide, wide} the lone point at index 2 is dropped, and the curve starts at 3, not 2.
TEST(MapPreviewSegments, StartWhereKindOrTurnRadiusChanges) {
  // Each point is a slope and a turn radius. Each expected segment is its start, kind and length.
  const std::pair<int, int> level{0, 0}, up{5, 0}, wide{0, 60}, tight{0, 30};
  const struct {
    const char* name;
    std::vector<std::pair<int, int>> points;
    std::vector<std::tuple<int, Kind, int>> expected;
  } cases[] = {
      {"nothing", {}, {}},
      {"a single point", {level}, {}},
      {"two kinds", {level, level, up, up, up}, {{0, Kind::Straight, 2}, {2, Kind::Uphill, 3}}},
      {"one curve in another",
       {wide, wide, tight, tight},
       {{0, Kind::Curve, 2}, {2, Kind::Curve, 2}}},
      {"a single point between two segments",
       {level, level, up, wide, wide},
       {{0, Kind::Straight, 2}, {3, Kind::Curve, 2}}},
      {"a single point at the end", {level, level, up}, {{0, Kind::Straight, 2}}},
  };
  for (const auto& test : cases) {
    std::vector<PathExportData> points;
    for (const auto& [slope, turnRadius] : test.points) {
      points.push_back({.slope = slope, .turnRadius = turnRadius});
    }
    std::vector<std::tuple<int, Kind, int>> found;
    for (const PathSegmentData& segment : Path3DRender::CutSegments(points)) {
      const int length = static_cast<int>(segment.SegmentPoints.size());
      found.emplace_back(segment.SegmentIndex, segment.PathSegmentType, length);
      // The middle counts from the segment's own first point and rounds down: 0 for two points, 1
      // for three.
      EXPECT_EQ(segment.MiddlePointIndex, (length - 1) / 2);
    }
    EXPECT_EQ(found, test.expected) << test.name;
  }
}

class MapPreviewTest : public test::EngineTest {
 protected:
  MapPreviewTest() {
    SceneObject& bus = SceneObject::Create("bus");
    bus.AddComponent<core::EventBusObj>().MyEventBus = &bus.AddComponent<core::EngineEventBus>();
    core::TimeKit::SetupServerTimeGetter(&core::TimeKit::GetCurrentUnixTimeStamp);
    core::Reg::PlatformAPI().Initialize();
    // Drops entries of earlier tests, because the tests below compare the whole log or its exact
    // size.
    core::NativeCallLog::Clear();
    preview = &Instantiate(*FindTemplate<MapPreview>("Race/preview/map_preview"));
  }
  // Returns whether the model is complete.
  bool Show(const net::MapData& map) {
    // The callback captures this local by reference, so it is valid only until Show returns.
    // Loading has half a second of engine time to finish.
    bool isComplete = false;
    preview->Setup(map, [&] { isComplete = true; });
    Run(0.5);
    return isComplete;
  }
  static const net::MapData& GetMap(std::string_view id) {
    const auto& maps = net::BootConfigManager::Map->MapData;
    // The result is dereferenced without a check, so the id must exist in the configuration.
    return *std::ranges::find_if(maps, [&](const auto& map) { return map.MapId == id; });
  }
  static std::shared_ptr<roster::AthleteInfo> MakeAthlete(int modelId) {
    auto athlete = std::make_shared<roster::AthleteInfo>();
    athlete->BasicInfo.ModelId = modelId;
    // The athlete gets just the natural skill configured for its model, so modelId must be a key
    // of this table.
    const auto& species = net::BootConfigManager::Animal->AnimalBasic.at(modelId);
    athlete->Skills = {roster::AthleteSkill{species.NaturalSkill, 1}};
    return athlete;
  }

  Ref<MapPreview> preview;
};

TEST_F(MapPreviewTest, EveryTrackFitsTheView) {
  const Camera& camera = *preview->modelScreenFitter->cameraBlender->GetComponent<Camera>();
  for (const net::MapData& map : net::BootConfigManager::Map->MapData) {
    ASSERT_TRUE(Show(map)) << map.MapId;
    // Both start at the opposite edge, so the first point replaces them. A track without points
    // leaves right - left at -1 and fails the width check below.
    float left = 1, right = 0;
    for (const PathSegmentData& segment : preview->path3DRender->SegmentDataList) {
      for (const Vector3& point : segment.SegmentPoints) {
        const Vector3 seen = camera.WorldToViewport(point);
        ASSERT_TRUE(seen.x > 0 && seen.x < 1 && seen.y > 0 && seen.y < 1) << map.MapId;
        left = std::min(left, seen.x);
        right = std::max(right, seen.x);
      }
    }
    // A track shrunk to a dot would also lie inside the view, so it must span more than 30% of the
    // width.
    EXPECT_GT(right - left, 0.3f) << map.MapId;
  }
  EXPECT_EQ(core::NativeCallLog::Get(), std::vector<std::string>());
}

TEST_F(MapPreviewTest, PiecesCoverTheTrackWithoutGaps) {
  for (const char* id : {"103", "502"}) {
    ASSERT_TRUE(Show(GetMap(id)));
    Path3DRender& track = *preview->path3DRender;
    // The preview leaves colliders on only for marked segments, as the next test checks. Here each
    // piece has to be hit by rays.
    for (auto& [index, entity] : track.SegmentEntityDic) entity.SetColliderEnable(true);
    const std::vector<PathExportData>& points = track.PathExport->GetExportPoints();
    // Aims halfway between neighbouring points, where a gap between two pieces would show. The ray
    // starts 50 units above the track and points straight down.
    for (std::size_t i = 1; i < points.size(); ++i) {
      const Vector3 between = (points[i - 1].position + points[i].position) / 2.0f;
      RayHit hit;
      EXPECT_TRUE(Raycast({between + Vector3(0, 50, 0), {0, -1, 0}}, hit)) << id << " at " << i;
    }
  }
}

TEST_F(MapPreviewTest, MarksShowWhereAthletesUseTheirSkills) {
  ASSERT_TRUE(Show(GetMap("103")));
  const std::vector<PathSegmentData>& segments = preview->path3DRender->SegmentDataList;
  const auto plain = MakeAthlete(202), reacting = MakeAthlete(302);
  reacting->BasicInfo.TraitDict = {{static_cast<int>(net::TraitType::StressReaction), 1}};

  const MapPreviewAth plainUse = MapPreviewUtil::CalMapPreviewAth(*plain);
  // Works out the expected marks independently: the first SkillCount segments, in track order,
  // whose kind suits the skill. With a count of 2 and suitable segments 1, 3 and 4, this gives {1,
  // 3}.
  std::set<int> expected;
  for (int i = 0; i < std::ssize(segments); ++i) {
    if (std::ssize(expected) == plainUse.SkillCount) break;
    if (plainUse.PreSegmentSet.contains(segments[i].PathSegmentType)) expected.insert(i);
  }
  // Two empty sets would compare equal and prove nothing, and the tap below dereferences the first
  // element.
  ASSERT_FALSE(expected.empty());
  EXPECT_EQ(MapPreviewUtil::CalMapPreviewMark({plain}, segments).SegmentMarkSet, expected);

  // `reacting` uses its skill on any kind of track, from the start. Where both athletes use theirs,
  // the icon of the later one is shown.
  const int uses = MapPreviewUtil::CalMapPreviewAth(*reacting).SkillCount;
  const MapPreviewMark both = MapPreviewUtil::CalMapPreviewMark({plain, reacting}, segments);
  // Adds the first `uses` segments to those of `plain`. If `plain` has {1, 4} and `uses` is 3, the
  // union is {0, 1, 2, 4}, with the icon of `reacting` on 0 to 2 and that of `plain` on 4.
  for (int i = 0; i < uses; ++i) expected.insert(i);
  EXPECT_EQ(both.SegmentMarkSet, expected);
  // A segment used by both athletes gets one mark, not two.
  ASSERT_EQ(both.EnergyMarkList.size(), expected.size());
  const Ref<Sprite> icon = MapPreviewUtil::CalMapPreviewAth(*reacting).SkillIcon;
  for (const EnergyMarkVm& mark : both.EnergyMarkList) {
    EXPECT_EQ(mark.MarkSprite == icon, mark.SegmentDataIndex < uses);
  }

  preview->SetMarkSegment({plain, reacting});
  preview->PlayPathShowAnim();
  // Long enough for the animation to end, so that the scales checked below are the final ones.
  Run(6);
  for (int i = 0; i < std::ssize(segments); ++i) {
    // Entities are keyed by the index of a segment's first point, whereas `expected` holds
    // positions in the segment list. The second segment can have position 1 but SegmentIndex 2.
    const PathSegmentEntity& entity =
        preview->path3DRender->SegmentEntityDic.at(segments[i].SegmentIndex);
    EXPECT_EQ(entity.Collider->IsEnabled(), expected.contains(i));
    EXPECT_EQ(entity.Root->GetTransform().GetLocalScale(), Vector3(1));
  }

  int taps = 0;
  preview->OnPathClick = [&] { ++taps; };
  const Camera& camera = *preview->modelScreenFitter->cameraBlender->GetComponent<Camera>();
  const auto tap = [&](Vector2 point) {
    // Each phase gets a frame of its own, of zero length, so that press and release are handled
    // one after the other while no time passes.
    for (const TouchPhase phase : {TouchPhase::Began, TouchPhase::Ended}) {
      Input::FeedTouch(0, phase, point);
      Run(0);
    }
  };
  // The first marked segment has an enabled collider, so a tap on its middle counts. The tap near
  // the corner of the screen misses the track and must leave the count at 1.
  tap(Vector2(camera.WorldToScreen(segments[*expected.begin()].GetMiddle())));
  EXPECT_EQ(taps, 1);
  tap({2, 2});
  EXPECT_EQ(taps, 1);
}

TEST_F(MapPreviewTest, TracksThatFailToLoadAreReported) {
  // A reference to the live log, so its size grows from 1 to 2 as the second failure is reported.
  const std::vector<std::string>& reports = core::NativeCallLog::Get();
  EXPECT_FALSE(Show({.MapId = "9", .PathResId = "Nowhere"}));
  ASSERT_EQ(reports.size(), 1u);
  EXPECT_NE(reports[0].find("Map_9 Path_Nowhere => handle is null"), std::string::npos);

  auto& closed = Instantiate(*FindTemplate<MapPreview>("Race/preview/map_preview"));
  closed.Setup(GetMap("101"), [] { FAIL() << "must not report to a closed screen"; });
  // Destroyed before a frame has run, so loading ends after its owner is gone. That must be
  // reported in the log and must not reach the callback.
  Destroy(&closed.GetObject());
  Run(0.5);
  ASSERT_EQ(reports.size(), 2u);
  EXPECT_NE(reports[1].find("Map_101 Path_MapPath_101 => gameObject is null"), std::string::npos);
}

TEST_F(MapPreviewTest, GuidesRaiseCameraDepthAndRestoreIt) {
  const Camera& camera = *preview->modelScreenFitter->cameraBlender->GetComponent<Camera>();
  const float depth = camera.depth;
  core::Bus().Publish(EventPreviewDepth{.Depth = 10});
  EXPECT_EQ(camera.depth, 10);
  // With Reset set, the Depth of 3 is ignored and the depth from before the first event returns.
  core::Bus().Publish(EventPreviewDepth{.Reset = true, .Depth = 3});
  EXPECT_EQ(camera.depth, depth);
}

}  // namespace
}  // namespace racer::race
