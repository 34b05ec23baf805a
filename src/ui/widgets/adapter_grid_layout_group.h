#pragma once

#include "engine/ui/layout_groups.h"

namespace racer::ui {

// A grid whose last, shorter line is aligned by itself. With `austerity` its lines (with a fixed
// number of rows: its columns) overlap as far as is needed to fit.
class AdapterGridLayoutGroup : public engine::GridLayout {
 public:
  void Apply(engine::Axis axis) override;

 private:
  // The distance from one cell to the next when they have to overlap; else none.
  std::optional<float> FindTightStep(engine::Axis axis, Cells all) const;

  bool austerity = false;

  BOOST_DESCRIBE_CLASS(AdapterGridLayoutGroup, (engine::GridLayout), (), (), (austerity))
};

}  // namespace racer::ui
