/*
 * Assembles the GLSL sources of the shaders that draw meshes, one for their colors and one for
 * their depth alone, and feeds the color shader its uniforms. Both kinds start from the same frame
 * block and vertex functions, so a mesh lands at the same world position in the shadow map as in
 * the image. Matrices and lights arrive through uniform buffers at fixed binding points, while the
 * values of a surface are plain uniforms. Setting those acts on the program in use, so Use has to
 * come before SetSurface, and SetSurface before the draw call.
 */
#include "engine/render/surface_shader.h"

#include <GLES3/gl3.h>

#include "engine/render/color_space.h"

namespace racer::engine {
namespace {

// The members are those of FrameData, which says what the w components contain.
constexpr const char* FrameBlock = R"(
precision highp sampler2DShadow;
const int SPOTS = 2;
layout(std140) uniform Frame {
  mat4 viewProjection;
  mat4 shadowMatrix;
  vec4 eye, forward, lightDirection, lightColor, skyLight, groundLight, fogColor, fogRange;
  vec4 spotPosition[SPOTS], spotDirection[SPOTS], spotColor[SPOTS];
};
)";

// The inputs of a vertex, and functions that transform it to world space. row0, row1 and row2 are
// its matrix: that of a bone if the mesh is skinned, otherwise that of the instance.
constexpr const char* VertexInputs = R"(
layout(location = 0) in vec3 position;
layout(location = 1) in vec3 normal;
layout(location = 2) in vec2 coordinate;
layout(location = 3) in vec4 color;
layout(location = 4) in float glow;
#ifdef SKINNED
layout(location = 5) in uint joint;
layout(std140) uniform Bones { vec4 bones[120]; };
#define row0 bones[int(joint) * 3]
#define row1 bones[int(joint) * 3 + 1]
#define row2 bones[int(joint) * 3 + 2]
#else
layout(location = 6) in vec4 row0;
layout(location = 7) in vec4 row1;
layout(location = 8) in vec4 row2;
#endif
vec3 ToWorld() {
  vec4 p = vec4(position, 1.0);
  return vec3(dot(row0, p), dot(row1, p), dot(row2, p));
}
// Also correct if the scale is negative, or differs by axis.
vec3 NormalToWorld() {
  vec3 a = row0.xyz, b = row1.xyz, c = row2.xyz;
  vec3 bc = cross(b, c);
  return vec3(dot(bc, normal), dot(cross(c, a), normal), dot(cross(a, b), normal)) *
         sign(dot(a, bc));
}
)";

// Turns vertex colors from sRGB into linear values before they are interpolated, because the
// fragment shader multiplies and adds light linearly: a channel of 0.5 becomes about 0.214. The
// world normal leaves here without unit length, so the fragment shader has to normalize it. In
// textureTransform, xy is the scale and zw the offset: with scale 2 and offset 0.5, the coordinate
// 0.25 becomes 1.
constexpr const char* SurfaceVertex = R"(
uniform vec4 textureTransform;
out vec3 worldPosition;
out vec3 worldNormal;
out vec2 textureCoordinate;
out vec4 vertexColor;
out float vertexGlow;
vec3 ToLinear(vec3 c) {
  return mix(c / 12.92, pow((c + 0.055) / 1.055, vec3(2.4)), step(0.04045, c));
}
void main() {
  worldPosition = ToWorld();
  worldNormal = NormalToWorld();
  textureCoordinate = coordinate * textureTransform.xy + textureTransform.zw;
  vertexColor = vec4(ToLinear(color.rgb), color.a);
  vertexGlow = glow;
  gl_Position = viewProjection * vec4(worldPosition, 1.0);
}
)";

// Lights and fogs in linear space, and converts to sRGB only after clamping. Greyscale and
// whiteness come last and work on the sRGB values, and alpha passes through unchanged. Unlit
// surfaces skip both light and fog. Softness lets light reach past the edge of the lit side: with
// 0.5, a dot product of -0.25 still gives 0.25 / 1.5, about 0.17. The shadow map is read only
// where the surface faces the light. Shadows fade out over the last fifth of their range, so from
// 48 to 60 meters if fogRange.z is 60.
constexpr const char* SurfaceFragment = R"(
// The members of Surface.
uniform vec4 surfaceColor;  // linear
uniform vec4 look;          // glow, greyscale, whiteness, softness
uniform vec4 shine;         // rim, highlight, isLit, whether there is a texture
uniform sampler2D surfaceTexture;
uniform sampler2DShadow shadowMap;
in vec3 worldPosition;
in vec3 worldNormal;
in vec2 textureCoordinate;
in vec4 vertexColor;
in float vertexGlow;
out vec4 result;

