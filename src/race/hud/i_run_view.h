#pragma once

namespace racer::race {

// The parts of the HUD, as a room's rule names them.
enum class RunViewType {
  TrackedView,
  Analyzer,
  Quit,
  Rank_TopRight,
  RunningTime,
  Settlement_Star,
  OperateView,
  State,
  Items
};
BOOST_DESCRIBE_ENUM(RunViewType, TrackedView, Analyzer, Quit, Rank_TopRight, RunningTime,
                    Settlement_Star, OperateView, State, Items)

// A part of the race's HUD. The RunViewHandler drives those that the room's rule names, and sets
// Active before ShowView, HideView and DisposeView.
class IRunView {
 public:
  bool Active = false;

  virtual ~IRunView() = default;
  virtual RunViewType GetViewType() const = 0;
  virtual void InitView() = 0;
  virtual void DisposeView() = 0;
  virtual void ShowView() = 0;
  virtual void HideView() = 0;
};

}  // namespace racer::race
