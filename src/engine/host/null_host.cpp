#include "engine/host/host.h"

namespace racer::engine {
namespace {

class NullHost : public Host {
 public:
  explicit NullHost(Vector2 screenSize) : screenSize(screenSize) {}
  void PumpEvents() override {}
  void Present() override {}
  bool HasGraphics() const override { return false; }
  Vector2 GetScreenSize() const override { return screenSize; }
  std::string GetClipboard() const override { return clipboard; }
  void SetClipboard(const std::string& text) override { clipboard = text; }

 private:
  Vector2 screenSize;
  std::string clipboard;
};

}  // namespace

std::unique_ptr<Host> MakeNullHost(Vector2 screenSize) {
  return std::make_unique<NullHost>(screenSize);
}

}  // namespace racer::engine