vec3 ToLinear(vec3 c) {
  return mix(c / 12.92, pow((c + 0.055) / 1.055, vec3(2.4)), step(0.04045, c));
}
vec3 ToSrgb(vec3 c) {
  return mix(c * 12.92, 1.055 * pow(c, vec3(1.0 / 2.4)) - 0.055, step(0.0031308, c));
}

// Returns 1 in the light and a smaller factor in the shadow.
float GetShadowFactor(vec3 normal, float eyeDistance) {
  if (lightDirection.w <= 0.0 || eyeDistance > fogRange.z) return 1.0;
  // Tests a point slightly above the surface, so that the surface casts no shadow on itself.
  vec3 raised = worldPosition + normal * lightColor.w * 3.0;
  vec3 p = (shadowMatrix * vec4(raised, 1.0)).xyz;
  if (any(lessThan(p, vec3(0.0))) || any(greaterThan(p, vec3(1.0)))) return 1.0;
  // Averages four points, each one texel away on both axes, to blur the edge of the shadow.
  vec2 side = vec2(fogRange.w, -fogRange.w);
  float light = 0.25 * (texture(shadowMap, p + vec3(side.xx, 0.0)) +
                        texture(shadowMap, p + vec3(side.xy, 0.0)) +
                        texture(shadowMap, p + vec3(side.yx, 0.0)) +
                        texture(shadowMap, p + vec3(side.yy, 0.0)));
  float fade = smoothstep(fogRange.z * 0.8, fogRange.z, eyeDistance);
  return 1.0 - lightDirection.w * (1.0 - light) * (1.0 - fade);
}

vec3 SpotLight(int i, vec3 normal) {
  vec3 toSpot = spotPosition[i].xyz - worldPosition;
  float spotDistance = length(toSpot);
  vec3 direction = toSpot / max(spotDistance, 0.001);
  float cone = smoothstep(spotDirection[i].w, mix(spotDirection[i].w, 1.0, 0.4),
                          dot(direction, spotDirection[i].xyz));
  float falloff = clamp(1.0 - spotDistance * spotPosition[i].w, 0.0, 1.0);
  return spotColor[i].rgb * cone * falloff * falloff * max(0.0, dot(normal, direction));
}

vec3 Shade(vec3 color, vec3 normal, vec3 toEye, float eyeDistance) {
  float up = normal.y * 0.5 + 0.5;
  float facing = max(0.0, (dot(normal, lightDirection.xyz) + look.w) / (1.0 + look.w));
  vec3 light = mix(groundLight.rgb, skyLight.rgb, up);
  if (facing > 0.0) light += lightColor.rgb * facing * GetShadowFactor(normal, eyeDistance);
  for (int i = 0; i < SPOTS; ++i) {
    if (spotPosition[i].w > 0.0) light += SpotLight(i, normal);
  }
  vec3 shaded = color * light;
#ifdef HIGH_QUALITY
  if (shine.x > 0.0) {
    float edge = 1.0 - max(0.0, dot(normal, toEye));
    shaded += shine.x * edge * edge * edge * (0.35 + 0.65 * up) * (0.6 * color + 0.12);
  }
  if (shine.y > 0.0) {
    float highlight = max(0.0, dot(normal, normalize(lightDirection.xyz + toEye)));
    shaded += shine.y * pow(highlight, 60.0);
  }
#endif
  return shaded;
}

void main() {
  vec4 color = surfaceColor * vertexColor;
  if (shine.w > 0.0) {
    vec4 texel = texture(surfaceTexture, textureCoordinate);
    color *= vec4(ToLinear(texel.rgb), texel.a);
  }
  vec3 shown = color.rgb;
  if (shine.z > 0.0) {
    vec3 toCamera = eye.xyz - worldPosition;
    float eyeDistance = length(toCamera);
    vec3 toEye = eye.w > 0.0 ? -forward.xyz : toCamera / eyeDistance;
    shown = Shade(color.rgb, normalize(worldNormal), toEye, eyeDistance);
    shown += 0.8 * max(vertexGlow, look.x) * color.rgb;
    float fog = clamp((eyeDistance - fogRange.x) * fogRange.y, 0.0, 1.0);
    shown = mix(shown, fogColor.rgb, fogColor.w * fog);
  }
  shown = ToSrgb(clamp(shown, 0.0, 1.0));
  shown = mix(shown, vec3(dot(shown, vec3(0.299, 0.587, 0.114))), look.y);
  result = vec4(mix(shown, vec3(1.0), look.z), color.a);
}
)";

