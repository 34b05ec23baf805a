/*
 * Buffers input from the host and gives the rest of the program one steady picture of it per
 * frame. The Feed functions collect touches, keys, text and scrolling, and OnPhase makes them
 * current in the input phase, which the engine runs right after pumping the host's events.
 * Hovering and compositions are stored at once. The first touch in the list acts as the pointer,
 * and its phase answers whether the pointer was pressed, held or released. All of this state lives
 * in the InputSystem, so an engine must exist.
 */
#include "engine/input/input.h"

#include <algorithm>
#include <utility>

#include "engine/loop/system.h"
#include "engine/loop/time.h"

namespace racer::engine {
namespace {

// Collects events, and applies them at the start of the next frame.
class InputSystem : public SystemOf<InputSystem> {
 public:
  void OnPhase(Phase) override {
    RemoveEnded();
    // If a press and its release arrive in one frame, keeps the release for the next frame, because
    // other code would miss the press. All later events wait, too.
    std::vector<Touch> later;
    for (const Touch& event : events) {
      // Once one event waits, Apply is not called for the rest, which keeps their order. A tap
      // within one frame shows as Began now and as Ended in the next frame.
      if (!later.empty() || !Apply(event)) later.push_back(event);
    }
    events = std::move(later);
    if (!touches.empty()) touchTime = Time::UnscaledNow();
    scroll = std::exchange(nextScroll, Vector2(0));
    keys = std::exchange(nextKeys, {});
    text = std::exchange(nextText, {});
    delta = position - lastPosition;
    lastPosition = position;
  }

  std::vector<Touch> touches, events;
  std::vector<KeyPress> keys, nextKeys;
  std::string text, nextText, composition;
  Vector2 position{0}, lastPosition{0}, delta{0}, scroll{0}, nextScroll{0};
  double touchTime = -1;  // before the first frame

 private:
  void RemoveEnded() {
    // Relies on the order of TouchPhase: Ended and Canceled come last. An ended touch stays
    // visible for one frame.
    std::erase_if(touches, [](const Touch& touch) { return touch.phase >= TouchPhase::Ended; });
    for (Touch& touch : touches) {
      touch.phase = TouchPhase::Stationary;
      touch.delta = Vector2(0);
    }
  }

  // Returns false if the event must wait for the next frame.
  bool Apply(const Touch& event) {
    const auto touch =
        std::ranges::find_if(touches, [&](const Touch& t) { return t.finger == event.finger; });
    if (event.phase == TouchPhase::Began) {
      // A new press waits if the finger's last touch ended in this frame. If the finger is still
      // down, the press is dropped.
      if (touch != touches.end()) return touch->phase < TouchPhase::Ended;
      touches.push_back(event);
    } else if (touch != touches.end()) {
      const bool isEnd = event.phase >= TouchPhase::Ended;
      if (touch->phase == TouchPhase::Began && isEnd) return false;
      // Adds up several moves in one frame: from 10 to 14 to 21 gives 11.
      touch->delta += event.position - touch->position;
      touch->position = event.position;
      // A touch that begins and moves in one frame stays Began, so that WasPressed still reports
      // it.
      if (isEnd || touch->phase != TouchPhase::Began) touch->phase = event.phase;
    }
    // Other fingers do not move the pointer while the first one is in the list.
    if (touches.empty() || event.finger == touches.front().finger) position = event.position;
    return true;
  }
};
RACER_SYSTEM(InputSystem, Phase::Input);

InputSystem& State() { return InputSystem::Instance(); }

bool IsPrimary(TouchPhase phase) {
  const auto& touches = State().touches;
  return !touches.empty() && touches.front().phase == phase;
}

}  // namespace

const std::vector<Touch>& Input::GetTouches() { return State().touches; }
bool Input::WasPressed() { return IsPrimary(TouchPhase::Began); }
bool Input::IsHeld() {
  return !State().touches.empty() && State().touches.front().phase < TouchPhase::Ended;
}
bool Input::WasReleased() { return IsPrimary(TouchPhase::Ended); }
Vector2 Input::GetPosition() { return State().position; }
Vector2 Input::GetDelta() { return State().delta; }
double Input::GetTouchTime() { return State().touchTime; }
Vector2 Input::GetScroll() { return State().scroll; }
const std::vector<KeyPress>& Input::GetKeys() { return State().keys; }
const std::string& Input::GetTypedText() { return State().text; }
const std::string& Input::GetComposition() { return State().composition; }

void Input::FeedTouch(int finger, TouchPhase phase, Vector2 position) {
  State().events.push_back({finger, phase, position});
}
void Input::FeedHover(Vector2 position) {
  if (State().touches.empty()) State().position = position;
}
void Input::FeedScroll(Vector2 lines) { State().nextScroll += lines; }
void Input::FeedKey(KeyPress key) {
  // Lets readers restore the order of text and keys. After "ab", Left and "c", the key has 2, so
  // it belongs between "ab" and "c".
  key.typedBefore = State().nextText.size();
  State().nextKeys.push_back(key);
}
void Input::FeedText(std::string_view text) { State().nextText += text; }
void Input::FeedComposition(std::string_view text) { State().composition = text; }
void Input::CancelTouches() {
  // FeedTouch adds to events, not to touches, so this loop does not change the list that it walks.
  for (const Touch& touch : State().touches) {
    if (touch.phase < TouchPhase::Ended)
      FeedTouch(touch.finger, TouchPhase::Canceled, touch.position);
  }
}

}  // namespace racer::engine
