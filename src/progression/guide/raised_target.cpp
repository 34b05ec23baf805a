/*
 * Lifts an element by changing the sorting of its canvas, and restores it after the last release.
 * The component sits on the element itself, so that several users share one count and one set of
 * saved values.
 */
#include "progression/guide/raised_target.h"

namespace racer::progression {

using engine::Canvas;

RACER_COMPONENT(RaisedTarget);

RaisedTarget& RaisedTarget::Raise(engine::SceneObject& target, const std::string& layer,
                                  int order) {
  auto& raised = target.GetOrAddComponent<RaisedTarget>();
  // Only the first holder saves the values. A later one would save the raised values as the
  // original ones.
  if (raised.holders++ == 0) {
    raised.canvas = target.GetComponent<Canvas>();
    raised.isOwnCanvas = !raised.canvas;
    if (raised.isOwnCanvas) raised.canvas = &target.AddComponent<Canvas>();
    raised.layer = raised.canvas->GetSortingLayer();
    raised.order = raised.canvas->GetOrder();
    raised.overridesOrder = raised.canvas->OverridesOrder();
  }
  raised.canvas->SetSortingLayer(layer);
  raised.canvas->SetOrder(order);
  raised.canvas->SetOverridesOrder(true);
  return raised;
}

void RaisedTarget::Release() {
  if (--holders > 0) return;
  if (isOwnCanvas) {
    // The canvas was added just for raising, so it is removed instead of restored.
    Destroy(canvas);
  } else if (canvas) {
    canvas->SetSortingLayer(layer);
    canvas->SetOrder(order);
    canvas->SetOverridesOrder(overridesOrder);
  }
  Destroy(this);
}

}  // namespace racer::progression
