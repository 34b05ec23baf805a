#pragma once

#include "engine/scene/transform.h"
#include "engine/tween/tween.h"

namespace racer::ui {

// A page that introduces something new. Its image pops up first, then its text.
class IntroductionItem : public engine::Component {
 public:
  std::vector<engine::Tween> ShowAnim(float time);

 private:
  engine::Ref<engine::Transform> icon, text;

  BOOST_DESCRIBE_CLASS(IntroductionItem, (Component), (), (), (icon, text))
};

}  // namespace racer::ui
