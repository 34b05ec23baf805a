#pragma once

#include "engine/widgets/scroll_view.h"

namespace racer::ui {

// A scroll view that requests more content when it is pulled beyond its end and released. The
// callbacks let the screen show a hint while it is pulled.
class ScrollRectRefresh : public engine::ScrollView {
 public:
  engine::TemplateEvent<float> FadeCallback;    // how far it is pulled, up to 1; 0 on release
  engine::TemplateEvent<bool> DisplayCallback;  // whether a release would request more
  engine::TemplateEvent<> RefreshCallback;

  void OnDrag(engine::PointerEvent& event) override;
  void OnEndDrag(engine::PointerEvent& event) override;

 private:
  BOOST_DESCRIBE_CLASS(ScrollRectRefresh, (engine::ScrollView),
                       (FadeCallback, DisplayCallback, RefreshCallback), (), ())
};

}  // namespace racer::ui
