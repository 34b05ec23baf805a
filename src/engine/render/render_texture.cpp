#include "engine/render/render_texture.h"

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

}  // namespace

RenderTexture::RenderTexture(int width, int height, bool hasSmoothEdges)
    : Texture(width, height, PixelFormat::Rgba8, TextureFilter::Linear),
      hasSmoothEdges(hasSmoothEdges) {
  if (!handle) return;
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, handle, 0);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

std::uint32_t RenderTexture::GetFramebuffer() {
  if (handle && !depthBuffer) AddBuffers();
  return smoothFramebuffer ? smoothFramebuffer : framebuffer;
}

void RenderTexture::AddBuffers() {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  if (hasSmoothEdges) {
    glGenFramebuffers(1, &smoothFramebuffer);
    glBindFramebuffer(GL_FRAMEBUFFER, smoothFramebuffer);
    smoothColorBuffer = AttachBuffer(GL_COLOR_ATTACHMENT0, GL_RGBA8, EdgeSamples, width, height);
  }
  depthBuffer = AttachBuffer(GL_DEPTH_STENCIL_ATTACHMENT, GL_DEPTH24_STENCIL8,
                             hasSmoothEdges ? EdgeSamples : 0, width, height);
}

RenderTexture& RenderTexture::Create(int width, int height, bool hasSmoothEdges) {
  return *new RenderTexture(width, height, hasSmoothEdges);
}

RenderTexture::~RenderTexture() {
  if (!handle) return;
  glDeleteFramebuffers(1, &framebuffer);
  glDeleteFramebuffers(1, &smoothFramebuffer);
  glDeleteRenderbuffers(1, &depthBuffer);
  glDeleteRenderbuffers(1, &smoothColorBuffer);
}

void RenderTexture::Finish() const {
  if (!smoothFramebuffer) return;
  glBindFramebuffer(GL_READ_FRAMEBUFFER, smoothFramebuffer);
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, framebuffer);
  glDisable(GL_SCISSOR_TEST);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

}  // namespace racer::engine
