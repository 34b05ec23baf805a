/*
 * Builds the framebuffers behind a texture that cameras draw into. Without smooth edges, or with
 * the tiled extension, drawing goes straight into the texture's own framebuffer. Otherwise it goes
 * into a second, multisampled framebuffer, which Finish resolves into the texture. The order for
 * each image is GetFramebuffer, drawing, Finish.
 */
#include "engine/render/render_texture.h"

#include <EGL/egl.h>
#include <GLES3/gl3.h>

namespace racer::engine {
namespace {

constexpr int EdgeSamples = 4;

GLuint AttachBuffer(GLenum place, GLenum format, int samples, int width, int height) {
  GLuint buffer = 0;
  glGenRenderbuffers(1, &buffer);
  glBindRenderbuffer(GL_RENDERBUFFER, buffer);
  glRenderbufferStorageMultisample(GL_RENDERBUFFER, samples, format, width, height);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
  return buffer;
}

// The extension with which many mobile GPUs smooth edges in on-chip memory, so that the samples are
// never written to main memory.
struct TiledMultisampling {
  using Attach = void (*)(GLenum, GLenum, GLenum, GLuint, GLint, GLsizei);
  using Store = void (*)(GLenum, GLsizei, GLenum, GLsizei, GLsizei);

  TiledMultisampling() {
    const auto* known = reinterpret_cast<const char*>(glGetString(GL_EXTENSIONS));
    // Both pointers stay null without the extension. The object then converts to false, and
    // AddBuffers takes the ordinary path.
    if (!known || !std::strstr(known, "GL_EXT_multisampled_render_to_texture")) return;
    attach = reinterpret_cast<Attach>(eglGetProcAddress("glFramebufferTexture2DMultisampleEXT"));
    store = reinterpret_cast<Store>(eglGetProcAddress("glRenderbufferStorageMultisampleEXT"));
  }
  explicit operator bool() const { return attach && store; }

  Attach attach = nullptr;
  Store store = nullptr;
};
// Looks the functions up at the first call, which needs a current OpenGL context, and keeps them
// from then on.
const TiledMultisampling& GetTileSamples() {
  static const TiledMultisampling samples;
  return samples;
}

// Discards buffers, which saves the GPU from writing them to memory.
void Drop(GLuint framebuffer, std::initializer_list<GLenum> parts) {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, framebuffer);
  glInvalidateFramebuffer(GL_READ_FRAMEBUFFER, static_cast<GLsizei>(parts.size()), parts.begin());
}

}  // namespace

RenderTexture::RenderTexture(int width, int height, bool hasSmoothEdges)
    : Texture(width, height, PixelFormat::CameraRgba8, TextureFilter::Linear),
      hasSmoothEdges(hasSmoothEdges) {
  if (!handle) return;
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, handle, 0);
  // The storage above has undefined content until this clear makes it transparent.
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

std::uint32_t RenderTexture::GetFramebuffer() {
  // The depth buffer also marks whether AddBuffers has run, since both of its paths create one.
  if (handle && !depthBuffer) AddBuffers();
  return smoothFramebuffer ? smoothFramebuffer : framebuffer;
}

void RenderTexture::AddBuffers() {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  if (const TiledMultisampling& tiles = GetTileSamples(); hasSmoothEdges && tiles) {
    // Replaces the plain attachment from the constructor. The driver resolves the samples into the
    // texture itself, so smoothFramebuffer stays 0 and Finish has nothing to copy.
    tiles.attach(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, handle, 0, EdgeSamples);
    glGenRenderbuffers(1, &depthBuffer);
    glBindRenderbuffer(GL_RENDERBUFFER, depthBuffer);
    tiles.store(GL_RENDERBUFFER, EdgeSamples, GL_DEPTH24_STENCIL8, width, height);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER,
                              depthBuffer);
    return;
  }
  if (hasSmoothEdges) {
    glGenFramebuffers(1, &smoothFramebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, smoothFramebuffer);
    smoothColorBuffer = AttachBuffer(GL_COLOR_ATTACHMENT0, GL_RGBA8, EdgeSamples, width, height);
  }
  // Goes to the framebuffer that is bound at this point, the smooth one if there is one. Its
  // number of samples must equal that of the color buffer, or the framebuffer is incomplete.
  depthBuffer = AttachBuffer(GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8,
                             hasSmoothEdges ? EdgeSamples : 0, width, height);
}

RenderTexture& RenderTexture::Create(int width, int height, bool hasSmoothEdges) {
  return *new RenderTexture(width, height, hasSmoothEdges);
}

RenderTexture::~RenderTexture() {
  if (!handle) return;
  // OpenGL ignores the name 0 here, so buffers that were never created need no check.
  glDeleteFramebuffers(1, &framebuffer);
  glDeleteFramebuffers(1, &smoothFramebuffer);
  glDeleteRenderbuffers(1, &depthBuffer);
  glDeleteRenderbuffers(1, &smoothColorBuffer);
}

void RenderTexture::Finish(bool endsPicture) const {
  if (!smoothFramebuffer) {
    if (depthBuffer) Drop(framebuffer, {GL_DEPTH_STENCIL_ATTACHMENT});
    return;
  }
  glBindFramebuffer(GL_READ_FRAMEBUFFER, smoothFramebuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
  // The scissor test would also clip the copy.
  glDisable(GL_SCISSOR_TEST);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
  if (endsPicture) {
    Drop(smoothFramebuffer, {GL_COLOR_ATTACHMENT0, GL_DEPTH_STENCIL_ATTACHMENT});
  } else {
    // Keeps the samples of the colors, because the next drawing may continue on them without a
    // clear.
    Drop(smoothFramebuffer, {GL_DEPTH_STENCIL_ATTACHMENT});
  }
}

}  // namespace racer::engine
