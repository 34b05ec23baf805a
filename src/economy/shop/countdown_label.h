#pragma once

#include <string>

#include "engine/base/object.h"

namespace racer::engine {
class Text;
}

namespace racer::economy {

// Shows the time left on a label. Labels with the same key and end tick together. The label's
// parent must be a chip of its own, such as kit/time_left, because the parent is hidden if there is
// no end. Make the CountdownLabel a member of the view that shows it.
class CountdownLabel : public engine::Tracked {
 public:
  static constexpr const char* Over = "--";

  ~CountdownLabel() override { Stop(); }

  // `end` is in server seconds. After that, the label shows `over`. If `end` is 0, the chip is
  // hidden.
  void Start(engine::Text& label, const std::string& key, std::int64_t end,
             std::string over = Over);
  void Stop();

 private:
  void Show(std::int32_t seconds);

  engine::Ref<engine::Text> text;
  std::string countDownKey, overText;
};

}  // namespace racer::economy
