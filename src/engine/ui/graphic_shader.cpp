/*
 * Holds the GLSL sources for the interface's quads and compiles them on demand into one shader for
 * all kinds or a smaller one per kind and mask state. ForAll and ForOne look in a shared table and
 * build a missing entry; Use then makes the program current and sets the matrices for the next
 * draw calls. Building, using and releasing shaders all need a current OpenGL context. The two
 * sources rely on the vertex layout of GraphicVertex and on the numeric order of GraphicKind.
 */
#include "engine/ui/graphic_shader.h"

#include <GLES3/gl3.h>

#include <memory>

namespace racer::engine {
namespace {

// `point` keeps the position from before `toClip`, because masks are tested in canvas space. The
// gain brightens in steps of 1/64, so 0 leaves the color alone and 64 doubles it. `form`, `effect`
// and `code` are flat: they must not be interpolated, so the corners of a quad should agree on
// them.
constexpr const char* VertexSource = R"(
uniform mat4 toClip;
// The members of GraphicVertex. codes: kind, texture, mask, gain. effects: greyscale, whiteness,
// additive, and the lip of a box.
layout(location = 0) in vec3 position;
layout(location = 1) in vec2 coordinate;
layout(location = 2) in vec4 shape;
layout(location = 3) in vec4 color;
layout(location = 4) in uvec4 codes;
layout(location = 5) in vec4 effects;
out vec2 place, point;
out vec4 tone;
flat out vec4 form, effect;
flat out uvec4 code;
void main() {
  place = coordinate;
  point = position.xy;
  tone = vec4(color.rgb * (1.0 + float(codes.w) / 64.0), color.a);
  form = shape;
  effect = effects;
  code = codes;
  gl_Position = toClip * vec4(position, 1.0);
}
)";

// Shapes become signed distances, negative inside, and GetCoverage turns these into soft edges one
// pixel wide. With half size (10, 5) and radius 2, the point (10, 0) gives `beyond` = (2, -3) and
// a distance of 2 - 2 = 0, on the edge. A glyph's edge lies at alpha 0.75, where 0.75 * 12 - 9 =
// 0; growth shifts it outward. Mask numbers are indices plus 1, so 0 ends the walk through the
// parents. The result is premultiplied, and `additive` lowers only the written alpha. The size of
// `masks` must match MaxMasks.
constexpr const char* FragmentSource = R"(
// The values of GraphicKind, except for Picture, which is 0.
const uint CameraPicture = 1u, Glyph = 2u, Box = 3u, Shadow = 4u, Plain = 5u;
uniform sampler2D texture0, texture1, texture2, texture3, texture4, texture5, texture6, texture7;
uniform mat4 masks[24];
in vec2 place, point;  // coordinate and position of the vertex
in vec4 tone;          // color of the vertex
flat in vec4 form, effect;
flat in uvec4 code;
out vec4 result;

vec4 Sample(uint number) {
#ifdef ONE_KIND
  return texture(texture0, place);
#endif
  switch (number) {
    case 0u: return texture(texture0, place);
    case 1u: return texture(texture1, place);
    case 2u: return texture(texture2, place);
    case 3u: return texture(texture3, place);
    case 4u: return texture(texture4, place);
    case 5u: return texture(texture5, place);
    case 6u: return texture(texture6, place);
    default: return texture(texture7, place);
  }
}

// Returns the distance from the edge of a rounded box around the origin. It is negative inside.
float GetDistance(vec2 at, vec2 halfSize, float radius) {
  vec2 beyond = abs(at) - halfSize + radius;
  return min(max(beyond.x, beyond.y), 0.0) + length(max(beyond, 0.0)) - radius;
}

// Returns the share of the pixel that is inside an edge at this distance. `inset` moves the edge
// inward, in pixels.
float GetCoverage(float outside, float inset) {
  float pixel = length(vec2(dFdx(outside), dFdy(outside)));
  return clamp(0.5 - inset - outside / max(pixel, 0.00001), 0.0, 1.0);
}
float GetCoverage(float outside) { return GetCoverage(outside, 0.0); }

// Approximates the error function, from which the integral of a Gaussian follows.
vec2 ErrorFunction(vec2 x) {
  vec2 side = sign(x), a = abs(x);
  a = 1.0 + (0.278393 + (0.230389 + 0.078108 * (a * a)) * a) * a;
  a *= a;
  return side - side / (a * a);
}

// Returns the opacity of a rounded box after a Gaussian blur. Integrates exactly over x, and in
// five steps over y.
float BlurBox(vec2 at, vec2 halfSize, float radius, float deviation) {
  float low = at.y - halfSize.y, high = at.y + halfSize.y;
  float start = clamp(-3.0 * deviation, low, high), end = clamp(3.0 * deviation, low, high);
  float step = (end - start) / 5.0, y = start + step * 0.5, sum = 0.0;
  for (int i = 0; i < 5; ++i) {
    float inCorner = min(halfSize.y - radius - abs(at.y - y), 0.0);
    float reach = halfSize.x - radius + sqrt(max(0.0, radius * radius - inCorner * inCorner));
    vec2 sides = ErrorFunction((at.x + vec2(-reach, reach)) * (0.70710678 / deviation));
    sum += (sides.y - sides.x) * 0.5 * exp(-y * y / (2.0 * deviation * deviation)) * step;
    y += step;
  }
  return sum * 0.39894228 / deviation;
}

// Returns the share of the pixel that is inside all masks. Each mask refers to the next outer one.
float GetMaskCoverage() {
  float coverage = 1.0;
  for (uint number = code.z; number > 0u;) {
    mat4 mask = masks[number - 1u];
    vec2 at = vec2(dot(mask[0].xyz, vec3(point, 1.0)), dot(mask[1].xyz, vec3(point, 1.0)));
    coverage *= GetCoverage(GetDistance(at, vec2(mask[0].w, mask[1].w), mask[2].x));
    number = uint(mask[2].y);
  }
  return coverage;
}

void main() {
#ifdef ONE_KIND
  const uint kind = ONE_KIND;
  const bool isMasked = IS_MASKED;
#else
  uint kind = code.x;
  bool isMasked = code.z > 0u;
#endif
  vec4 color = tone;
  if (kind == Box) {
    float outside = GetDistance(place, form.xy, form.z);
    if (form.w > 0.0) outside = max(outside, -outside - form.w);
    color.a *= GetCoverage(outside);
    float border = float(code.y) / EdgeSteps, lip = effect.w * 255.0 / EdgeSteps;
    if (border + lip > 0.0) {
      // The edge extends one pixel under the face, so that there is no gap between them.
      vec2 halfHole = form.xy - border - vec2(0.0, lip * 0.5);
      vec2 at = place - vec2(0.0, lip * 0.5);
      color.a *= 1.0 - GetCoverage(GetDistance(at, halfHole, max(form.z - border, 0.0)), 1.0);
    }
  } else if (kind == Shadow) {
    float fall = float(code.y) / FallSteps - HighestShadow;
    color.a *= 1.0 - GetCoverage(GetDistance(place - vec2(0.0, fall), form.xy, form.z), 1.0);
    if (color.a > 0.0) color.a *= BlurBox(place, form.xy, form.z, form.w);
  } else if (kind != Plain) {
    vec4 texel = Sample(code.y);
    if (kind == Glyph) {
      // The texture contains distances from the glyph's edge, in pixels of the texture.
      vec2 scale = fwidth(place) * form.zw;
      float pixel = max(0.5 * (scale.x + scale.y), 0.00001);
      float inside = texel.a * 12.0 - 9.0 + form.x;
      color.a *= clamp(0.5 + inside / max(pixel, 2.0 * form.y), 0.0, 1.0);
    } else {
      if (kind == CameraPicture && texel.a > 0.0) texel.rgb /= texel.a;
      color *= texel;
    }
  }
  if (isMasked) color.a *= GetMaskCoverage();
  color.rgb = mix(color.rgb, vec3(dot(color.rgb, vec3(0.299, 0.587, 0.114))), effect.x);
  color.rgb = mix(color.rgb, vec3(1.0), effect.y);
  result = vec4(color.rgb * color.a, color.a * (1.0 - effect.z));
}
)";

