/*
 * Wraps OpenGL programs and vertex buffers. A Shader first tries the binary that an earlier run
 * has cached; if that fails, it compiles and links the sources and lets a worker write the new
 * binary. A VertexBuffer describes its layout once in a vertex array, which Fill and the draw
 * methods then bind. The draw methods also share one counter, which TakeDrawCalls reads and
 * resets.
 */
#include "engine/render/shader.h"

#include <GLES3/gl3.h>

#include "engine/data/encoding.h"
#include "engine/data/files.h"
#include "engine/host/device.h"
#include "engine/task/worker.h"

namespace racer::engine {
namespace {

// Returns the compiler's or linker's log, through the matching pair of OpenGL functions.
template <class GetValue, class GetLog>
std::string ReadLog(GLuint name, GetValue getValue, GetLog getLog) {
  // The length includes the closing zero, so the string has room for it.
  GLint length = 0;
  getValue(name, GL_INFO_LOG_LENGTH, &length);
  std::string log(static_cast<std::size_t>(std::max(length, 1)), '\0');
  getLog(name, length, nullptr, log.data());
  return log;
}

GLuint Compile(GLenum kind, std::string_view source) {
  // The version must be the first line of a shader, so the sources passed in must not have one of
  // their own.
  const std::string whole =
      "#version 300 es\nprecision highp float;\nprecision highp int;\n" + std::string(source);
  const char* text = whole.c_str();
  const GLuint shader = glCreateShader(kind);
  glShaderSource(shader, 1, &text, nullptr);
  glCompileShader(shader);
  GLint compiled = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &compiled);
  // The caller owns the shader and must delete it.
  if (compiled) return shader;
  const std::string log = ReadLog(shader, glGetShaderiv, glGetShaderInfoLog);
  glDeleteShader(shader);
  throw std::runtime_error("shader does not compile: " + log);
}

bool IsLinked(GLuint program) {
  GLint linked = 0;
  glGetProgramiv(program, GL_LINK_STATUS, &linked);
  return linked != 0;
}

// Returns the file in which the driver's binary of a program is cached, named by sources and
// driver. Without the cache, compiling shaders causes the longest frames at startup.
std::filesystem::path GetCacheFile(std::string_view vertexSource, std::string_view fragmentSource) {
  // The driver's version is part of the name, so after an update of the driver the old binaries
  // are no longer found and the programs are compiled again.
  std::string origin = std::string(vertexSource) + '\n' + std::string(fragmentSource);
  for (const GLenum part : {GL_VENDOR, GL_RENDERER, GL_VERSION}) {
    const GLubyte* name = glGetString(part);
    origin.append("\n").append(name ? reinterpret_cast<const char*>(name) : "");
  }
  return Device::GetCacheFolder() / "shaders" / GetMd5(origin);
}

// Returns false if there is no such file, or the driver rejects it. The file has the number of the
// binary's format, then the binary.
bool LoadCachedProgram(GLuint program, const std::filesystem::path& file) {
  GLenum format = 0;
  const std::optional<std::string> kept = ReadFile(file);
  // A file that is no longer than the format number contains no binary, for example after an
  // incomplete write.
  if (!kept || kept->size() <= sizeof(format)) return false;
  std::memcpy(&format, kept->data(), sizeof(format));
  glProgramBinary(program, format, kept->data() + sizeof(format),
                  static_cast<GLsizei>(kept->size() - sizeof(format)));
  // An unknown format raises an OpenGL error. It is removed here, so that a later check does not
  // blame another call for it. The link status tells whether loading has worked.
  while (glGetError() != GL_NO_ERROR) {
  }
  return IsLinked(program);
}

void StoreProgram(GLuint program, const std::filesystem::path& file) {
  GLint size = 0;
  glGetProgramiv(program, GL_PROGRAM_BINARY_LENGTH, &size);
  if (size <= 0) return;  // the driver provides no binaries
  GLenum format = 0;
  // Leaves room for the format in front of the binary, in the layout that LoadCachedProgram
  // expects.
  std::string kept(sizeof(format) + static_cast<std::size_t>(size), '\0');
  glGetProgramBinary(program, size, nullptr, &format, kept.data() + sizeof(format));
  std::memcpy(kept.data(), &format, sizeof(format));
  // The task has its own copy of the path and the data, because it can run after this function has
  // returned. It makes no OpenGL calls.
  StartTask(OnWorker([file, kept = std::move(kept)] { WriteCacheFile(file, kept); }));
}

}  // namespace

Shader::Shader(std::string_view vertexSource, std::string_view fragmentSource)
    : program(glCreateProgram()) {
  const std::filesystem::path kept = GetCacheFile(vertexSource, fragmentSource);
  // If the binary is rejected, the same program object is linked from the sources below.
  if (LoadCachedProgram(program, kept)) return;
  const GLuint vertex = Compile(GL_VERTEX_SHADER, vertexSource);
  const GLuint fragment = Compile(GL_FRAGMENT_SHADER, fragmentSource);
  glAttachShader(program, vertex);
  glAttachShader(program, fragment);
  // Takes effect only at the next link, so it must come before glLinkProgram.
  glProgramParameteri(program, GL_PROGRAM_BINARY_RETRIEVABLE_HINT, GL_TRUE);
  glLinkProgram(program);
  // The shaders are still attached, so OpenGL keeps them until the program is deleted.
  glDeleteShader(vertex);
  glDeleteShader(fragment);
  if (IsLinked(program)) {
    StoreProgram(program, kept);
    return;
  }
  const std::string log = ReadLog(program, glGetProgramiv, glGetProgramInfoLog);
  // The destructor does not run if the constructor throws, so the program must be deleted here.
  glDeleteProgram(program);
  throw std::runtime_error("shader does not link: " + log);
}

