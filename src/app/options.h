#pragma once

#include <filesystem>
#include <optional>
#include <string>

#include "engine/math/math.h"

namespace racer::app {

// What the command line asks for; without arguments the game.
struct Options {
  // A dialog, template, model, athlete or theme to draw to the file, instead of playing.
  std::string picture;
  std::filesystem::path out = "picture.png";
  std::string state;     // the dialog's sample, or the state of the animation
  std::string language;  // its code; empty: the device's
  engine::Vector2 size{1080, 1920};
  std::optional<double> seconds;  // how long it lives before the picture is taken
  std::string server;             // the address of the servers; empty: the local one in the program
  std::filesystem::path tour;     // draw the tour's pictures into this folder, instead of playing

  static constexpr const char* Usage =
      "racer [--server https://ADDRESS]       play\n"
      "racer --picture NAME [--out FILE]     draw a dialog, template, model, athlete or theme\n"
      "      [--state NAME] [--language de] [--time SECONDS] [--size 1080x1920]\n"
      "racer --tour FOLDER                   draw a tour of the game as PNG files\n";
  // Nothing, when an argument is unknown or lacks its value.
  static std::optional<Options> Parse(int count, char** arguments);
};

}  // namespace racer::app
