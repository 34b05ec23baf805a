/*
 * Turns the command line into Options, or throws InvalidOption with a message for the user. Parse
 * looks up each name in a table of functions and passes the argument after it to the function
 * found, which writes into the options and returns whether the value is valid. Rules that involve
 * several options are checked after the loop, so the order of the arguments does not matter to
 * them.
 */
#include "app/options.h"

#include "engine/data/localisation.h"
#include "engine/data/text_form.h"
#include "engine/net/url.h"

namespace racer::app {
namespace {

bool ParseSize(std::string text, engine::Vector2& size) {
  // The vector is parsed with a comma between its numbers, so "1280x720" becomes "1280,720".
  std::replace(text.begin(), text.end(), 'x', ',');
  engine::Vector2 parsed;
  if (!engine::ParseText(text, parsed)) return false;
  // Checking before rounding down is enough: 1.5 passes and becomes 1, while 0.9 is refused and
  // never becomes 0. `size` keeps its old value on failure.
  if (parsed.x < 1 || parsed.y < 1 || parsed.x > 8192 || parsed.y > 8192) return false;
  size = glm::floor(parsed);
  return true;
}

// Parses "1280x720,540x960": the initial size of the window, then the later sizes.
bool ParseSizes(Options& options, const std::string& text) {
  const std::size_t comma = text.find(',');
  if (!ParseSize(text.substr(0, comma), options.size)) return false;
  // Without a comma, `comma` is npos: the whole text was the first size, and the loop does not
  // run.
  for (std::size_t at = comma; at != text.npos; at = text.find(',', at + 1)) {
    // For the last size the inner find returns npos. The count is then far larger than the rest of
    // the text, and substr stops at the end.
    const std::string one = text.substr(at + 1, text.find(',', at + 1) - at - 1);
    if (!ParseSize(one, options.laterSizes.emplace_back())) return false;
  }
  return true;
}

// Checks the address, and removes trailing slashes so that paths can be appended.
std::string ParseServer(std::string address) {
  while (address.ends_with('/')) address.pop_back();
  const auto url = engine::ParseUrl(address);
  if (!url || !url->scheme.starts_with("http")) {
    throw InvalidOption(fmt::format(
        "\"{}\" is not a server address; use one like https://example.com or http://127.0.0.1:{}",
        address, Options::DefaultPort));
  }
  if (!engine::IsAllowed(*url)) {
    throw InvalidOption(address + " is on another machine and needs https://");
  }
  return address;
}

// Stores an option's value. Returns false if the value is invalid.
using Taker = bool (*)(Options& options, const std::string& value);

// The member is a template argument, so each option gets a plain function that fits Taker. The
// assignment also converts the string to a path where the member is one.
template <auto member>
bool Keep(Options& options, const std::string& value) {
  options.*member = value;
  return true;
}

const std::unordered_map<std::string_view, Taker> takers = {
    {"--picture", &Keep<&Options::picture>},
    {"--out", &Keep<&Options::out>},
    {"--sheet", &Keep<&Options::sheet>},
    {"--film", &Keep<&Options::film>},
    {"--tour", &Keep<&Options::tour>},
    {"--state", &Keep<&Options::state>},
    {"--size", &ParseSizes},
    {"--time",
     [](Options& options, const std::string& value) {
       // emplace() creates the number that ParseText fills in. It stays set even if the value is
       // refused, which does not matter because Parse then throws.
       return engine::ParseText(value, options.seconds.emplace()) && options.seconds >= 0;
     }},
    {"--language",
     [](Options& options, const std::string& value) {
       options.language = value;
       return engine::FindLanguage(value) != nullptr;
     }},
    {"--server",
     [](Options& options, const std::string& value) {
       options.server = ParseServer(value);
       return true;
     }},
    {"--serve",
     [](Options& options, const std::string& value) {
       return engine::ParseText(value, options.serve.emplace()) && *options.serve >= 0 &&
              *options.serve <= 65535;
     }},
    {"--home", [](Options& options, const std::string& value) {
       // Resolves a relative folder now, so a later change of the working directory cannot move
       // it.
       options.home = std::filesystem::absolute(value);
       return true;
     }}};

}  // namespace

const char* const Options::Usage =
#include "app/usage.inc"
    ;

Options Options::Parse(const std::vector<std::string>& arguments) {
  Options options;
  for (std::size_t i = 0; i < arguments.size(); ++i) {
    const std::string& name = arguments[i];
    if (name == "--check") {
      options.checks = true;
      continue;
    }
    const auto taker = takers.find(name);
    if (taker == takers.end()) throw InvalidOption(name + " is unknown");
    // An argument that starts with "--" is the next option and not a value. So "--serve --home
    // data" serves on the default port, while "-5" is still passed on as a value.
    const bool hasValue = i + 1 < arguments.size() && !arguments[i + 1].starts_with("--");
    if (name == "--serve" && !hasValue) {
      options.serve = DefaultPort;
      continue;
    }
    if (!hasValue) throw InvalidOption(name + " needs a value");
    const std::string& value = arguments[++i];
    if (value.empty() || !taker->second(options, value)) {
      throw InvalidOption(fmt::format("{} cannot be \"{}\"", name, value));
    }
  }
  // The seconds are the step between a film's screenshots, and a step of 0 would never advance. If
  // --time is missing, the comparison is false and the film is accepted.
  if (!options.film.empty() && options.seconds == 0)
    throw InvalidOption("--film cannot have --time 0");
  // An option that replaces playing has to be listed here, or --server would be accepted together
  // with it.
  const bool isPlayed = options.picture.empty() && options.sheet.empty() && options.film.empty() &&
                        options.tour.empty() && !options.serve && !options.checks;
  if (!options.server.empty() && !isPlayed) throw InvalidOption("--server only works for playing");
  return options;
}

}  // namespace racer::app
