#pragma once

namespace racer::race {

// The parts of the HUD that a room's rules can name.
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

// A part of the race's HUD. The RunViewHandler shows the parts that the room's rules name. It sets
// Active before it calls ShowView, HideView and DisposeView.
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