// Two shaders for each kind, without and with masks, and a last shader for all kinds.
constexpr std::size_t KindCount = static_cast<std::size_t>(GraphicKind::Plain) + 1;
using Shaders = std::array<std::unique_ptr<const GraphicShader>, KindCount * 2 + 1>;

// The slot of a kind is its number times 2, plus 1 with masks: a masked Box is at 3 * 2 + 1 = 7.
// The six kinds fill slots 0 to 11, and slot 12 is the shader for all kinds. Slots stay null until
// first requested.
Shaders& MadeShaders() {
  static Shaders shaders;
  return shaders;
}

// Looks for the names of Mesa's software renderers. Needs a current context, since glGetString
// returns null without one and a string_view cannot be made from null.
bool HasGraphicsCard() {
  const std::string_view renderer = reinterpret_cast<const char*>(glGetString(GL_RENDERER));
  return renderer.find("llvmpipe") == renderer.npos && renderer.find("softpipe") == renderer.npos;
}

// The renderer is asked once, on the first call, and the answer is kept. This also happens when
// the first call comes from SetDrawsKindsSeparately, which then overwrites the answer.
bool& IsApart() {
  static bool isApart = !HasGraphicsCard();
  return isApart;
}

}  // namespace

// The constants and the settings go in front of the fragment source, since its code uses both. The
// added `.0` makes the constants float literals, because GLSL ES does not convert integers
// implicitly. `shader` has to be the first member, as the uniform places are looked up in it.
GraphicShader::GraphicShader(const std::string& settings)
    : shader(VertexSource, fmt::format("const float EdgeSteps = {}.0, FallSteps = {}.0, "
                                       "HighestShadow = {}.0;\n{}",
                                       EdgeSteps, FallSteps, HighestShadow, settings) +
                               FragmentSource),
      toClipPlace(shader.GetUniform("toClip")),
      masksPlace(shader.GetUniform("masks")),
      texturePlace(shader.GetUniform("texture0")) {
  // Setting a uniform affects the program in use, so this must come before the loop.
  shader.Use();
  // Ties sampler i to texture unit i. A program keeps its uniform values, so Use does not need to
  // repeat this.
  for (int i = 0; i < MaxTextures; ++i) {
    Shader::Set(shader.GetUniform(fmt::format("texture{}", i).c_str()), i);
  }
}

