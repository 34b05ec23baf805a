#pragma once

#include "engine/widgets/scroll_view.h"

namespace racer::ui {

// A scroll view that shows how far it is pulled up beyond its end, and that letting go asks for
// more.
class ScrollRectRefresh : public engine::ScrollView {
 public:
  engine::AuthoredEvent<float> FadeCallback;    // how much of the way it is pulled, 0 when let go
  engine::AuthoredEvent<bool> DisplayCallback;  // whether letting go would ask for more
  engine::AuthoredEvent<> RefreshCallback;

  void OnDrag(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;

 private:
  BOOST_DESCRIBE_CLASS(ScrollRectRefresh, (engine::ScrollView),
                       (FadeCallback, DisplayCallback, RefreshCallback), (), ())
};

}  // namespace racer::ui
