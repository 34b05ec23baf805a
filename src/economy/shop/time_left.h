#pragma once

#include <string>

#include "engine/base/object.h"

namespace racer::engine {
class Text;
}

namespace racer::economy {

// Says on a label how much time is left, in step with all others that count to the same moment. The
// label stands in a kit/time_left or a chip of its own. Belongs to the view that shows it.
class TimeLeft : public engine::Tracked {
 public:
  static constexpr const char* Over = "--";

  ~TimeLeft() override { Stop(); }

  // The end is in server seconds; then the label shows the last text. Without an end (0) the chip
  // is hidden.
  void Start(engine::Text& label, const std::string& key, std::int64_t end,
             std::string over = Over);
  void Stop();

 private:
  void Show(std::int32_t seconds);

  engine::Ref<engine::Text> text;
  std::string countDownKey, overText;
};

}  // namespace racer::economy
