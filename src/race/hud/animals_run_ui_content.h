#pragma once

#include "core/events/app_event.h"
#include "core/events/race_events.h"
#include "engine/tween/tween.h"
#include "race/room/unit_states.h"
#include "race/units/core_data.h"

namespace racer::engine {
class Canvas;
class RectTransform;
class Slider;
}  // namespace racer::engine

namespace racer::race {

class AthTrackedView;
class AthleteBadgeGameView;
class AthleteItemView;
class AthleteStateView;
class RunCampDragonTipContentMag;
class RunViewHandler;

// The root of the race's HUD: the countdown, the progress bar, and the views that the room's rules
// name. The frame engine calls the methods below in this order.
class AnimalsRunUIContent : public engine::Component {
 public:
  void SetUp(AthleteCoreData& coreData);
  void ShowSliderProgressDetail();
  void UpdateRunCampAnimalsTip(const UnitDistances& distances);  // called for each applied frame
  void UpdateFrameEntity(const UnitStateMap& unitStateMap);      // called for each applied frame
  void UpdateRankSlideLerp();                                    // called for each rendered frame
  void OnReachFinish(const AthleteUnitFullData& fullData);
  void OnStopGame();

  void HideSliderProgress();

  void OnCreated() override;
  void OnDestroyed() override;

 private:
  static constexpr float SliderDoMoveY = 200, SliderDoMoveDuration = 0.25f;

  void StartRun(core::AppEvent& event);
  void UpdateCountDown(core::AppEvent& event);
  void AllReachFinish(const core::EventAthleteAllReachFinish&) { HideMatchLayer(); }
  void ShowMatchLayer();
  void HideMatchLayer();
  void ShowCountDown(bool isGo);
  void ShowSliderProgress();
  void RollDrums();

  engine::Ref<engine::Canvas> matchUICanvas;
  engine::Ref<engine::RectTransform> countDownImg;
  engine::Ref<engine::SceneObject> readySprite, goSprite;  // the two images of the countdown
  engine::Ref<RunCampDragonTipContentMag> animalsTipContentMag;
  engine::Ref<engine::RectTransform> topContentTrans, leftContentTrans, rightContentTrans;
  engine::Ref<engine::Slider> progressSlide;
  engine::Ref<engine::SceneObject> prepareUI, drumRoll, cheer;
  engine::Ref<AthleteStateView> athleteStateView;
  engine::Ref<AthleteItemView> athleteItemView;
  engine::Ref<RunViewHandler> runViewHandler;
  engine::Ref<AthleteBadgeGameView> badgeView;
  engine::Ref<AthTrackedView> trackedView;

  bool isShowSlider = false;
  float sliderTargetValue = 0;
  float topContentStartPosY = 0;
  engine::Vector2 countDownPos{0};
  engine::Tween topMove, countDownAnim;

  BOOST_DESCRIBE_CLASS(AnimalsRunUIContent, (Component), (), (),
                       (matchUICanvas, countDownImg, readySprite, goSprite, animalsTipContentMag,
                        topContentTrans, leftContentTrans, rightContentTrans, progressSlide,
                        prepareUI, drumRoll, cheer, athleteStateView, athleteItemView,
                        runViewHandler, badgeView, trackedView))
};

}  // namespace racer::race
