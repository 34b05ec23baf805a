/*
 * Builds the mesh of the track anew for each redraw, from quads that AddStrip projects. Draw adds
 * the ground first, then the moving stripes, then the lane lines, so that later parts lie over
 * earlier ones. Movement comes only from the clock, so no position is stored between frames.
 */
#include "core/loading/running_track.h"

#include "engine/animation/animator.h"
#include "engine/loop/time.h"

namespace racer::core {

RACER_COMPONENT(RunningTrack);

using engine::Color;

struct RunningTrack::Strip {
  float left, right;  // -1 to 1: the left to the right edge of the track
  float lineWidth;    // extra width at the lower edge of the track
  float top, bottom;  // 0 to 1: the horizon to the lower edge
  Color topColor, bottomColor;
};

void RunningTrack::OnEnabled() {
  Graphic::OnEnabled();
  if (!runners) return;
  // Start values grow by 0.37 (0, 0.37, 0.74 and so on), which keeps the athletes out of step.
  float part = 0;
  for (auto* runner : runners->GetComponentsInChildren<engine::Animator>()) {
    runner->Play("Run", part);
    part += 0.37f;
  }
}

void RunningTrack::Draw(engine::GraphicMesh& mesh) {
  AddStrip(mesh, {-1, 1, 0, 0, 1, farColor, nearColor});

  // Every other stripe of the ground is slightly lighter.
  constexpr int bands = 14;
  // The pattern repeats after two stripes, so the offset wraps at 2 without a visible jump. With
  // passed at 0, band -1 starts at distance 1.6; just before 2, band 1 has come to the same place.
  const float passed = static_cast<float>(std::fmod(engine::Time::UnscaledNow() * speed, 2.0));
  // Height shrinks as 1 / distance: distance 1 is the lower edge, distance 2 is halfway up. Nearer
  // values are clamped to the edge.
  const auto heightAt = [](float distance) { return 1 / std::max(distance, 1.0f); };
  for (int band = -1; band < bands; band += 2) {
    const float distance = 1 + (static_cast<float>(band) + 2 - passed) * 0.6f;
    const Color light = lineColor.WithAlpha(0.07f);
    AddStrip(mesh, {-1, 1, 0, heightAt(distance + 0.6f), heightAt(distance), light, light});
  }
  for (int line = 0; line <= lanes; ++line) {
    const float place = 2 * static_cast<float>(line) / static_cast<float>(lanes) - 1;
    AddStrip(mesh, {place, place, lineWidth, 0, 1, lineColor, lineColor});
  }
}

void RunningTrack::AddStrip(engine::GraphicMesh& mesh, const Strip& strip) const {
  const engine::Rect area = GetRect().GetLocalRect();
  const auto corner = [&](float side, float lineSide, float down, const Color& color) {
    // Halfway down, the default widths give 90 + 1810 * 0.5 = 995.
    const float width = farWidth + (nearWidth - farWidth) * down;
    engine::GraphicVertex vertex;
    vertex.position = {area.Center().x + side * width / 2 + lineSide * strip.lineWidth * down,
                       area.y + area.height * (1 - down), 0};
    vertex.color = engine::ToBytes(color);
    vertex.kind = engine::GraphicKind::Plain;
    return vertex;
  };
  mesh.AddQuad({corner(strip.left, -0.5f, strip.bottom, strip.bottomColor),
                corner(strip.right, 0.5f, strip.bottom, strip.bottomColor),
                corner(strip.right, 0.5f, strip.top, strip.topColor),
                corner(strip.left, -0.5f, strip.top, strip.topColor)});
}

}  // namespace racer::core
