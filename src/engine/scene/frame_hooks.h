#pragma once

#include <vector>

namespace racer::engine {

class Component;

// The components that want one hook of the frame, in the order in which they get it. Those that
// join during a frame begin in the next one; those that leave are skipped at once.
class FrameHooks {
 public:
  using Hook = void (Component::*)();
  explicit FrameHooks(Hook hook, const char* name) : hook(hook), name(name) {}

  void Add(Component& component) { joining.push_back(&component); }
  void Remove(Component& component);
  // Takes in those who joined; the loop calls it at the start of a frame.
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
