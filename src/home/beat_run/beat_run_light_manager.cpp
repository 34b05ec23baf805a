/*
 * Lights the lane in time with the song. BeatRunLightManager builds a strip of lamps under one
 * parent, and each LogicUpdate moves that strip, picks the color for the runner's position and
 * flashes the lamps when a group is near. The color goes to the lamps as a flash, and in a paler
 * shade to the beat material and, through PlayRoomLightPresenter, to the edges. The battle data is
 * shared with the rest of the run, and CurrentLightId in it records the pulses.
 */
#include "home/beat_run/beat_run_light_manager.h"

#include "engine/base/failure.h"
#include "engine/data/templates.h"
#include "engine/render/mesh_renderer.h"
#include "engine/scene/copy.h"
#include "home/beat_run/beat_generate_manager.h"

namespace racer::home {

RACER_COMPONENT(FloorLampView);
RACER_COMPONENT(PlayRoomLightPresenter);

using engine::Color;
using engine::Material;
using engine::MeshRenderer;
using engine::Tween;

namespace {

// Returns the material of a bulb or ray. It is in the last slot. The slot before it, for opaque
// parts, is empty.
Material& GetLight(MeshRenderer& renderer) {
  return renderer.GetOwnMaterial(renderer.materials.size() - 1);
}

}  // namespace

void FloorLampView::OnCreated() {
  // The lamps stay invisible until their first flash.
  for (const auto& light : {LampLight, LampRayLight}) GetLight(*light).color.a = 0;
}

void FloorLampView::ChangeColor(const Color& color) {
  // A new flash replaces one that is still running, as both would write to the same materials.
  // With a duration of 0.2, the light is full after 0.2 s and gone after 0.4 s. Only the alpha
  // changes while it fades.
  colorTweener.Kill();
  colorTweener = engine::Sequence(*this);
  for (const auto& light : {LampLight, LampRayLight}) {
    Material& material = GetLight(*light);
    colorTweener.Insert(0, Tween::Tint(material, color, duration));
    colorTweener.Insert(duration, Tween::Tint(material, color.WithAlpha(0), duration));
  }
}

void PlayRoomLightPresenter::OnCreated() {
  MonoSingleton::OnCreated();
  material = &Material::Create();
  for (MeshRenderer* const renderer : GetComponentsInChildren<MeshRenderer>()) {
    if (std::ranges::find(strips, renderer->GetName()) == strips.end()) continue;
    // Since the edges share one material, SetRoadSideLight recolors them all with a single
    // assignment.
    renderer->materials = {material};
  }
}

void PlayRoomLightPresenter::OnDestroyed() { engine::Destroy(material); }

void PlayRoomLightPresenter::SetRoadSideLight(const Color& color) { material->color = color; }

BeatRunLightManager::BeatRunLightManager(BeatRunBattleData& battleData,
                                         const BeatGenerateManager& beats, Material& beatMaterial,
                                         const engine::SceneObject& lane)
    : battleData(battleData), beats(beats), beatMaterial(&beatMaterial) {
  lightParent = &engine::SceneObject::Create("Light", lane.GetParent());
  lightParent->GetTransform().SetLocalPosition({0, 0, battleData.StartZ});
  ColorLane();
  // Needs lightParent, so it comes after its creation. The loops over floorLamps also work on an
  // empty list.
  engine::Guard("lamps", [this] { BuildStrip(); });
}

const Color& BeatRunLightManager::GetColor() const {
  static constexpr std::array lightColors{Color{0, 1, 0, 1}, Color{0.9f, 0.2f, 1, 1},
                                          Color{0, 0.75f, 1, 1}};
  // The colors repeat when a song has more change points than there are colors: index 4 gives 4 %
  // 3 = 1, the second color.
  return lightColors[currentColorIndex % lightColors.size()];
}

void BeatRunLightManager::ColorLane() {
  constexpr float White = 0.45f;
  const Color pale = engine::Lerp(GetColor(), Color{}, White);
  beatMaterial->color = pale;
  if (const auto edges = PlayRoomLightPresenter::Instance()) edges->SetRoadSideLight(pale);
}

void BeatRunLightManager::BuildStrip() {
  const BeatRunGameConfig& config = BeatRunConstant::BeatRunGameConfig;
  const auto& segment = engine::RequireTemplate("beat/FloorLamps");
  // With the default values this places 10 segments, at 0, 20 and so on up to 180. LightInterval
  // must be above 0, or the loop would not end.
  for (int z = 0; static_cast<float>(z) < config.InitBeatPosZ; z += config.LightInterval) {
    engine::SceneObject& lamps = engine::Instantiate(segment, lightParent.Get());
    lamps.GetTransform().SetLocalPosition({0, 0, static_cast<float>(z)});
    for (FloorLampView* const lamp : lamps.GetComponentsInChildren<FloorLampView>()) {
      floorLamps.push_back(lamp);
    }
  }
}

void BeatRunLightManager::LogicUpdate(const engine::Transform& player) {
  const float z = player.GetLocalPosition().z;
  Follow(z);
  // Comes before Pulse, so that a pulse in the same step already has the new color.
  ChooseColor(z);
  Pulse(z);
}

// The row of lamps starts a little behind the runner. It does not move during a flash.
void BeatRunLightManager::Follow(float playerZ) {
  const auto interval = static_cast<float>(BeatRunConstant::BeatRunGameConfig.LightInterval);
  engine::Transform& strip = lightParent->GetTransform();
  const float way = playerZ - strip.GetLocalPosition().z;
  if (way <= interval || turnLight) return;
  // The further the strip lags, the faster it catches up: 40 behind with an interval of 20 moves
  // it by 2 in this step. It rests once it is within one interval.
  strip.SetLocalPosition(strip.GetLocalPosition() + engine::Vector3(0, 0, way / interval));
}

// Uses the color of the nearest color change point.
void BeatRunLightManager::ChooseColor(float playerZ) {
  const std::vector<float>& points = beats.GetChangeColorPoints();
  if (!points.empty()) {
    // The color changes halfway between two points, not at a point. With points at 0 and 100, the
    // second takes over just past 50; at exactly 50 the first one still wins.
    const auto nearest = std::ranges::min_element(
        points, [&](float a, float b) { return std::abs(a - playerZ) < std::abs(b - playerZ); });
    currentColorIndex = static_cast<std::size_t>(nearest - points.begin());
  }
  // Stores the new index and compares it with the old one in a single step. Both start at 0, so
  // the first color causes no flash here; the constructor has already applied it to the lane.
  if (std::exchange(lastCurrentColorIndex, currentColorIndex) == currentColorIndex) return;
  ColorLane();
  ChangeFloorLampColor(FloorLampSide::All);
}

void BeatRunLightManager::Pulse(float playerZ) {
  constexpr float Ahead = 2;
  // For a position of 100, this becomes true at 98. Equal IDs then block further pulses until
  // CurrentPlayerGroupId moves on.
  const bool isNear = playerZ - beats.GetNextBeatZ(battleData.CurrentPlayerGroupId) >= -Ahead;
  if (!isNear || battleData.CurrentLightId == battleData.CurrentPlayerGroupId) return;
  ++battleData.CurrentLightId;
  ChangeFloorLampColor(FloorLampSide::All);
}

void BeatRunLightManager::ChangeFloorLampColor(FloorLampSide side) {
  constexpr float FlashTime = 0.2f;
  for (FloorLampView* const lamp : floorLamps) {
    if (side == FloorLampSide::All || side == lamp->floorLampSide) lamp->ChangeColor(GetColor());
  }
  turnLight.Kill();
  // A timer without an action: while it runs, Follow keeps the strip still. With the lamps'
  // default duration it covers the lighting up, but not the fading.
  turnLight = engine::DelayedCall(*this, FlashTime, [] {});
}

// The lamps go with their parent, but floorLamps keeps its pointers, so LogicUpdate must not be
// called afterwards.
void BeatRunLightManager::Release() { engine::Destroy(lightParent); }

}  // namespace racer::home
