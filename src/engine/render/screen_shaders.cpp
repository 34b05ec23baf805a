#include "engine/render/screen_shaders.h"

#include <GLES3/gl3.h>

#include "engine/render/camera.h"
#include "engine/render/light.h"

namespace racer::engine {
namespace {

// A single triangle that covers the whole viewport.
constexpr const char* WholePicture = R"(
out vec2 place;
void main() {
  place = vec2(gl_VertexID & 1, gl_VertexID >> 1) * 2.0;
  gl_Position = vec4(place * 2.0 - 1.0, 1.0, 1.0);
}
)";

void DrawWholePicture() {
  glBindVertexArray(0);
  glDrawArrays(GL_TRIANGLES, 0, 3);
}

}  // namespace

CopyShader::CopyShader()
    : shader(WholePicture, R"(
uniform sampler2D picture;
in vec2 place;
out vec4 result;
void main() { result = texture(picture, place); }
)") {}

void CopyShader::Draw(std::uint32_t texture) const {
  shader.Use();
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, texture);
  DrawWholePicture();
}

SkyShader::SkyShader()
    : shader(WholePicture, R"(
uniform vec3 corner, across, upwards;  // where the picture's lower left corner and its edges look
uniform vec4 skyTop, skyMiddle, skyBottom;
in vec2 place;
out vec4 result;
void main() {
  float height = normalize(corner + across * place.x + upwards * place.y).y;
  result = height < 0.08 ? mix(skyBottom, skyMiddle, max(height, 0.0) / 0.08)
                         : mix(skyMiddle, skyTop, min((height - 0.08) / 0.2, 1.0));
}
)"),
      corner(shader.GetUniform("corner")),
      across(shader.GetUniform("across")),
      upwards(shader.GetUniform("upwards")),
      top(shader.GetUniform("skyTop")),
      middle(shader.GetUniform("skyMiddle")),
      bottom(shader.GetUniform("skyBottom")) {}

void SkyShader::Draw(const Camera& camera, const Atmosphere& air) const {
  const Vector2 size = camera.GetPixelSize();
  const Vector3 lowerLeft = camera.ScreenToWorld({0, 0, 1});
  shader.Use();
  Shader::Set(corner, lowerLeft - camera.GetTransform().GetPosition());
  Shader::Set(across, camera.ScreenToWorld({size.x, 0, 1}) - lowerLeft);
  Shader::Set(upwards, camera.ScreenToWorld({0, size.y, 1}) - lowerLeft);
  Shader::Set(top, air.skyTop);
  Shader::Set(middle, air.skyMiddle);
  Shader::Set(bottom, air.skyBottom);
  DrawWholePicture();
}

}  // namespace racer::engine
