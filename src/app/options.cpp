#include "app/options.h"

#include "engine/data/localisation.h"
#include "engine/data/text_form.h"

namespace racer::app {
namespace {

bool ParseSize(std::string text, engine::Vector2& size) {
  std::replace(text.begin(), text.end(), 'x', ',');
  engine::Vector2 parsed;
  if (!engine::ParseText(text, parsed)) return false;
  if (parsed.x < 1 || parsed.y < 1 || parsed.x > 8192 || parsed.y > 8192) return false;
  size = glm::floor(parsed);
  return true;
}

}  // namespace

std::optional<Options> Options::Parse(int count, char** arguments) {
  Options options;
  for (int i = 1; i < count; i += 2) {
    if (i + 1 >= count) return std::nullopt;
    const std::string_view name = arguments[i];
    const std::string value = arguments[i + 1];
    bool isValid = !value.empty();
    if (name == "--picture") {
      options.picture = value;
    } else if (name == "--out") {
      options.out = value;
    } else if (name == "--state") {
      options.state = value;
    } else if (name == "--size") {
      isValid = ParseSize(value, options.size);
    } else if (name == "--time") {
      isValid = engine::ParseText(value, options.seconds.emplace()) && options.seconds >= 0;
    } else if (name == "--language") {
      options.language = value;
      isValid = engine::FindLanguage(value);
    } else if (name == "--server") {
      options.server = value;
    } else if (name == "--tour") {
      options.tour = value;
    } else {
      return std::nullopt;
    }
    if (!isValid) return std::nullopt;
  }
  return options;
}

}  // namespace racer::app
