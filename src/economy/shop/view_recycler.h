#pragma once

#include <limits>
#include <vector>

#include "engine/scene/copy.h"

namespace racer::economy {

// Reuses views while a list is refilled. Views whose style is no longer needed are destroyed
// together with this object.
template <class View>
class ViewRecycler {
 public:
  explicit ViewRecycler(std::vector<engine::Ref<View>> views) : views(std::move(views)) {}
  ViewRecycler(const ViewRecycler&) = delete;
  ~ViewRecycler() {
    for (const auto& unused : views) {
      if (unused) engine::Destroy(&unused->GetObject());
    }
  }

  // Returns a reused or new view of the style and moves it to the end of the list. Null if the
  // style has no template.
  template <class FindTemplate>
  View* Take(const std::string& styleId, engine::SceneObject& parent, FindTemplate&& findTemplate) {
    View* view = TakeOld(styleId);
    const View* const source = view ? nullptr : findTemplate(styleId);
    if (source) view = &engine::Instantiate(*source, &parent);
    if (view) view->GetObject().SetSiblingIndex(std::numeric_limits<int>::max());
    return view;
  }

 private:
  View* TakeOld(const std::string& styleId) {
    const auto same = std::ranges::find_if(
        views, [&](const auto& view) { return view && view->GetStyleId() == styleId; });
    if (same == views.end()) return nullptr;
    View* const view = same->Get();
    views.erase(same);
    return view;
  }

  std::vector<engine::Ref<View>> views;
};

}  // namespace racer::economy
