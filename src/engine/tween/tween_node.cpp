/*
 * Moves a tween to a point in time and applies what belongs there. Advance and Complete lead to
 * Seek, which either applies the node's own motion or takes the parts of a sequence to that time.
 * The parts are themselves nodes, so SeekParts reaches their Seek through the passes, and the
 * sequence decides when they are over. Callbacks may move or end the node that called them, so the
 * passes compare `moves` after each part and stop if it has changed. End only marks nodes as dead,
 * and Release frees their contents later.
 */
#include "engine/tween/tween_node.h"

#include "engine/base/failure.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {
namespace {

// Copies the action, because it may replace itself.
void Call(std::function<void()> action) {
  if (action) Guard("tween callback", action);
}

}  // namespace

// Remembers whether there was an owner, so that an empty reference later means a destroyed owner,
// not a tween without one.
TweenNode::TweenNode(Tracked* owner, std::unique_ptr<detail::Motion> motion, float seconds)
    : loopDuration(std::max(0.0f, seconds)),
      owner(owner),
      hasOwner(owner != nullptr),
      motion(std::move(motion)) {}

bool TweenNode::IsFor(const Object& target) const {
  const Tracked* mine = owner.Get();
  if (!mine) return false;
  if (mine == &target) return true;
  const auto* component = dynamic_cast<const Component*>(mine);
  return component && &component->GetObject() == &target;
}

double TweenNode::GetDuration() const {
  return loops == Endless ? std::numeric_limits<double>::infinity()
                          : static_cast<double>(loopDuration) * loops;
}

// Three loops of 2 seconds at time 5 give index 2. Time 6 would give 3, but is limited to 2, so
// that the end is the end of the last loop and not the start of another.
int TweenNode::GetLoopAt(double when) const {
  if (loopDuration <= 0 || when <= 0) return 0;
  // Limited before the cast, because converting a double that is too large for an int is
  // undefined.
  const int index = static_cast<int>(std::min<double>(when / loopDuration, 1e9));
  return loops == Endless ? index : std::min(index, loops - 1);
}

int TweenNode::GetCompletedLoops() const {
  return loops != Endless && time >= GetDuration() ? loops : GetLoopAt(time);
}

void TweenNode::SetDelay(float seconds) {
  delay = seconds;
  // A delay of 1 starts the time at -1, and Seek applies nothing until it reaches 0.
  if (!hasBegun && time <= 0) time = -seconds;
}

// Whether its owner or everything that it moves is gone.
bool TweenNode::IsOrphaned() const {
  // Without an owner, a sequence is orphaned once all its tweens are. One that has only callbacks
  // never is.
  if (hasOwner) return !owner;
  bool hasTweens = false;
  for (const auto& part : parts) {
    if (part->tween && !part->tween->IsOrphaned()) return false;
    hasTweens |= part->tween != nullptr;
  }
  return hasTweens;
}

void TweenNode::Advance(float seconds) {
  if (IsOrphaned()) {
    End(true);
  } else if (isPlaying && !isOver) {
    Seek(time + static_cast<double>(seconds) * timeScale, true);
  }
}

void TweenNode::Seek(double to, bool withInnerCallbacks) {
  const std::uint32_t move = ++moves;
  time = std::min(to, GetDuration());
  if (time < 0) return;
  if (motion) {
    ApplyMotion();
  } else {
    SeekParts(withInnerCallbacks);
  }
  // A part does not finish itself, because PassPart does that for it.
  if (moves == move && !isPart && time >= GetDuration()) Finish();
}

void TweenNode::ApplyMotion() {
  const int index = GetLoopAt(time);
  // At the very end this is 6 / 2 - 2 = 1, not 0.
  float fraction = loopDuration > 0 ? static_cast<float>(time / loopDuration - index) : 1;
  if (IsBackwards(index)) fraction = 1 - fraction;
  const float way = curve ? curve->Evaluate(fraction) : Evaluate(ease, fraction, overshoot);
  const bool hasWorked = Guard("tween", [&] {
    // The motion begins at its first step after the delay, and only once, so a replay keeps the
    // first start value.
    if (!std::exchange(hasBegun, true)) motion->Begin();
    motion->Apply(way, loopType == LoopType::Incremental ? index : 0);
  });
  if (!hasWorked) End(true);
}

