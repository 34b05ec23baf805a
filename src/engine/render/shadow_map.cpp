#include "engine/render/shadow_map.h"

#include <GLES3/gl3.h>

#include <glm/gtc/matrix_transform.hpp>

#include "engine/render/camera.h"
#include "engine/render/light.h"

namespace racer::engine {
namespace {

constexpr float ShadowDistance = 60;  // in meters from the camera
// The smallest size of a texel in meters. The edges of shadows are a few texels wide, so smaller
// texels would make them too sharp in small scenes.
constexpr float FinestTexel = 0.004f;

struct Box {
  Vector3 min{std::numeric_limits<float>::max()}, max{std::numeric_limits<float>::lowest()};
  void Add(Vector3 point) {
    min = glm::min(min, point);
    max = glm::max(max, point);
  }
  void Add(const Bounds& bounds) {
    Add(bounds.center - bounds.extent);
    Add(bounds.center + bounds.extent);
  }
  bool Touches(const Bounds& bounds) const {
    return bounds.center.x + bounds.extent.x > min.x && bounds.center.x - bounds.extent.x < max.x &&
           bounds.center.y + bounds.extent.y > min.y && bounds.center.y - bounds.extent.y < max.y;
  }
};

// Returns the part of the camera's view that gets shadows, in the light's space.
Box SeenFrom(const Camera& camera, const Matrix4& light) {
  const Vector2 size = camera.GetPixelSize();
  Box box;
  for (const float distance : {camera.nearPlane, std::min(camera.farPlane, ShadowDistance)}) {
    for (const Vector2& corner : {Vector2(0), Vector2(size.x, 0), Vector2(0, size.y), size}) {
      box.Add(Vector3(light * Vector4(camera.ScreenToWorld({corner, distance}), 1)));
    }
  }
  return box;
}

// Rounds a size up to the next step. Sizes change in steps, and positions by whole texels, because
// otherwise the edges of shadows would flicker.
float StepUp(float size) { return std::exp2(std::ceil(std::log2(size) * 4) / 4); }

}  // namespace

void ShadowMap::DepthPicture::Make(int size) {
  Free();
  glGenTextures(1, &texture);
  glBindTexture(GL_TEXTURE_2D, texture);
  // Smaller maps have 16 bits per texel, which resolve a millimeter over 60 meters and are read
  // twice as fast.
  const bool isFine = size >= MaxShadowWidth;
  glTexStorage2D(GL_TEXTURE_2D, 1, isFine ? GL_DEPTH_COMPONENT24 : GL_DEPTH_COMPONENT16, size,
                 size);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_COMPARE_MODE, GL_COMPARE_REF_TO_TEXTURE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, GL_LINEAR);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_DEPTH_ATTACHMENT, GL_TEXTURE_2D, texture, 0);
}

void ShadowMap::DepthPicture::Clear() const {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glClear(GL_DEPTH_BUFFER_BIT);
}

void ShadowMap::DepthPicture::Free() {
  glDeleteFramebuffers(1, &framebuffer);
  glDeleteTextures(1, &texture);
  texture = framebuffer = 0;
}

ShadowMap::~ShadowMap() {
  map.Free();
  stillMap.Free();
}

void ShadowMap::Resize(int newSize) {
  if (std::exchange(size, newSize) == newSize) return;
  map.Make(size);
  stillMap.Free();
  drawnScenery = {};
}

void ShadowMap::AddStill(const Drawable& drawable) {
  still.AddShadow(drawable);
  scenery.Add(drawable.mesh->GetInstanceId());
  scenery.Add(drawable.rows);
}

bool ShadowMap::Fit(const Camera& camera, Vector3 towardsLight, std::span<const Drawable> drawables,
                    int newSize, FrameData& frame) {
  const Matrix4 light =
      glm::mat4_cast(glm::conjugate(LookRotation(-towardsLight, Vector3(0, 1, 0))));
  const Box seen = SeenFrom(camera, light);
  // Seen from the light, a shadow is behind its caster, so the map only has to cover the casters.
  Box thrown;
  movers.Clear();
  still.Clear();
  scenery = {};
  for (const Drawable& drawable : drawables) {
    if (!drawable.castsShadow || !(drawable.layerBit & camera.layers)) continue;
    const Bounds bounds = drawable.bounds.Transformed(light);
    if (!seen.Touches(bounds)) continue;
    thrown.Add(bounds);
    drawable.isStill ? AddStill(drawable) : movers.AddShadow(drawable);
  }
  if (movers.IsEmpty() && still.IsEmpty()) return false;

  Resize(newSize);
  const Vector2 min = glm::max(Vector2(seen.min), Vector2(thrown.min));
  const Vector2 max = glm::min(Vector2(seen.max), Vector2(thrown.max));
  const float width = StepUp(
      std::max({max.x - min.x, max.y - min.y, FinestTexel * static_cast<float>(size)}) * 1.02f);
  const float texel = width / static_cast<float>(size);
  const Vector2 corner = glm::floor(((min + max) - width) * 0.5f / texel) * texel;
  // Rounds the depth range to whole meters. Otherwise, each step of an athlete would change it, and
  // the static objects would have to be drawn again.
  const float near = std::floor(thrown.min.z - 0.1f);
  const float far = std::ceil(std::max(seen.max.z, thrown.max.z) + 0.1f);
  const Matrix4 toUnit = glm::scale(Matrix4(1), Vector3(1 / width, 1 / width, 1 / (far - near)));
  frame.shadow = toUnit * glm::translate(Matrix4(1), Vector3(-corner, -near)) * light;
  scenery.Add(frame.shadow);
  scenery.Add(still.GetSize());  // the size changes when a surface becomes transparent
  frame.lightColor.w = texel;
  frame.fogRange.z = camera.isOrthographic ? camera.farPlane : ShadowDistance;
  frame.fogRange.w = 1 / static_cast<float>(size);
  return true;
}

void ShadowMap::CopyStill() const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, stillMap.framebuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, map.framebuffer);
  glBlitFramebuffer(0, 0, size, size, 0, 0, size, size, GL_DEPTH_BUFFER_BIT, GL_NEAREST);
  glBindFramebuffer(GL_FRAMEBUFFER, map.framebuffer);
}

void ShadowMap::Draw(std::uint32_t bonesBuffer) {
  glViewport(0, 0, size, size);
  glDepthMask(GL_TRUE);
  glEnable(GL_DEPTH_TEST);
  glDepthFunc(GL_LEQUAL);
  glDisable(GL_BLEND);
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_STENCIL_TEST);
  glDisable(GL_CULL_FACE);
  glEnable(GL_POLYGON_OFFSET_FILL);
  glPolygonOffset(1.5f, 2);
  // Keeps a copy of the static objects only while the map does not move. While the camera moves,
  // the map moves too, and a copy would last for one image only.
  const bool isSteady = std::exchange(lastScenery, scenery) == scenery && !still.IsEmpty();
  if (isSteady) {
    if (std::exchange(drawnScenery, scenery) != scenery) {
      if (!stillMap.texture) stillMap.Make(size);
      stillMap.Clear();
      still.DrawShadows(bonesBuffer);
    }
    CopyStill();
  } else {
    map.Clear();
    still.DrawShadows(bonesBuffer);
  }
  movers.DrawShadows(bonesBuffer);
  glDisable(GL_POLYGON_OFFSET_FILL);
}

}  // namespace racer::engine
