/*
 * Draws over the whole viewport without any vertex data, either a copy of a texture or the
 * gradient of the sky. Both classes combine the same vertex shader with a fragment shader of their
 * own and end in the same draw call. The framebuffer, the viewport and the blend and depth state
 * are up to the caller.
 */
#include "engine/render/screen_shaders.h"

#include <GLES3/gl3.h>

#include "engine/render/camera.h"
#include "engine/render/light.h"

namespace racer::engine {
namespace {

// The vertex shader for a single triangle that covers the whole viewport.
constexpr const char* FullScreenVertex = R"(
out vec2 coordinate;
void main() {
  coordinate = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
  gl_Position = vec4(coordinate * 2.0 - 1.0, 1.0, 1.0);
}
)";

// The vertex numbers 0, 1 and 2 become the corners (-1, -1), (3, -1) and (-1, 3). The viewport is
// the part of this triangle where both coordinates are between 0 and 1.
void DrawFullScreen() {
  glBindVertexArray(0);
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace

CopyShader::CopyShader()
    : shader(FullScreenVertex, R"(
uniform sampler2D picture;
in vec2 coordinate;
out vec4 result;
void main() { result = texture(picture, coordinate); }
)") {}

void CopyShader::Draw(std::uint32_t texture) const {
  shader.Use();
  // The sampler is never set, so it keeps its initial value 0, which is this texture unit.
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, texture);
  DrawFullScreen();
}

// The height is 0 at the horizon and 1 straight up. At 0.04 the color is halfway between bottom
// and middle, at 0.18 halfway between middle and top, and from 0.28 on it is the top color.
SkyShader::SkyShader()
    : shader(FullScreenVertex, R"(
uniform vec3 corner;          // the direction of view at the lower left corner
uniform vec3 across, upward;  // how it changes along the lower and the left edge
uniform vec4 skyTop, skyMiddle, skyBottom;
in vec2 coordinate;
out vec4 result;
void main() {
  float height = normalize(corner + across * coordinate.x + upward * coordinate.y).y;
  result = height < 0.08 ? mix(skyBottom, skyMiddle, max(height, 0.0) / 0.08)
                         : mix(skyMiddle, skyTop, min((height - 0.08) / 0.2, 1.0));
}
)"),
      corner(shader.GetUniform("corner")),
      across(shader.GetUniform("across")),
      upward(shader.GetUniform("upward")),
      top(shader.GetUniform("skyTop")),
      middle(shader.GetUniform("skyMiddle")),
      bottom(shader.GetUniform("skyBottom")) {}

void SkyShader::Draw(const Camera& camera, const Atmosphere& air) const {
  const Vector2 size = camera.GetPixelSize();
  const Vector3 lowerLeft = camera.ScreenToWorld({0, 0, 1});
  shader.Use();
  // The shader needs directions, so the camera's position is subtracted. The two edges are
  // differences of points, in which it cancels out.
  Shader::Set(corner, lowerLeft - camera.GetTransform().GetPosition());
  Shader::Set(across, camera.ScreenToWorld({size.x, 0, 1}) - lowerLeft);
  Shader::Set(upward, camera.ScreenToWorld({0, size.y, 1}) - lowerLeft);
  Shader::Set(top, air.skyTop);
  Shader::Set(middle, air.skyMiddle);
  Shader::Set(bottom, air.skyBottom);
  DrawFullScreen();
}

}  // namespace racer::engine
