#pragma once

#include <map>
#include <string>
#include <vector>

#include "engine/scene/rect_transform.h"

namespace racer::engine {
class Graphic;
class Icon;
class Text;
}  // namespace racer::engine

// One segment of a row that splits an athlete's time by track type.
namespace racer::race {

class AthleteTrackTypeItem : public engine::Component {
 public:
  void Setup(const engine::Color& bgColor, const std::string& name, float length);

 private:
  void UpdateLength();

  engine::Ref<engine::Graphic> bg, bgBorder;
  engine::Ref<engine::RectTransform> bgRect, allRect, bgBorderRect;
  engine::Ref<engine::Text> nameText;

  BOOST_DESCRIBE_CLASS(AthleteTrackTypeItem, (Component), (), (),
                       (bg, bgBorder, bgRect, allRect, bgBorderRect, nameText))
};

// The name of a track type, in its color.
class AthleteTrackTitleItem : public engine::Component {
 public:
  void Setup(const engine::Color& bgColor, const std::string& name);

 private:
  engine::Ref<engine::Graphic> bg;
  engine::Ref<engine::Text> nameText;

  BOOST_DESCRIBE_CLASS(AthleteTrackTitleItem, (Component), (), (), (bg, nameText))
};

class AthleteTrackTimeItem : public engine::Component {
 public:
  // `mapRes` maps each track type to a length. Lengths that sum to `maxlength` fill the row.
  void Setup(const std::map<int, float>& mapRes, int modelId, float maxlength, float fullLength,
             int rank, float time);

 private:
  engine::Ref<engine::Icon> attrIcon;
  engine::Ref<AthleteTrackTypeItem> itemPerb;
  engine::Ref<engine::Text> rankText, timeText;
  engine::Ref<engine::SceneObject> itemParent;
  std::vector<engine::Color> MapColor;  // by track type

  BOOST_DESCRIBE_CLASS(AthleteTrackTimeItem, (Component), (), (),
                       (attrIcon, itemPerb, rankText, timeText, itemParent, MapColor))
};

}  // namespace racer::race
