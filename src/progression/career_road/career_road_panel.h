#pragma once

#include "core/events/launch_events.h"
#include "engine/widgets/list_view.h"
#include "progression/career_road/career_road_bg.h"
#include "progression/career_road/career_road_cells.h"

namespace racer::progression {

struct CareerRoadPanelVm {
  std::int32_t CurExp = 0, BeforeExp = 0;  // trophies
  float AnimDelay = 0;
  std::int32_t DisplayedClaimIndex = -1;  // the last row that is shown as claimed
  std::function<void()> CloseAction;
};

// The list of the career road's rows, with the highest stage at the top. Opens at the player's
// position.
class CareerRoadPanel : public engine::Component {
 public:
  void Show(CareerRoadPanelVm vm);
  void OnScrollSliderSize();
  void OnClickScrollToCurrent();

 private:
  const CareerRoadCellView& GetCellView(const CareerRoadCfg& row) const;
  int GetStyle(const CareerRoadCfg& row) const;  // negative if there is none
  void ListRows();
  void SetupBg();
  // Returns the list index of the lowest row that the player has not passed. Unless `ignoreRewards`
  // is set, rows that can be claimed count as not passed.
  int CalculateRealIndex(bool ignoreRewards) const;
  void PlayEnterAnimations();
  void OnEnterAnimEnd();

  int PickTemplate(int item) { return GetStyle(*dataList[item]); }
  float GetLength(int item) { return GetCellView(*dataList[item]).CalRectHeight(*dataList[item]); }
  void ShowRow(engine::SceneObject& view, int item);
  void OnClickCell(const CareerRoadCfg& row);
  void OnStateReceived(const core::EventStateReceived&);
  void OnRewardClaim(std::int32_t index);

  engine::Ref<CareerRoadBg> roadBg;
  engine::Ref<engine::ListView> adapter;
  engine::Ref<engine::CanvasGroup> adapterCanvas, topButton, bottomButton;
  std::vector<std::string> styles;  // same order as the list's templates

  CareerRoadPanelVm Vm;
  std::vector<const CareerRoadCfg*> dataList;  // from top to bottom
  int currentIndex = 0;                        // index of the player's position in dataList

  BOOST_DESCRIBE_CLASS(CareerRoadPanel, (Component), (OnScrollSliderSize, OnClickScrollToCurrent),
                       (), (roadBg, adapter, adapterCanvas, topButton, bottomButton, styles))
};

}  // namespace racer::progression
