#pragma once

#include <limits>
#include <vector>

#include "engine/scene/copy.h"

namespace racer::economy {

// The views of a list that is filled anew: those of a style that is still needed are used again,
// and what is left over is destroyed at the end.
template <class View>
class ReusedViews {
 public:
  explicit ReusedViews(std::vector<engine::Ref<View>> views) : views(std::move(views)) {}
  ReusedViews(const ReusedViews&) = delete;
  ~ReusedViews() {
    for (const auto& unused : views) {
      if (unused) engine::Destroy(&unused->GetObject());
    }
  }

  // One of the style as the last below the parent; null when there is none, nor a template of it.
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
    const auto same = std::find_if(views.begin(), views.end(), [&](const auto& view) {
      return view && view->GetStyleId() == styleId;
    });
    if (same == views.end()) return nullptr;
    View* const view = same->Get();
    views.erase(same);
    return view;
  }

  std::vector<engine::Ref<View>> views;
};

}  // namespace racer::economy
