#pragma once

#include <functional>

#include "engine/scene/transform.h"
#include "engine/tween/tween.h"

namespace racer::engine {
class Text;
}

namespace racer::home {

// Counts down over a game: 3, 2, 1, GO! Hidden before and after.
class CountDown : public engine::Component {
 public:
  // By itself, a number a second; the action runs at its end.
  void StartCountDown(int second, std::function<void()> onComplete);
  // One of its steps; 0 is the signal to start.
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
