#pragma once

#include <EGL/egl.h>
#include <GLES3/gl3.h>
#include <dlfcn.h>
#include <sys/wait.h>
#include <unistd.h>

#include <cstdlib>

#include "bench/measure.h"
#include "engine/loop/engine.h"
#include "engine/render/camera.h"

// Measures overdraw: the number of fragments that are drawn per pixel of the screen.
namespace racer::bench {

// Set before the engine starts. See eglBindAPI below.
inline bool usesDesktopOpenGl = false;

// Counts the fragments that are drawn. Each pixel adds one for every object that is drawn there.
class FragmentCounter : public engine::Painter {
 public:
  FragmentCounter() {
    glGenQueries(1, &query);
    for (const auto stage : {engine::PaintStage::World, engine::PaintStage::Overlay}) {
      engine::AddPainter(this, stage);
    }
    glBeginQuery(SamplesPassedQuery, query);
  }
  ~FragmentCounter() override { engine::RemovePainter(this); }

  // Called after all other painters of the stage, because it was added last. With antialiasing,
  // each pixel has several samples.
  void Paint(const engine::Camera&) override {
    GLint samples = 0;
    GLuint passed = 0;
    glGetIntegerv(GL_SAMPLES, &samples);
    glEndQuery(SamplesPassedQuery);
    glGetQueryObjectuiv(query, GL_QUERY_RESULT, &passed);
    count += static_cast<double>(passed) / std::max(samples, 1);
    glBeginQuery(SamplesPassedQuery, query);
  }
  bool HasContent(const engine::Camera&) override { return false; }
  double Take() { return std::exchange(count, 0); }

 private:
  static constexpr GLenum SamplesPassedQuery = 0x8914;
  GLuint query = 0;
  double count = 0;
};

// Returns the fragments per pixel in one frame. The constructor of `Game` starts what is measured.
template <class Game>
double MeasureOverdraw() {
  constexpr double Frame = 1.0 / 60;
  const Game game;
  engine::Engine& engine = engine::Engine::Instance();
  const engine::Vector2 size = engine.GetHost().GetScreenSize();
  FragmentCounter counter;
  engine.RunFrame(Frame);
  counter.Take();
  engine.RunFrame(Frame);
  return counter.Take() / (size.x * size.y);
}

// Measures in a child process. The driver draws there, but must not draw in this process, whose
// other measurements exclude the work of the graphics card.
template <class Game>
void ReportOverdraw(const char* what, double limit) {
  if (const pid_t child = fork()) {
    int status = 1;
    waitpid(child, &status, 0);
    isWithinLimits &= status == 0;
    return;
  }
  usesDesktopOpenGl = true;
  Report(what, MeasureOverdraw<Game>(), limit);
  std::exit(isWithinLimits ? 0 : 1);
}

}  // namespace racer::bench

// OpenGL ES cannot count samples. Desktop OpenGL can, and it accepts all calls of the game.
extern "C" EGLBoolean eglBindAPI(EGLenum api) {
  static const auto bind = reinterpret_cast<decltype(&eglBindAPI)>(dlsym(RTLD_NEXT, "eglBindAPI"));
  return bind(racer::bench::usesDesktopOpenGl ? EGL_OPENGL_API : api);
}
