#pragma once

#include "engine/scene/rect_transform.h"

namespace racer::engine {
class Graphic;
class Text;
}  // namespace racer::engine

namespace racer::race {

// A line of the announcer's commentary. The newest line is white, older lines are gray.
class BroadcastItem : public engine::Component {
 public:
  // Also adapts the height to the text.
  void SetDetail(const std::string& value, int announcerId);
  void SetLight(int announcerId);
  void SetGray();
  engine::Rect GetTransformRect() const { return GetRect().GetLocalRect(); }

 private:
  void SetColor(const engine::Color& color);

  engine::Ref<engine::Graphic> line;
  engine::Ref<engine::Text> broadcastDetail;

  BOOST_DESCRIBE_CLASS(BroadcastItem, (Component), (), (), (line, broadcastDetail))
};

}  // namespace racer::race
