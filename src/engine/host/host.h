#pragma once

#include <cstdint>
#include <functional>
#include <memory>
#include <string>

#include "engine/math/math.h"

namespace racer::engine {

// Where the engine runs: in a window, on an offscreen surface, or without any output. Sizes are in
// pixels.
class Host {
 public:
  virtual ~Host() = default;

  // Collects the platform's events since the last frame into Input and raises pause, resume and
  // quit on the engine. Called first in each frame.
  virtual void PumpEvents() = 0;
  // Shows the finished frame. Waits for the display if there is one.
  virtual void Present() = 0;
  // False when nothing is ever drawn, as in most tests.
  virtual bool HasGraphics() const = 0;
  // The OpenGL name of the framebuffer that Present shows.
  virtual std::uint32_t GetFramebuffer() const { return 0; }

  virtual Vector2 GetScreenSize() const = 0;
  // The part of the screen without notches and rounded corners, measured from the lower left.
  virtual Rect GetSafeArea() const { return {0, 0, GetScreenSize().x, GetScreenSize().y}; }
  virtual std::string GetClipboard() const = 0;
  virtual void SetClipboard(const std::string& text) = 0;
  // Starts text input. `Rect` is the text field, next to which input methods show their window.
  virtual void StartTextInput(const Rect&) {}
  virtual void StopTextInput() {}
};

// Draws nothing; for tests of behavior. The test feeds pointers and keys to Input.
std::unique_ptr<Host> MakeNullHost(Vector2 screenSize = {1080, 1920});
// Draws with OpenGL ES into memory, without a display.
std::unique_ptr<Host> MakeOffscreenHost(Vector2 screenSize = {1080, 1920});
// A window on the desktop. Start other threads in `onConnected`, because SDL sets the player's
// locale for some milliseconds before, while it connects to the display.
std::unique_ptr<Host> MakeWindowHost(
    const std::string& title, Vector2 size, const std::function<void()>& onConnected = [] {});

}  // namespace racer::engine
