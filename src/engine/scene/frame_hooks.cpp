#include "engine/scene/frame_hooks.h"

#include <algorithm>

#include "engine/base/failure.h"
#include "engine/scene/scene_object.h"

namespace racer::engine {

bool FrameHooks::Before(const Component* a, const Component* b) {
  const int orderA = a->componentType->order, orderB = b->componentType->order;
  return orderA != orderB ? orderA < orderB : a->sequence < b->sequence;
}

void FrameHooks::Remove(Component& component) {
  const auto joined = std::ranges::find(joining, &component);
  if (joined != joining.end()) {
    joining.erase(joined);
    return;
  }
  // Sets the entry to null instead of erasing it, so that indices stay valid while Run is in
  // progress. Because of the null entries, a binary search is not possible.
  const auto found = std::ranges::find(members, &component);
  if (found == members.end()) return;
  *found = nullptr;
  ++gaps;
}

void FrameHooks::Refresh() {
  if (gaps > 0) {
    std::erase(members, nullptr);
    gaps = 0;
  }
  if (joining.empty()) return;
  std::ranges::sort(joining, Before);
  const auto middle = members.insert(members.end(), joining.begin(), joining.end());
  std::inplace_merge(members.begin(), middle, members.end(), Before);
  joining.clear();
}

void FrameHooks::Run() {
  for (std::size_t i = 0; i < members.size(); ++i) {
    if (!members[i]) continue;
    try {
      (members[i]->*hook)();
    } catch (...) {
      ReportFailure(name);
    }
  }
}

}  // namespace racer::engine