bool GraphicShader::DrawsKindsSeparately() { return IsApart(); }
void GraphicShader::SetDrawsKindsSeparately(bool value) { IsApart() = value; }

const GraphicShader& GraphicShader::ForAll() {
  auto& shader = MadeShaders().back();
  // The constructor is private, so std::make_unique could not call it.
  if (!shader) shader.reset(new GraphicShader(""));
  return *shader;
}

// The returned reference is valid until Release. Callers must pass the true mask state: the shader
// for unmasked quads ignores the mask number in the vertices.
const GraphicShader& GraphicShader::ForOne(GraphicKind kind, bool isMasked) {
  const std::size_t number = static_cast<std::size_t>(kind);
  auto& shader = MadeShaders()[number * 2 + isMasked];
  if (!shader) {
    // For a masked Box this defines ONE_KIND as 3u and IS_MASKED as true, since fmt prints a bool
    // as a word that GLSL understands. Both become constants in the shader, which lets the
    // compiler drop the branches of other kinds.
    shader.reset(new GraphicShader(
        fmt::format("#define ONE_KIND {}u\n#define IS_MASKED {}\n", number, isMasked)));
  }
  return *shader;
}

// Replacing the table destroys its shaders, so references from ForAll and ForOne dangle
// afterwards. A later request compiles a new shader.
void GraphicShader::Release() { MadeShaders() = {}; }

// Call this before UseTexture, which sets a uniform of whichever program is current. `masks`
// should hold at most MaxMasks matrices, the size of the array in the shader.
void GraphicShader::Use(const Matrix4& toClip, std::span<const Matrix4> masks) const {
  shader.Use();
  Shader::Set(toClipPlace, toClip);
  Shader::Set(masksPlace, masks);
}

}  // namespace racer::engine
