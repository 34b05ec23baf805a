#pragma once

#include "engine/ui/layout_groups.h"

namespace racer::ui {

// A grid that aligns an incomplete last line separately. With `austerity`, the rows overlap if they
// would not fit otherwise. If the number of rows is fixed, the columns overlap instead.
class AdapterGridLayoutGroup : public engine::GridLayout {
 public:
  void Apply(engine::Axis axis) override;

 private:
  // Returns the distance between cells if they have to overlap, otherwise nullopt.
  std::optional<float> FindOverlapStep(engine::Axis axis, Cells all) const;

  bool austerity = false;

  BOOST_DESCRIBE_CLASS(AdapterGridLayoutGroup, (engine::GridLayout), (), (), (austerity))
};

}  // namespace racer::ui
