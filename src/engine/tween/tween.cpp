/*
 * Implements the Tween handle, which forwards to a shared TweenNode. Each new node is registered
 * with the TweenSystem, so it lives on when the handle is dropped. Setters accept an empty handle
 * and return the same handle for chaining. Sequences are nodes without a motion, and everything
 * put into them passes CheckSequence first.
 */
#include "engine/tween/tween.h"

#include "engine/base/log.h"
#include "engine/tween/tween_system.h"

namespace racer::engine {
namespace {

std::shared_ptr<TweenNode> MakeNode(Tracked* owner, std::unique_ptr<detail::Motion> motion,
                                    float seconds) {
  auto node = std::make_shared<TweenNode>(owner, std::move(motion), seconds);
  TweenSystem::Instance().Add(node);
  return node;
}

// Returns a list of its own, so callbacks that start or end tweens while the caller loops cannot
// disturb the loop. Parts of sequences are left out, because their sequence controls them.
std::vector<std::shared_ptr<TweenNode>> FindAll(const Object& target) {
  std::vector<std::shared_ptr<TweenNode>> found;
  for (const auto& node : TweenSystem::Instance().GetAll()) {
    if (node->IsAlive() && !node->IsPart() && node->IsFor(target)) found.push_back(node);
  }
  return found;
}

constexpr bool NothingToWaitFor = true;

}  // namespace

Tween Tween::Start(Tracked* owner, std::unique_ptr<detail::Motion> motion, float seconds) {
  return Tween(MakeNode(owner, std::move(motion), seconds));
}
Tween Sequence() { return Tween(MakeNode(nullptr, nullptr, 0)); }
Tween Sequence(Tracked& owner) { return Tween(MakeNode(&owner, nullptr, 0)); }
// The interval stretches the empty sequence to the given seconds, and the callback is then placed
// at that end. With 2 seconds, it is inserted at time 2.
Tween DelayedCall(Tracked& owner, float seconds, std::function<void()> action) {
  return Sequence(owner).AppendInterval(seconds).AppendCallback(std::move(action));
}

void Tween::KillAll(const Object& target, bool complete) {
  for (auto& node : FindAll(target)) Tween(std::move(node)).Kill(complete);
}

// If one tween scales from 1 and a newer one took over at 1.5, rewinding the newer one first gives
// 1.5, then the older one restores 1. The other order would leave 1.5.
void Tween::RewindAll(const Object& target) {
  auto all = FindAll(target);
  // The oldest tween started from the original state, so it is rewound last.
  for (auto node = all.rbegin(); node != all.rend(); ++node) {
    (*node)->Rewind();
    (*node)->End(false);
  }
}

Tween::operator bool() const { return node && node->IsAlive(); }
bool Tween::IsPlaying() const { return *this && node->isPlaying && !node->IsOver(); }
float Tween::GetLoopDuration() const { return node ? node->loopDuration : 0; }
float Tween::GetDuration() const { return node ? static_cast<float>(node->GetDuration()) : 0; }
float Tween::GetElapsed() const { return node ? node->GetElapsed() : 0; }
int Tween::GetCompletedLoops() const { return node ? node->GetCompletedLoops() : 0; }

Tween& Tween::SetEase(Ease ease, float overshoot) {
  if (!node) return *this;
  node->ease = ease;
  node->overshoot = overshoot;
  // Drops a curve from an earlier call, so the last SetEase decides.
  node->curve.reset();
  return *this;
}
Tween& Tween::SetEase(const Curve& curve) {
  if (node) node->curve = curve;
  return *this;
}
Tween& Tween::SetDelay(float seconds) {
  if (node) node->SetDelay(seconds);
  return *this;
}
Tween& Tween::SetLoops(int count, LoopType type) {
  if (!node) return *this;
  // Any negative count means endless, and 0 still plays once.
  node->loops = count < 0 ? Endless : std::max(1, count);
  node->loopType = type;
  return *this;
}
Tween& Tween::SetTimeScale(float value) {
  if (node) node->timeScale = value;
  return *this;
}
Tween& Tween::SetUnscaled(bool value) {
  if (node) node->isUnscaled = value;
  return *this;
}
Tween& Tween::OnComplete(std::function<void()> action) {
  // Tests for a living tween, not just a node: an action given to an ended tween is discarded, so
  // the node does not keep its captures alive.
  if (*this) node->onComplete = std::move(action);
  return *this;
}
Tween& Tween::OnKill(std::function<void()> action) {
  if (*this) node->onKill = std::move(action);
  return *this;
}

Tween& Tween::Pause() {
  if (node) node->isPlaying = false;
  return *this;
}
Tween& Tween::Play() {
  if (node) node->isPlaying = true;
  return *this;
}
Tween& Tween::Rewind() {
  if (node) node->Rewind();
  return Pause();
}
Tween& Tween::Restart() {
  if (node) node->Rewind();
  return Play();
}
void Tween::Complete(bool withInnerCallbacks) {
  if (node) node->Complete(withInnerCallbacks);
}
void Tween::Kill(bool complete) {
  // A part of a sequence cannot be killed through a handle that was kept from before.
  if (!node || node->IsPart()) return;
  if (complete) node->Complete(false);
  // Needed even after completing, since Complete does nothing on an endless tween.
  node->End(false);
}

// The loop duration is the current end: after a part of 1 second, the next one starts at 1.
Tween& Tween::Append(Tween tween) { return Insert(GetLoopDuration(), std::move(tween)); }
Tween& Tween::Join(Tween tween) {
  return Insert(node ? node->GetLastStart() : 0, std::move(tween));
}
Tween& Tween::Insert(float time, Tween tween) {
  // The sequence is checked first, so misuse is reported even when the added tween is empty. A
  // tween that has already ended is skipped without a warning.
  if (!CheckSequence() || !tween) return *this;
  node->Insert(time, std::move(tween.node));
  return *this;
}
Tween& Tween::AppendInterval(float seconds) {
  if (CheckSequence()) node->AppendInterval(seconds);
  return *this;
}
Tween& Tween::AppendCallback(std::function<void()> action) {
  return InsertCallback(GetLoopDuration(), std::move(action));
}
Tween& Tween::InsertCallback(float time, std::function<void()> action) {
  if (CheckSequence()) node->InsertCallback(time, std::move(action));
  return *this;
}

// Throws only for a living tween that is no sequence, which is a programming error. An ended or
// empty handle can occur in normal play, so it just logs and returns false.
bool Tween::CheckSequence() const {
  if (*this && !node->IsSequence()) throw std::logic_error("only sequences take further tweens");
  if (!*this) LogWarning("Something was put into a sequence that has ended");
  return static_cast<bool>(*this);
}

// The base is built before the member, so the parameter still holds the node when IsOver is read.
// The member then shares ownership, which keeps the node alive during the wait even if no handle
// is left.
Tween::Awaiter::Awaiter(std::shared_ptr<const TweenNode> node)
    : Wait(node ? node->IsOver() : NothingToWaitFor, {}), node(std::move(node)) {}

}  // namespace racer::engine
