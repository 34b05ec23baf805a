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

// Measures overdraw: how many fragments the graphics card shades for each pixel of the screen.
namespace racer::bench {

inline bool canCountSamples = false;

// Counts the drawn fragments. A pixel counts once for each time that something is drawn there.
class FragmentCounter : public engine::Painter {
 public:
  FragmentCounter() {
    glGenQueries(1, &query);
    for (const auto stage : {engine::PaintStage::World, engine::PaintStage::Overlay}) {
      engine::AddPainter(this, stage);
    }
    glBeginQuery(SamplesPassed, query);
  }
  ~FragmentCounter() override { engine::RemovePainter(this); }

  // Called last in each stage, as the newest painter. With antialiasing, each pixel has several
  // samples.
  void Paint(const engine::Camera&) override {
    GLint samples = 0;
    GLuint passed = 0;
    glGetIntegerv(GL_SAMPLES, &samples);
    glEndQuery(SamplesPassed);
    glGetQueryObjectuiv(query, GL_QUERY_RESULT, &passed);
    count += static_cast<double>(passed) / std::max(samples, 1);
    glBeginQuery(SamplesPassed, query);
  }
  bool HasContent(const engine::Camera&) override { return false; }
  double Take() { return std::exchange(count, 0); }

 private:
  static constexpr GLenum SamplesPassed = 0x8914;
  GLuint query = 0;
  double count = 0;
};

// Returns the fragments per pixel in one frame of the game that `Game` sets up.
template <class Game>
double CountFragments() {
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

// Counts in a child process, because the driver has to draw here, but not for the other
// measurements.
template <class Game>
void ReportOverdraw(const char* what, double limit) {
  if (const pid_t child = fork()) {
    int status = 1;
    waitpid(child, &status, 0);
    isWithinLimits &= status == 0;
    return;
  }
  canCountSamples = true;
  Report(what, CountFragments<Game>(), limit);
  std::exit(isWithinLimits ? 0 : 1);
}

}  // namespace racer::bench

// OpenGL ES cannot count samples. Desktop OpenGL can, and it accepts all calls of the game.
extern "C" EGLBoolean eglBindAPI(EGLenum api) {
  static const auto bind = reinterpret_cast<decltype(&eglBindAPI)>(dlsym(RTLD_NEXT, "eglBindAPI"));
  return bind(racer::bench::canCountSamples ? EGL_OPENGL_API : api);
}
