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

// Keys that the interface uses.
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
  std::size_t typedBefore = 0;  // bytes of the frame's typed text that precede this key
};

// The state of pointers and keys in this frame. Hosts and tests call the Feed functions, which take
// effect at the start of the next frame. All other code only reads.
class Input {
 public:
  static const std::vector<Touch>& GetTouches();
  // The first finger or the mouse: pressed in this frame, held, or released in this frame.
  static bool WasPressed();
  static bool IsHeld();
  static bool WasReleased();
  static Vector2 GetPosition();  // also updated while no button is held
  static Vector2 GetDelta();
  static double GetTouchTime();  // when a finger was last on the screen, in Time::UnscaledNow
  static Vector2 GetScroll();    // of the wheel, in lines
  static const std::vector<KeyPress>& GetKeys();
  static const std::string& GetTypedText();    // UTF-8 typed in this frame
  static const std::string& GetComposition();  // text that an input method is still composing

  static void FeedTouch(int finger, TouchPhase phase, Vector2 position);
  static void FeedHover(Vector2 position);
  static void FeedScroll(Vector2 lines);
  static void FeedKey(KeyPress key);
  static void FeedText(std::string_view text);
  static void FeedComposition(std::string_view text);
  // Cancels all fingers that are down, as after a loss of focus.
  static void CancelTouches();
};

}  // namespace racer::engine