// The definitions have to stand before the code that tests them, so they come first in both
// stages. Both stages also get the same Frame block, because a program links only if their
// declarations of it match.
std::string MakeDefinitions(bool isSkinned, bool isHighQuality) {
  // Starts with a std::string because + cannot join two character pointers.
  return std::string(isSkinned ? "#define SKINNED\n" : "") +
         (isHighQuality ? "#define HIGH_QUALITY\n" : "") + FrameBlock;
}

}  // namespace

// The shader member is declared before the locations, so it is compiled by the time they are
// looked up. If compiling throws, no object comes into being.
SurfaceShader::SurfaceShader(bool isSkinned, bool isHighQuality)
    : shader(MakeDefinitions(isSkinned, isHighQuality) + VertexInputs + SurfaceVertex,
             MakeDefinitions(isSkinned, isHighQuality) + SurfaceFragment),
      color(shader.GetUniform("surfaceColor")),
      look(shader.GetUniform("look")),
      shine(shader.GetUniform("shine")),
      texture(shader.GetUniform("surfaceTexture")),
      textureTransform(shader.GetUniform("textureTransform")) {
  // The values of Block are the binding points: Frame is 0 and Bones is 1. The buffers have to be
  // bound at the same numbers.
  shader.ConnectBlock("Frame", Frame);
  // Only the skinned variant declares this block.
  if (isSkinned) shader.ConnectBlock("Bones", Bones);
  // The samplers below are set on the program in use. They belong to the program and keep their
  // values, so setting them once is enough.
  shader.Use();
  Shader::Set(texture, 0);
  // The shadow map has to be bound to unit 1. The two samplers differ in type, and OpenGL refuses
  // to draw if such samplers share a unit, which they would if both kept their initial value 0.
  Shader::Set(shader.GetUniform("shadowMap"), 1);
}

// Passes a surface to the program in use, packed into the vectors that the fragment shader takes
// apart again. The order of the components has to match the comments on its uniforms.
void SurfaceShader::SetSurface(const Surface& s) const {
  const std::uint32_t surfaceTexture = s.texture ? s.texture->GetHandle() : 0;
  // Alpha is a coverage, not an encoded color, so it is not converted.
  Shader::Set(color, Vector4(ToLinear(s.color), s.color.a));
  Shader::Set(look, Vector4(s.glow, s.greyscale, s.whiteness, s.softness));
  // The last component is 1 with a texture and 0 without. The shader samples only if it is above
  // 0.
  Shader::Set(shine, Vector4(s.rim, s.highlight, s.isLit, surfaceTexture != 0));
  Shader::Set(textureTransform, Vector4(s.textureScale, s.textureOffset));
  // A texture bound earlier can stay bound here, because the shader does not read it.
  if (!surfaceTexture) return;
  glActiveTexture(GL_TEXTURE0);
  glBindTexture(GL_TEXTURE_2D, surfaceTexture);
}

// Reuses ToWorld, so skinned and instanced meshes are placed just as in the color shader. The
// shadow matrix yields 0 to 1, as the lookup in GetShadowFactor needs it, but clip space runs from
// -1 to 1. Hence the step * 2 - 1, which turns 0.25 into -0.5. The fragment shader is empty
// because the GPU writes the depth by itself.
std::unique_ptr<Shader> MakeDepthShader(bool isSkinned) {
  auto shader = std::make_unique<Shader>(
      MakeDefinitions(isSkinned, false) + VertexInputs +
          "void main() {\n"
          "  gl_Position = vec4((shadowMatrix * vec4(ToWorld(), 1.0)).xyz * 2.0 - 1.0, 1.0);\n"
          "}\n",
      "void main() {}");
  // With the same binding points as SurfaceShader, the buffers bound for one serve the other too.
  shader->ConnectBlock("Frame", SurfaceShader::Frame);
  if (isSkinned) shader->ConnectBlock("Bones", SurfaceShader::Bones);
  return shader;
}

}  // namespace racer::engine
