#pragma once

#include <string>

#include "engine/scene/scene_object.h"
#include "net/ws/pb.h"

namespace racer::engine {
class Icon;
class Text;
}  // namespace racer::engine

namespace racer::modes {

// A record time and the athlete that ran it. Template: Race/best_record.
class BestRecordEntry : public engine::Component {
 public:
  void Setup(const pb::BestRecord& record, const std::string& prefix = {});

 private:
  engine::Ref<engine::Text> timeText, prefixText;  // the prefix may be missing
  engine::Ref<engine::Icon> head;
  engine::Ref<engine::SceneObject> headView, content, emptyContent;

  BOOST_DESCRIBE_CLASS(BestRecordEntry, (Component), (), (),
                       (timeText, prefixText, head, headView, content, emptyContent))
};

}  // namespace racer::modes
