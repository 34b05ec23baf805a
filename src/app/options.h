#pragma once

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/math/math.h"

namespace racer::app {

// Thrown if the command line is invalid. The message says why.
class InvalidOption : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

// The parsed command line. Without arguments, the game is played.
struct Options {
  // The name of a dialog, template, model, athlete, track or theme to draw to `out`, instead of
  // playing. If `film` is set, this is the theme or the map of the race.
  std::string picture;
  std::filesystem::path sheet;  // draw all dialogs into this file, instead of playing
  std::filesystem::path film;   // draw a whole race into this file, instead of playing
  std::filesystem::path out = "picture.png";
  std::string state;     // the dialog's sample, the animation state or the tour's stage to show
  std::string language;  // language code; empty: the device's language
  engine::Vector2 size{1080, 1920};
  std::vector<engine::Vector2> laterSizes;  // sizes that the window takes while the dialog is open
  std::optional<double> seconds;            // until the screenshot; in a film, between screenshots
  std::string server;          // address of the server; empty: a server within the program
  bool checks = false;         // check the assets, instead of playing
  std::optional<int> serve;    // run a server for other players on this port, instead of playing
  std::filesystem::path home;  // folder for the player's data; empty: the default
  std::filesystem::path tour;  // draw a tour of the game into this folder, instead of playing

  static constexpr int DefaultPort = 7350;  // of --serve
  static const char* const Usage;
  // Throws InvalidOption.
  static Options Parse(const std::vector<std::string>& arguments);
};

}  // namespace racer::app
