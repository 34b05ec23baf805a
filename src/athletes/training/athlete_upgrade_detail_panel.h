#pragma once

#include <string>
#include <vector>

#include "engine/math/math.h"
#include "engine/scene/scene_object.h"
#include "engine/tween/tween.h"
#include "roster/athletes/athlete_info.h"

namespace racer::engine {
class Icon;
class Text;
}  // namespace racer::engine
namespace racer::ui {
class WrappedSlider;
}

namespace racer::athletes {

// The color and face of the chance, from `RateStart` percent on.
struct UpgradeRateColor {
  int RateStart = 0;
  engine::Color Color;
  std::string Face;
};
BOOST_DESCRIBE_STRUCT(UpgradeRateColor, (), (RateStart, Color, Face))

// Shows what another star would improve, and the chance of gaining it with the selected partners.
class AthleteUpgradeDetailPanel : public engine::Component {
 public:
  bool InHighRate = false;
  std::int32_t RequirePoints = 0;
  int Rate = 0;  // percent

  void Setup(const roster::AthleteBasicInfo& info) {
    SetData(info);
    SetView();
  }
  void SetData(const roster::AthleteBasicInfo& info);
  void SetView();
  void UpdateRate(const std::vector<std::int32_t>& athleteIds);
  // The points that a partner contributes.
  std::int32_t GetPoints(const roster::AthleteInfo& partner) const;

  void OnDestroyed() override { rateAnimTween.Kill(); }

 private:
  void ShowRate(int rate);
  const UpgradeRateColor& GetLook(int rate) const;

  engine::Ref<engine::Text> rateText, rateShadowText;
  engine::Ref<ui::WrappedSlider> rateBar;
  std::vector<UpgradeRateColor> rateColors;               // ascending
  engine::Ref<engine::Text> lowStarArray, highStarArray;  // now, and with the new star
  engine::Ref<engine::Text> lowStatsGain, highStatsGain;
  engine::Ref<engine::Text> lowSkillLv, highSkillLv;
  engine::Ref<engine::Text> lowPower, highPower;
  engine::Ref<engine::Icon> lowLv, highLv;  // grades of the power

  roster::AthleteBasicInfo basicInfo;
  int shownRate = 0;
  engine::Tween rateAnimTween;

  BOOST_DESCRIBE_CLASS(AthleteUpgradeDetailPanel, (Component), (), (),
                       (rateText, rateShadowText, rateBar, rateColors, lowStarArray, highStarArray,
                        lowStatsGain, highStatsGain, lowSkillLv, highSkillLv, lowPower, highPower,
                        lowLv, highLv))
};

}  // namespace racer::athletes
