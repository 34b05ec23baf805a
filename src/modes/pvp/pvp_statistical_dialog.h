#pragma once

#include <memory>

#include "core/dialog/dialog.h"
#include "modes/pvp/pvp_pipeline.h"

namespace racer::engine {
class CanvasGroup;
class Icon;
class Image;
class ParticleSystem;
class Text;
}  // namespace racer::engine
namespace racer::race {
class CompleteMedal;
struct EventUnitFinishAnimEnd;
}  // namespace racer::race

namespace racer::modes {

// The track and the weather of a race, and the pace of the player's athlete.
class PvpStatisticalPanel : public engine::Component {
 public:
  void Setup(const PvPFinishResult& result);
  void ShowSpeedTip();

 private:
  void SetTrack();
  void SetPace(const pb::BattleStatistical& pace);

  engine::Ref<engine::Icon> weatherIcon;
  engine::Ref<engine::Text> tempText, nameText;
  engine::Ref<engine::Text> speed, speedSymbol, historySpeed;
  // speedMark is shown for a new record, otherwise historySpeedMark for the earlier record.
  engine::Ref<engine::SceneObject> speedMark, historySpeedMark;
  engine::Ref<engine::SceneObject> speedTip;  // shown if the pace does not count
  engine::Color pinkColor{1}, grayColor{1};
  engine::Ref<engine::Text> pathThemeTypeText, pathSegmentTypeText;
  engine::Ref<engine::Image> pathThemeIcon, pathSegmentIcon;
  engine::Ref<engine::Graphic> pathThemeBg, pathSegmentBg;

  BOOST_DESCRIBE_CLASS(PvpStatisticalPanel, (Component), (ShowSpeedTip), (),
                       (weatherIcon, tempText, nameText, speed, speedSymbol, historySpeed,
                        speedMark, historySpeedMark, speedTip, pinkColor, grayColor,
                        pathThemeTypeText, pathSegmentTypeText, pathThemeIcon, pathSegmentIcon,
                        pathThemeBg, pathSegmentBg))
};

struct PvpStatisticalCtx : core::DialogContext {
  std::shared_ptr<const PvPFinishResult> FinishResult;
  std::function<void()> OnContinue;
};

// The first view after a trophy race: rank, time and pace, shown while the athletes slow down after
// the finish.
class PvpStatisticalDialog : public core::Dialog<PvpStatisticalCtx> {
 public:
  void Show() override;
  void OnContinue();
  bool HandleBackEvent() override;
  void OnCreated() override;
  void OnDestroyed() override;

 protected:
  void OnClosed() override;

 private:
  void SetRank();
  void ShowAnim();
  void ContinueAnim();
  void OnUnitFinishAnimEnd(const race::EventUnitFinishAnimEnd& event);
  void ShowAnimalAnim();
  bool IsWin() const;

  engine::Ref<race::CompleteMedal> medal;
  engine::Ref<engine::Text> nowTime;
  engine::Ref<PvpStatisticalPanel> statistical;
  engine::Ref<engine::RectTransform> topContent, statisticalContent;
  engine::Ref<engine::ParticleSystem> speedParticle;
  engine::Ref<engine::CanvasGroup> continueCanvas;
  engine::Ref<engine::RectTransform> continueTextRect;
  engine::Tween uiAnim, continueAnim;

  BOOST_DESCRIBE_CLASS(PvpStatisticalDialog, (Dialog<PvpStatisticalCtx>), (OnContinue), (),
                       (medal, nowTime, statistical, topContent, statisticalContent, speedParticle,
                        continueCanvas, continueTextRect))
};

}  // namespace racer::modes
