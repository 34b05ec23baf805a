#pragma once

#include <vector>

namespace racer::engine {

class Component;

// The components that have one of the frame hooks, in calling order. Components that are added
// during a frame start in the next frame. Removed components are skipped at once.
class FrameHooks {
 public:
  using Hook = void (Component::*)();
  explicit FrameHooks(Hook hook, const char* name) : hook(hook), name(name) {}

  void Add(Component& component) { joining.push_back(&component); }
  void Remove(Component& component);
  // Includes the components that were added. Called at the start of each frame.
  void Refresh();
  void Run();
  bool IsEmpty() const { return members.empty() && joining.empty(); }

 private:
  static bool Before(const Component* a, const Component* b);

  Hook hook;
  const char* name;
  std::vector<Component*> members, joining;
  std::size_t gaps = 0;
};

}  // namespace racer::engine
