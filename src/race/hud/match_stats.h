#pragma once

#include <array>
#include <map>
#include <string>
#include <vector>

#include "engine/scene/rect_transform.h"
#include "proto/battle_response.pb.h"
#include "race/hud/hud_tools.h"

namespace racer::engine {
class Graphic;
class Text;
}  // namespace racer::engine
namespace racer::ui {
class WrappedSlider;
}

// An athlete's stats as sent by the server, with one bar for each type.
namespace racer::race {

// One of the arrows that show whether a bar is rising or falling.
class MatchProgressArrow : public engine::Component {
 public:
  void Setup(bool left);

 private:
  // The first `color` and `rotation` are for falling bars, the second for rising bars.
  engine::Ref<engine::Graphic> arrowImg;
  std::vector<engine::Color> color;
  std::vector<engine::Vector3> rotation;

  BOOST_DESCRIBE_CLASS(MatchProgressArrow, (Component), (), (), (arrowImg, color, rotation))
};

// The look of the bar for one type of progress.
struct MatchProgSliderPreset {
  int Type = 0;
  std::string Icon;
  std::string TextFormat;  // format of the value; empty: the plain number
  std::string Face;        // the bar's look in the style guide
};
BOOST_DESCRIBE_STRUCT(MatchProgSliderPreset, (), (Type, Icon, TextFormat, Face))

class MatchProgressSlider : public engine::Component {
 public:
  void Setup(const response::ProgressState& progress);
  void UpdateProgress(const response::ProgressState& progress);

  void OnUpdate() override;

 private:
  static constexpr int MaxArrows = 10;

  void SetProgressText(const response::ProgressState& progress);
  void UpdateArrow(int arrowType);
  const MatchProgSliderPreset& FindPreset(int type) const;

  engine::Ref<engine::Icon> iconImg;
  std::vector<MatchProgSliderPreset> presetArray;  // the first preset is also the default
  engine::Ref<ui::WrappedSlider> slider;
  engine::Ref<MatchProgressArrow> arrowPre;
  engine::Ref<engine::SceneObject> arrowParent;

  std::vector<engine::Ref<MatchProgressArrow>> arrowList;
  std::string textFormat;
  SmoothedValue value;

  BOOST_DESCRIBE_CLASS(MatchProgressSlider, (Component), (), (),
                       (iconImg, presetArray, slider, arrowPre, arrowParent))
};

// The bars of one athlete, sorted by type.
class MatchStatsInfo : public engine::Component {
 public:
  void UpdateSlider(const response::ProgressState& progress);
  void ClearSlider();

 private:
  engine::Ref<MatchProgressSlider> sliderPre;
  engine::Ref<engine::SceneObject> sliderParent;
  std::map<int, engine::Ref<MatchProgressSlider>> sliderDict;  // by type

  BOOST_DESCRIBE_CLASS(MatchStatsInfo, (Component), (), (), (sliderPre, sliderParent))
};

// A rank and the number of athletes, for cards: "3" and "/8".
class MatchStateRank : public engine::Component {
 public:
  void SetRank(int rank, int totalCount);

 private:
  engine::Ref<engine::Text> rankTotalText, rankNumberText;

  BOOST_DESCRIBE_CLASS(MatchStateRank, (Component), (), (), (rankTotalText, rankNumberText))
};

}  // namespace racer::race
