#pragma once

#include <functional>

#include "engine/scene/transform.h"
#include "engine/tween/tween.h"

namespace racer::engine {
class Text;
}

namespace racer::home {

// The countdown before a game: 3, 2, 1, GO! Hidden before and after it.
class CountDown : public engine::Component {
 public:
  // Counts down by itself, one number per second. `onComplete` runs at the end.
  void StartCountDown(int second, std::function<void()> onComplete);
  // Shows a single step; 0 is the start signal.
  void ShowStep(int value);
  void Hide();

  void OnCreated() override;
  void OnDestroyed() override { countDownAnim.Kill(); }

 private:
  void ShowNumber(int value);
  engine::Tween Pop();

  engine::Ref<engine::Text> countDownIcon;
  engine::Tween countDownAnim;
  float restY = 0;

  BOOST_DESCRIBE_CLASS(CountDown, (Component), (), (), (countDownIcon))
};

}  // namespace racer::home
