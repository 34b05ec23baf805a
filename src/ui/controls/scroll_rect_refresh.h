#pragma once

#include "engine/widgets/scroll_view.h"

namespace racer::ui {

// A scroll view that asks for more when it is pulled up beyond its end and let go.
class ScrollRectRefresh : public engine::ScrollView {
 public:
  static constexpr float f = 150;  // how far it has to be pulled

  engine::AuthoredEvent<float> FadeCallback;    // how much of that it is pulled, 0 when let go
  engine::AuthoredEvent<bool> DisplayCallback;  // whether letting go would ask for more
  engine::AuthoredEvent<> RefreshCallback;

  void OnDrag(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;

 private:
  bool shouldRefresh = false;

  BOOST_DESCRIBE_CLASS(ScrollRectRefresh, (engine::ScrollView),
                       (FadeCallback, DisplayCallback, RefreshCallback), (), ())
};

}  // namespace racer::ui
