/*
 * Keeps only a screen size and a clipboard in memory, and lets the size of a running host be
 * changed.
 */
#include "engine/host/resizable_host.h"
#include "engine/loop/engine.h"

namespace racer::engine {
namespace {

class NullHost : public ResizableHost {
 public:
  explicit NullHost(Vector2 screenSize) : screenSize(screenSize) {}
  void PumpEvents() override {}
  void Present() override {}
  bool HasGraphics() const override { return false; }
  Vector2 GetScreenSize() const override { return screenSize; }
  void SetScreenSize(Vector2 size) override { screenSize = size; }
  std::string GetClipboard() const override { return clipboard; }
  void SetClipboard(const std::string& text) override { clipboard = text; }

 private:
  Vector2 screenSize;
  std::string clipboard;
};

}  // namespace

// Works with any host that derives from ResizableHost, including the offscreen one; for others,
// the cast to a reference throws std::bad_cast.
void SetScreenSize(Vector2 size) {
  dynamic_cast<ResizableHost&>(Engine::Instance().GetHost()).SetScreenSize(size);
}

std::unique_ptr<Host> MakeNullHost(Vector2 screenSize) {
  return std::make_unique<NullHost>(screenSize);
}

}  // namespace racer::engine
