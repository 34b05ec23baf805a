#include "engine/render/render_texture.h"

#include <GLES3/gl3.h>

namespace racer::engine {

RenderTexture::RenderTexture(int width, int height)
    : Texture(width, height, PixelFormat::Rgba8, TextureFilter::Linear) {
  if (!handle) return;
  glTexImage2D(GL_TEXTURE_2D, 0, GL_RGBA8, width, height, 0, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  glGenRenderbuffers(1, &depthBuffer);
  glBindRenderbuffer(GL_RENDERBUFFER, depthBuffer);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_DEPTH24_STENCIL8, width, height);
  glGenFramebuffers(1, &framebuffer);
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, handle, 0);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_DEPTH_STENCIL_ATTACHMENT, GL_RENDERBUFFER,
                            depthBuffer);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
}

RenderTexture& RenderTexture::Create(int width, int height) {
  return *new RenderTexture(width, height);
}

RenderTexture::~RenderTexture() {
  if (framebuffer) glDeleteFramebuffers(1, &framebuffer);
  if (depthBuffer) glDeleteRenderbuffers(1, &depthBuffer);
}

}  // namespace racer::engine
