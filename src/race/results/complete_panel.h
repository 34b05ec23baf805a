#pragma once

#include <functional>
#include <memory>

#include "economy/resources/box_reward_item.h"
#include "engine/tween/tween.h"
#include "race/flow/race_data.h"

namespace racer::economy {
class ResAcqDistributionTip;
}
namespace racer::engine {
class ScrollView;
class Text;
}  // namespace racer::engine
namespace racer::progression {
struct AdRewardMultiplierEvent;
}

namespace racer::race {

class CompleteAd;
class CompleteMedal;

struct CompletePanelVm {
  std::shared_ptr<const race::RoomDetail> RoomDetail;
  engine::OrderedMap<std::int32_t, pb::RankResult> AllRankResult;
  std::int32_t BattleTime = 0;  // milliseconds; 0 if unknown
  bool MultiplierState = false;
  std::vector<core::RewardData> Rewards;
  engine::OrderedMap<std::int32_t, std::vector<economy::ResAcqDistribution>> AcqDistribution;
  std::function<void()> OnAnimComplete;  // runs before the rewards appear
  bool ShowRank = true;
};

// The rank, the rewards and the ad button of a result dialog. The dialog's template includes
// Race/complete_panel, and the dialog calls SetUp once. Top and bottom slide in, then the rewards
// appear one by one, then the buttons.
class CompletePanel : public engine::Component {
 public:
  void SetUp(CompletePanelVm vm);

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  static constexpr float ShowRewardInterval = 0.2f, animTime = 0.6f;

  void SetAd();
  void SetRank();
  void SetTime();
  void AnimReady();
  void ShowTopAnim();
  void ShowBottomAnim();
  void ShowReward();
  void ShowBtnAnim(float interval);
  void RewardAnim(std::size_t curIndex);
  void OnRewardClick(economy::BoxRewardItem& cell);
  void EventAdRwdMultiplier(const progression::AdRewardMultiplierEvent& event);

  engine::Ref<race::CompleteMedal> medal;
  engine::Ref<engine::Text> timeText;
  engine::Ref<engine::SceneObject> timeChip;  // with the athlete's time, if known
  engine::Ref<engine::RectTransform> adBtn, continueBtn;
  engine::Ref<CompleteAd> completeAd;
  engine::Ref<economy::ResAcqDistributionTip> distributionTip;
  engine::Ref<engine::SceneObject> card;          // behind the rewards
  engine::Ref<engine::SceneObject> rewardPrefab;  // a BoxRewardItem
  engine::Ref<engine::ScrollView> scroll;
  engine::Ref<engine::RectTransform> scrollContent;
  engine::Ref<engine::RectTransform> topContent, bottomContent;
  float animMoveY = 0;  // distance of the slide-in

  CompletePanelVm vm;
  std::vector<engine::Ref<economy::BoxRewardItem>> boxRewardList;
  engine::Vector2 topPos{0}, bottomPos{0};
  engine::Tween rewardSeq, topAnim, bottomAnim;

  BOOST_DESCRIBE_CLASS(CompletePanel, (Component), (), (),
                       (medal, timeText, timeChip, adBtn, continueBtn, completeAd, distributionTip,
                        card, rewardPrefab, scroll, scrollContent, topContent, bottomContent,
                        animMoveY))
};

}  // namespace racer::race
