#pragma once

#include <array>
#include <string>
#include <vector>

#include "engine/math/math.h"

namespace racer::engine {

enum class TouchPhase { Began, Moved, Stationary, Ended, Canceled };

struct Touch {
  int finger = 0;  // the mouse is finger 0 while its main button is down
  TouchPhase phase = TouchPhase::Began;
  Vector2 position{0};  // pixels from the lower left
  Vector2 delta{0};     // since the last frame
};

// Keys that the interface asks for.
enum class Key {
  Back,
  Enter,
  Backspace,
  Delete,
  Left,
  Right,
  Up,
  Down,
  Home,
  End,
  Tab,
  SelectAll,
  Copy,
  Cut,
  Paste
};

struct KeyPress {
  Key key;
  bool isShift = false;
  std::size_t typedBefore = 0;  // so many bytes of the frame's typed text came before it
};

// The state of pointers and keys in this frame. Hosts and tests feed it with the Feed functions,
// which take effect at the next frame's start; everybody else only reads.
class Input {
 public:
  static const std::vector<Touch>& GetTouches();
  // The first finger or the mouse: went down in this frame, is down, was released in this frame.
  static bool WasPressed();
  static bool IsHeld();
  static bool WasReleased();
  static Vector2 GetPosition();  // also without a button held
  static Vector2 GetDelta();
  static Vector2 GetScroll();  // of the wheel, in lines
  static const std::vector<KeyPress>& GetKeys();
  static const std::string& GetTypedText();    // UTF-8 typed in this frame
  static const std::string& GetComposition();  // text that an input method is still composing

  static void FeedTouch(int finger, TouchPhase phase, Vector2 position);
  static void FeedHover(Vector2 position);
  static void FeedScroll(Vector2 lines);
  static void FeedKey(KeyPress key);
  static void FeedText(std::string_view text);
  static void FeedComposition(std::string_view text);
  // Lost focus: every finger that is down is taken away.
  static void CancelTouches();
};

}  // namespace racer::engine
