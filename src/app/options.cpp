#include "app/options.h"

#include "engine/data/localisation.h"
#include "engine/data/text_form.h"
#include "engine/net/url.h"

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

// Without a slash at the end, so that paths can follow.
std::string ParseServer(std::string address) {
  while (address.ends_with('/')) address.pop_back();
  const auto url = engine::ParseUrl(address);
  if (!url || !url->scheme.starts_with("http")) {
    throw WrongOption(fmt::format(
        "\"{}\" is no server's address; one looks like https://example.com or http://127.0.0.1:{}",
        address, Options::DefaultPort));
  }
  if (!engine::IsAllowed(*url)) {
    throw WrongOption(address + " is on another machine and needs https://");
  }
  return address;
}

}  // namespace

Options Options::Parse(const std::vector<std::string>& arguments) {
  Options options;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    const bool hasValue = i + 1 < arguments.size() && !arguments[i + 1].starts_with("--");
    if (name == "--serve" && !hasValue) {
      options.serve = DefaultPort;
      continue;
    }
    if (!hasValue) throw WrongOption(name + " is unknown or lacks its value");
    const std::string& value = arguments[++i];
    bool isValid = !value.empty();
    if (name == "--picture") {
      options.picture = value;
    } else if (name == "--out") {
      options.out = value;
    } else if (name == "--sheet") {
      options.sheet = value;
    } else if (name == "--film") {
      options.film = value;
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
      options.server = ParseServer(value);
    } else if (name == "--serve") {
      isValid = engine::ParseText(value, options.serve.emplace()) && *options.serve >= 0 &&
                *options.serve <= 65535;
    } else if (name == "--home") {
      options.home = std::filesystem::absolute(value);
    } else if (name == "--tour") {
      options.tour = value;
    } else {
      throw WrongOption(name + " is unknown");
    }
    if (!isValid) throw WrongOption(fmt::format("{} cannot be \"{}\"", name, value));
  }
  return options;
}

}  // namespace racer::app
