/*
 * Renders with OpenGL ES into a framebuffer in memory, so that no window or display is needed. All
 * hosts share one EGL context, which the constructor makes current before it creates the host's
 * own framebuffer and buffers. A new size gives the same buffers new storage, so the framebuffer's
 * name stays valid for the host's lifetime.
 */
#include <EGL/egl.h>
#include <EGL/eglext.h>
#include <GLES3/gl3.h>

#include "engine/host/resizable_host.h"

namespace racer::engine {
namespace {

// Uses one context for the whole process. Each test creates an engine, which starts faster this
// way, and cached graphics stay valid from one engine to the next.
void UseOffscreenContext() {
  // If this throws, the static stays uninitialized and the next call tries again.
  static const EGLDisplay display = [] {
    const EGLDisplay made =
        eglGetPlatformDisplay(EGL_PLATFORM_SURFACELESS_MESA, EGL_DEFAULT_DISPLAY, nullptr);
    if (made == EGL_NO_DISPLAY || !eglInitialize(made, nullptr, nullptr)) {
      throw std::runtime_error("no EGL display without a surface; is Mesa's EGL installed?");
    }
    return made;
  }();
  static const EGLContext context = [] {
    eglBindAPI(EGL_OPENGL_ES_API);
    // A surface type of 0 matters, because EGL otherwise asks for configurations that support
    // windows.
    const EGLint wanted[] = {EGL_RENDERABLE_TYPE, EGL_OPENGL_ES3_BIT, EGL_SURFACE_TYPE, 0,
                             EGL_NONE};
    EGLConfig config = nullptr;
    EGLint count = 0;
    eglChooseConfig(display, wanted, &config, 1, &count);
    const EGLint version[] = {EGL_CONTEXT_MAJOR_VERSION, 3, EGL_NONE};
    const EGLContext made =
        eglCreateContext(display, count ? config : nullptr, EGL_NO_CONTEXT, version);
    if (made == EGL_NO_CONTEXT) throw std::runtime_error("no OpenGL ES 3 without a surface");
    return made;
  }();
  // A context is current per thread, so this runs for each host, not just the first.
  if (!eglMakeCurrent(display, EGL_NO_SURFACE, EGL_NO_SURFACE, context)) {
    throw std::runtime_error("the offscreen context cannot be used");
  }
}

class OffscreenHost : public ResizableHost {
 public:
  explicit OffscreenHost(Vector2 screenSize) {
    UseOffscreenContext();
    glGenFramebuffers(1, &framebuffer);
    glGenRenderbuffers(2, buffers);
    SetScreenSize(screenSize);
  }
  // Deletes only what this host made; the shared context lives on.
  ~OffscreenHost() override {
    glDeleteFramebuffers(1, &framebuffer);
    glDeleteRenderbuffers(2, buffers);
  }

  void SetScreenSize(Vector2 size) override {
    screenSize = size;
    // Fractions are cut off for the buffers, while GetScreenSize still returns them: 1080.5
    // becomes 1080 pixels.
    const GLsizei width = static_cast<GLsizei>(screenSize.x);
    const GLsizei height = static_cast<GLsizei>(screenSize.y);
    glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
    const auto attach = [&](GLuint buffer, GLenum format, GLenum place) {
      glBindRenderbuffer(GL_RENDERBUFFER, buffer);
      glRenderbufferStorage(GL_RENDERBUFFER, format, width, height);
      glFramebufferRenderbuffer(GL_FRAMEBUFFER, place, GL_RENDERBUFFER, buffer);
    };
    attach(buffers[0], GL_RGBA8, GL_COLOR_ATTACHMENT0);
    attach(buffers[1], GL_DEPTH24_STENCIL8, GL_DEPTH_STENCIL_ATTACHMENT);
    if (glCheckFramebufferStatus(GL_FRAMEBUFFER) != GL_FRAMEBUFFER_COMPLETE) {
      throw std::runtime_error("no offscreen picture of this size");
    }
  }

  void PumpEvents() override {}
  // There are no buffers to swap; this sends the pending commands to the driver without waiting
  // for them to finish.
  void Present() override { glFlush(); }
  bool HasGraphics() const override { return true; }
  std::uint32_t GetFramebuffer() const override { return framebuffer; }
  Vector2 GetScreenSize() const override { return screenSize; }
  std::string GetClipboard() const override { return clipboard; }
  void SetClipboard(const std::string& text) override { clipboard = text; }

 private:
  Vector2 screenSize{0};
  std::string clipboard;
  GLuint framebuffer = 0, buffers[2] = {};
};

}  // namespace

std::unique_ptr<Host> MakeOffscreenHost(Vector2 screenSize) {
  return std::make_unique<OffscreenHost>(screenSize);
}

}  // namespace racer::engine
