#pragma once

#include <string_view>

namespace racer::race {

// The names by which a room's rule lists the parts of the HUD.
struct RunViewType {
  static constexpr std::string_view TrackedView = "TrackedView", Analyzer = "Analyzer",
                                    Quit = "Quit", RankTopRight = "Rank_TopRight",
                                    RunningTime = "RunningTime", SettlementStar = "Settlement_Star",
                                    OperateView = "OperateView", State = "State", Items = "Items";
};

// A part of the race's HUD. The RunViewHandler drives those that the room's rule names, and sets
// Active before ShowView, HideView and DisposeView.
class IRunView {
 public:
  bool Active = false;

  virtual ~IRunView() = default;
  virtual std::string_view GetViewType() const = 0;
  virtual void InitView() = 0;
  virtual void DisposeView() = 0;
  virtual void ShowView() = 0;
  virtual void HideView() = 0;
};

}  // namespace racer::race
