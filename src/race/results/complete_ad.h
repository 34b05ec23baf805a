#pragma once

#include <memory>
#include <vector>

#include "engine/scene/scene_object.h"
#include "net/config/player_records.h"
#include "race/flow/race_data.h"

namespace racer::core {
class AppRewardAd;
}
namespace racer::engine {
class Text;
}
namespace racer::ui {
class AnimatedButton;
}

namespace racer::race {

struct CompleteAdVm {
  std::shared_ptr<const race::RoomDetail> RoomDetail;
  bool MultiplierState = false;  // the race allows an ad to multiply the rewards
};

// The button that plays a video ad, which multiplies the rewards. Hidden if there is no ad, and
// inactive while the video is loading.
class CompleteAd : public engine::Component {
 public:
  void Setup(CompleteAdVm adVm);
  void OnBtnClick();
  void OnDestroyed() override { RemoveListener(); }

 private:
  bool AdDisplayed() const { return appRewardAd && vm.MultiplierState; }
  bool InReady() const;
  void SetAppAd();
  void AddListener();
  void RemoveListener();
  void LoadAdVideo();
  void SetAdView();
  void OnVideoLoaded();
  void OnVideoRewarded() { isVideoRewarded = true; }
  void OnVideoClosed();

  engine::Ref<engine::SceneObject> adBtn;
  engine::Ref<ui::AnimatedButton> button;
  std::vector<std::string> adBtnFaces;  // while the video is loading, and when it is ready
  engine::Ref<engine::Text> adText;
  engine::Ref<engine::SceneObject> adIcon, loading;
  std::shared_ptr<core::AppRewardAd> appRewardAd;
  net::AdGameConfig adGameConfig;
  bool isVideoRewarded = false;
  CompleteAdVm vm;

  BOOST_DESCRIBE_CLASS(CompleteAd, (Component), (OnBtnClick), (),
                       (adBtn, button, adBtnFaces, adText, adIcon, loading))
};

}  // namespace racer::race
