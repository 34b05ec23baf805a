#pragma once

#include <cstdint>
#include <span>
#include <string>
#include <string_view>

#include "engine/math/math.h"

// A thin layer over OpenGL ES 3.0, shared by the engine's drawing code. Nothing here works without
// graphics.
namespace racer::engine {

// A compiled shader program. Pass both sources without the #version line. If they do not compile,
// the constructor throws an exception with the compiler's message.
class Shader {
 public:
  Shader(std::string_view vertexSource, std::string_view fragmentSource);
  ~Shader();
  Shader(const Shader&) = delete;
  Shader& operator=(const Shader&) = delete;

  void Use() const;
  // Returns the location of a uniform, for Set. Call it only once, when the shader is created.
  int GetUniform(const char* name) const;
  // Connects a uniform block to the buffer at that binding point.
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

// One input of a vertex shader. Its `location` is its index in the list.
struct VertexInput {
  int components;
  // The shader receives UnsignedByte as uint, and the other types as float.
  enum class Type { Float, UnsignedByte, UnsignedByteNormalized } type = Type::Float;
  std::size_t offset = 0;
};

// Returns the number of draw calls since this function was last called, for benchmarks.
int TakeDrawCalls();

// Vertices and indices in GPU memory, either static or filled again in each frame.
class VertexBuffer {
 public:
  VertexBuffer(std::span<const VertexInput> inputs, std::size_t stride);
  ~VertexBuffer();
  VertexBuffer(const VertexBuffer&) = delete;
  VertexBuffer& operator=(const VertexBuffer&) = delete;

  void Fill(std::span<const std::byte> vertices, std::span<const std::uint32_t> indices,
            bool isStatic);
  void Draw(std::size_t firstIndex, std::size_t count) const;  // draws triangles
  void DrawInstanced(std::size_t firstIndex, std::size_t count, int instances) const;
  std::uint32_t GetArray() const { return array; }

 private:
  std::uint32_t array = 0, vertexBuffer = 0, indexBuffer = 0;
};

}  // namespace racer::engine
