#pragma once

#include "engine/base/singleton.h"
#include "engine/tween/tween.h"
#include "home/beat_run/beat_run_data.h"

namespace racer::engine {
class Material;
class MeshRenderer;
}  // namespace racer::engine

namespace racer::home {

class BeatGenerateManager;

enum class FloorLampSide { Left = 0, Right = 1, All = 2 };
BOOST_DESCRIBE_ENUM(FloorLampSide, Left, Right, All)

// A lamp beside the lane, with a bulb and a ray of light.
class FloorLampView : public engine::Component {
 public:
  FloorLampSide floorLampSide = FloorLampSide::Left;

  // Flashes once in that color.
  void ChangeColor(const engine::Color& color);
  void OnCreated() override;
  void OnDestroyed() override { colorTweener.Kill(); }

 private:
  engine::Ref<engine::MeshRenderer> LampLight, LampRayLight;
  float duration = 0.2f;  // seconds to light up; fading out takes equally long
  engine::Tween colorTweener;

  BOOST_DESCRIBE_CLASS(FloorLampView, (Component), (floorLampSide), (),
                       (LampLight, LampRayLight, duration))
};

// The glowing edges of the lane: all parts of its models that are named in `strips`.
class PlayRoomLightPresenter : public engine::MonoSingleton<PlayRoomLightPresenter> {
 public:
  void SetRoadSideLight(const engine::Color& color);
  void OnCreated() override;
  void OnDestroyed() override;

 private:
  std::vector<std::string> strips{"lStrip", "rStrip"};
  engine::Ref<engine::Material> material;  // shared by all edges

  BOOST_DESCRIBE_CLASS(PlayRoomLightPresenter, (Component), (), (), (strips))
};

// Controls the lights of a run in time with its song. The lamps follow the runner and pulse with
// each group. Lamps, edges and beats share a color, which changes at the song's color change
// points.
class BeatRunLightManager : public engine::Tracked {
 public:
  BeatRunLightManager(BeatRunBattleData& battleData, const BeatGenerateManager& beats,
                      engine::Material& beatMaterial, const engine::SceneObject& lane);

  // Called in each fixed step of the run.
  void LogicUpdate(const engine::Transform& player);
  void Release();

 private:
  const engine::Color& GetColor() const;
  // Gives edges and beats a paler shade of the color, because they are large and evenly lit.
  void ColorLane();
  void BuildStrip();
  void Follow(float playerZ);
  void ChooseColor(float playerZ);
  void Pulse(float playerZ);
  void ChangeFloorLampColor(FloorLampSide side);

  BeatRunBattleData& battleData;
  const BeatGenerateManager& beats;
  engine::Ref<engine::Material> beatMaterial;
  engine::Ref<engine::SceneObject> lightParent;
  std::vector<FloorLampView*> floorLamps;  // owned by lightParent
  std::size_t currentColorIndex = 0, lastCurrentColorIndex = 0;
  engine::Tween turnLight;  // runs during a flash
};

}  // namespace racer::home
