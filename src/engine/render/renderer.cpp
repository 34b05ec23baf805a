#include <GLES3/gl3.h>

#include "engine/loop/engine.h"
#include "engine/render/camera.h"

namespace racer::engine {
namespace {

struct PainterEntry {
  Painter* painter;
  int order;
};
std::vector<PainterEntry>& Painters() {
  static std::vector<PainterEntry> painters;
  return painters;
}

// Draws the scene through every camera, then lets the painters draw over it.
class Renderer : public SystemOf<Renderer> {
 public:
  void OnPhase(Phase) override {
    if (!Engine::Instance().GetHost().HasGraphics()) return;
    for (const Camera* camera : Camera::GetAll()) {
      BindTarget(*camera);
      Paint(*camera);
    }
  }

 private:
  static void BindTarget(const Camera& camera) {
    const Host& host = Engine::Instance().GetHost();
    glBindFramebuffer(GL_FRAMEBUFFER,
                      camera.target ? camera.target->GetFramebuffer() : host.GetFramebuffer());
    const Vector2 size = camera.GetPixelSize();
    glViewport(0, 0, static_cast<GLsizei>(size.x), static_cast<GLsizei>(size.y));
    glDisable(GL_SCISSOR_TEST);
    glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    glDepthMask(GL_TRUE);
    const Color& background = camera.background;
    glClearColor(background.r * background.a, background.g * background.a,
                 background.b * background.a, background.a);
    glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT |
            (camera.clearsColor ? GL_COLOR_BUFFER_BIT : 0));
  }

  static void Paint(const Camera& camera) {
    for (const PainterEntry& entry : Painters()) {
      glDisable(GL_DEPTH_TEST);
      glDisable(GL_CULL_FACE);
      glDisable(GL_STENCIL_TEST);
      glDisable(GL_SCISSOR_TEST);
      glDepthMask(GL_FALSE);
      glEnable(GL_BLEND);
      glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
      Guard("painter", [&] { entry.painter->Paint(camera); });
    }
  }
};
RACER_SYSTEM(Renderer, Phase::Render);

}  // namespace

void AddPainter(Painter* painter, int order) {
  auto& painters = Painters();
  const auto next = std::find_if(painters.begin(), painters.end(),
                                 [&](const PainterEntry& entry) { return entry.order > order; });
  painters.insert(next, {painter, order});
}

void RemovePainter(Painter* painter) {
  std::erase_if(Painters(), [&](const PainterEntry& entry) { return entry.painter == painter; });
}

}  // namespace racer::engine