Shader::~Shader() { glDeleteProgram(program); }

void Shader::Use() const { glUseProgram(program); }
int Shader::GetUniform(const char* name) const { return glGetUniformLocation(program, name); }
void Shader::ConnectBlock(const char* name, std::uint32_t place) const {
  // The place is the index that is passed to glBindBufferBase for the buffer. Unlike Set, this
  // names its program and needs no call of Use.
  glUniformBlockBinding(program, glGetUniformBlockIndex(program, name), place);
}

// The Set functions change the program that is in use, so call Use first. OpenGL ignores the
// location -1, which GetUniform returns for a name that the linked program does not use.
void Shader::Set(int uniform, int value) { glUniform1i(uniform, value); }
void Shader::Set(int uniform, float value) { glUniform1f(uniform, value); }
void Shader::Set(int uniform, Vector2 value) { glUniform2fv(uniform, 1, &value.x); }
void Shader::Set(int uniform, Vector3 value) { glUniform3fv(uniform, 1, &value.x); }
void Shader::Set(int uniform, Vector4 value) { glUniform4fv(uniform, 1, &value.x); }
void Shader::Set(int uniform, const Color& value) { glUniform4fv(uniform, 1, &value.r); }
void Shader::Set(int uniform, const Matrix4& value) {
  // GL_FALSE means no transposing, because glm stores matrices by columns, as OpenGL expects.
  glUniformMatrix4fv(uniform, 1, GL_FALSE, &value[0].x);
}
void Shader::Set(int uniform, std::span<const Matrix4> values) {
  // An empty span has no first element whose address could be taken below.
  if (values.empty()) return;
  glUniformMatrix4fv(uniform, static_cast<GLsizei>(values.size()), GL_FALSE, &values[0][0].x);
}

// The position of an input in the list is its location in the vertex shader, so both must have the
// same order.
VertexBuffer::VertexBuffer(std::span<const VertexInput> inputs, std::size_t stride) {
  glGenVertexArrays(1, &array);
  glGenBuffers(1, &vertexBuffer);
  glGenBuffers(1, &indexBuffer);
  glBindVertexArray(array);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
  // The vertex array remembers this binding. The vertex buffer is remembered by the attribute
  // calls below instead, so it must be bound before them.
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, indexBuffer);
  GLuint location = 0;
  for (const VertexInput& input : inputs) {
    const void* offset = reinterpret_cast<const void*>(input.offset);
    const GLsizei step = static_cast<GLsizei>(stride);
    glEnableVertexAttribArray(location);
    if (input.type == VertexInput::Type::UnsignedByte) {
      // Passes whole numbers to the shader, which must declare the input as an integer type.
      glVertexAttribIPointer(location, input.components, GL_UNSIGNED_BYTE, step, offset);
    } else {
      const bool isFloat = input.type == VertexInput::Type::Float;
      // Bytes are scaled to the range from 0 to 1, so 255 becomes 1.0, while floats are passed on
      // unchanged.
      glVertexAttribPointer(location, input.components, isFloat ? GL_FLOAT : GL_UNSIGNED_BYTE,
                            !isFloat, step, offset);
    }
    ++location;
  }
  // Otherwise a later binding of another index buffer would change this vertex array.
  glBindVertexArray(0);
}

VertexBuffer::~VertexBuffer() {
  glDeleteVertexArrays(1, &array);
  glDeleteBuffers(1, &vertexBuffer);
  glDeleteBuffers(1, &indexBuffer);
}

void VertexBuffer::Fill(std::span<const std::byte> vertices, std::span<const std::uint32_t> indices,
                        bool isStatic) {
  const GLenum use = isStatic ? GL_STATIC_DRAW : GL_STREAM_DRAW;
  // Also binds the index buffer, which the second glBufferData fills. The vertex buffer is not
  // part of this binding and needs a call of its own.
  glBindVertexArray(array);
  glBindBuffer(GL_ARRAY_BUFFER, vertexBuffer);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(vertices.size_bytes()), vertices.data(),
               use);
  glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(indices.size_bytes()),
               indices.data(), use);
}

namespace {
// Counts the calls of all vertex buffers together. It is a plain int, so drawing and TakeDrawCalls
// must happen on the same thread.
int drawCalls = 0;

const void* IndexOffset(std::size_t firstIndex) {
  // While an index buffer is bound, OpenGL takes this pointer as an offset in bytes. Index 6
  // becomes 24.
  return reinterpret_cast<const void*>(firstIndex * sizeof(std::uint32_t));
}
}  // namespace

// Returns the number of calls since the last time, so a second call right afterwards returns 0.
int TakeDrawCalls() { return std::exchange(drawCalls, 0); }

void VertexBuffer::Draw(std::size_t firstIndex, std::size_t count) const {
  ++drawCalls;
  glBindVertexArray(array);
  glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                 IndexOffset(firstIndex));
}

void VertexBuffer::DrawInstanced(std::size_t firstIndex, std::size_t count, int instances) const {
  // Counts as one call, whatever the number of instances.
  ++drawCalls;
  glBindVertexArray(array);
  glDrawElementsInstanced(GL_TRIANGLES, static_cast<GLsizei>(count), GL_UNSIGNED_INT,
                          IndexOffset(firstIndex), instances);
}

}  // namespace racer::engine