void TweenNode::SeekParts(bool withCallbacks) {
  hasBegun = true;
  const std::uint32_t move = moves;
  const int index = GetLoopAt(time);
  // Plays the loops in between one by one, so that a long frame does not skip their callbacks.
  // With loops of 2 seconds, going from 1.5 to 4.5 finishes loops 0 and 1, then plays loop 2 up to
  // 0.5.
  for (; loop < index; ++loop) {
    if (IsBackwards(loop)) {
      PassBackward(0);
    } else {
      PassForward(loopDuration, withCallbacks);
      if (moves != move) return;
      if (loopType != LoopType::BackAndForth) PassBackward(0);
    }
  }
  // Takes the parts to where the loop being left began: the end for a backwards or restarting
  // loop, 0 for a forward one of BackAndForth.
  for (; loop > index; --loop) {  // only inside a sequence that runs backwards
    if (IsBackwards(loop) || loopType != LoopType::BackAndForth) {
      PassForward(loopDuration, false);
    } else {
      PassBackward(0);
    }
  }
  const float local = static_cast<float>(time - static_cast<double>(index) * loopDuration);
  const float to = IsBackwards(index) ? loopDuration - local : local;
  if (to < head) {
    PassBackward(to);
  } else {
    PassForward(to, withCallbacks);
  }
}

void TweenNode::PassForward(float to, bool withCallbacks) {
  const std::uint32_t move = moves;
  head = to;
  for (std::size_t i = 0; i < parts.size() && parts[i]->start <= to; ++i) {
    if (parts[i]->state == Part::State::Passed) continue;
    PassPart(*parts[i], to, withCallbacks);
    if (moves != move) return;
  }
}

void TweenNode::PassPart(Part& part, float to, bool withCallbacks) {
  const bool isPassed = to >= part.end;
  // Set before the callback runs, so that a nested move already sees this part as passed.
  part.state = isPassed ? Part::State::Passed : Part::State::Running;
  if (!part.tween) {
    if (withCallbacks) Call(part.callback);
    return;
  }
  TweenNode& tween = *part.tween;
  if (!tween.isAlive || tween.IsOrphaned()) return;
  // Converts to the part's own time. With start 3 and delay 1, time 5 becomes 1.
  tween.Seek(isPassed ? tween.GetDuration() : to - part.start - tween.delay, withCallbacks);
  if (!isPassed) return;
  tween.isOver = true;
  if (withCallbacks) Call(tween.onComplete);
}

void TweenNode::PassBackward(float to) {
  head = to;
  // Goes from last to first, so that where parts move the same value, the earliest one has the
  // last word.
  for (std::size_t i = parts.size(); i-- > 0;) {
    Part& part = *parts[i];
    if (part.state == Part::State::Ahead) continue;
    if (part.start >= to) {
      part.state = Part::State::Ahead;
      // A callback never gets past the first comparison, because its end equals its start, so
      // `tween` is set here.
      if (part.tween) part.tween->Rewind();
    } else if (part.end > to && part.tween->isAlive && !part.tween->IsOrphaned()) {
      part.state = Part::State::Running;
      part.tween->isOver = false;
      part.tween->Seek(to - part.start - part.tween->delay, false);
    }
  }
}

void TweenNode::Finish() {
  isOver = true;
  Call(onComplete);
  // The callback may have rewound the tween, which clears isOver and lets it live on.
  if (isOver) End(false);
}

void TweenNode::Complete(bool withInnerCallbacks) {
  if (!isAlive || isOver || loops == Endless || isPart) return;
  // Skips the loops in between, so only the callbacks of the last loop can run.
  loop = loops - 1;
  Seek(GetDuration(), withInnerCallbacks);
}

void TweenNode::End(bool isSilent) {
  if (!isAlive) return;
  isAlive = false;
  isOver = true;
  ++moves;
  for (const auto& part : parts) {
    if (part->tween) part->tween->End(isSilent);
  }
  if (!isSilent) Call(onKill);
}

void TweenNode::Rewind() {
  if (!isAlive) return;
  ++moves;
  time = -delay;
  loop = 0;
  isOver = false;
  if (IsOrphaned()) return;
  if (!motion) {
    // A motion that has not begun has no start value to return to.
    PassBackward(0);
  } else if (hasBegun) {
    Guard("tween", [this] { motion->Apply(0, 0); });
  }
}

void TweenNode::Release() {
  onComplete = onKill = nullptr;
  for (const auto& part : parts) {
    if (part->tween) part->tween->Release();
  }
  parts.clear();
  motion.reset();
}

void TweenNode::Insert(float start, std::shared_ptr<TweenNode> tween) {
  tween->isPart = true;
  // Computed once, so the delay, duration and loops of the part must be set before.
  const float end = static_cast<float>(start + tween->delay + tween->GetDuration());
  Insert({start, end, std::move(tween), nullptr});
}

void TweenNode::InsertCallback(float start, std::function<void()> action) {
  Insert({start, start, nullptr, std::move(action)});
}

void TweenNode::AppendInterval(float seconds) {
  lastStart = loopDuration;
  loopDuration += seconds;
}

void TweenNode::Insert(Part part) {
  lastStart = part.start;
  loopDuration = std::max(loopDuration, part.end);
  // Parts with the same start stay in the order in which they were added.
  const auto after =
      std::upper_bound(parts.begin(), parts.end(), part.start,
                       [](float start, const auto& other) { return start < other->start; });
  parts.insert(after, std::make_unique<Part>(std::move(part)));
}

}  // namespace racer::engine
