#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/math/math.h"

// The thin layer over OpenGL ES 3.0 that the drawing parts of the engine share. Only their .cpp
// files include it, and <GLES3/gl3.h> beside it; nothing here exists without graphics.
namespace racer::engine {

// A compiled program; both sources without their version line. Throws with the compiler's text.
class Shader {
 public:
  Shader(std::string_view vertexSource, std::string_view fragmentSource);
  ~Shader();
  Shader(const Shader&) = delete;
  Shader& operator=(const Shader&) = delete;

  void Use() const;
  // Look it up once, when the shader is made.
  int GetUniform(const char* name) const;
  // Connects a uniform block with the buffer bound at that place.
  void ConnectBlock(const char* name, std::uint32_t place) const;
  static void Set(int uniform, int value);
  static void Set(int uniform, float value);
  static void Set(int uniform, Vector2 value);
  static void Set(int uniform, Vector3 value);
  static void Set(int uniform, Vector4 value);
  static void Set(int uniform, const Color& value);
  static void Set(int uniform, const Matrix4& value);
  static void Set(int uniform, std::span<const Matrix4> values);

 private:
  std::uint32_t program = 0;
};

// Describes one input of a vertex shader: `location` follows the order in the list.
struct VertexInput {
  int components;
  // UnsignedByte arrives as uint in the shader, the others as float.
  enum class Type { Float, UnsignedByte, UnsignedByteNormalized } type = Type::Float;
  std::size_t offset = 0;
};

// How often the card was told to draw since the last time: for benchmarks.
int TakeDrawCalls();

// Vertices and indices on the card, either kept or filled anew in each frame.
class VertexBuffer {
 public:
  VertexBuffer(std::span<const VertexInput> inputs, std::size_t stride);
  ~VertexBuffer();
  VertexBuffer(const VertexBuffer&) = delete;
  VertexBuffer& operator=(const VertexBuffer&) = delete;

  void Fill(std::span<const std::byte> vertices, std::span<const std::uint32_t> indices,
            bool isStatic);
  void Draw(std::size_t firstIndex, std::size_t count) const;  // triangles
  void DrawInstanced(std::size_t firstIndex, std::size_t count, int instances) const;
  std::uint32_t GetArray() const { return array; }

 private:
  std::uint32_t array = 0, vertexBuffer = 0, indexBuffer = 0;
};

}  // namespace racer::engine
