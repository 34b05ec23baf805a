#pragma once

#include <filesystem>
#include <optional>
#include <stdexcept>
#include <string>
#include <vector>

#include "engine/math/math.h"

namespace racer::app {

// Says what is wrong with the command line.
class WrongOption : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};

// What the command line asks for; without arguments the game.
struct Options {
  // A dialog, template, model, athlete or theme to draw to the file, instead of playing.
  std::string picture;
  std::filesystem::path sheet;  // draw all dialogs into this file, instead of playing
  std::filesystem::path film;   // draw a whole race into this file, instead of playing
  std::filesystem::path out = "picture.png";
  std::string state;     // the dialog's sample, the state of the animation or the tour's stage
  std::string language;  // its code; empty: the device's
  engine::Vector2 size{1080, 1920};
  std::vector<engine::Vector2> laterSizes;  // that the window takes on while the dialog stands
  std::optional<double> seconds;            // how long it lives before the picture is taken
  std::string server;          // the address of the servers; empty: the local one in the program
  bool checks = false;         // tell the mistakes in the assets, instead of playing
  std::optional<int> serve;    // open the world for other games on this port, instead of playing
  std::filesystem::path home;  // what is kept stands here; empty: in the user's own place
  std::filesystem::path tour;  // draw a tour of the game into this folder, instead of playing

  static constexpr int DefaultPort = 7350;  // of --serve
  static const char* const Usage;
  // Throws WrongOption.
  static Options Parse(const std::vector<std::string>& arguments);
};

}  // namespace racer::app
