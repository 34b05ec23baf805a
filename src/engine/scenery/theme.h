#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/data/text_form.h"

namespace racer::engine {

// A model that is repeated along both edges of the track.
struct ThemeEdge {
  std::string model;
  float every = 4, offset = 0;
  BOOST_DESCRIBE_CLASS(ThemeEdge, (), (model, every, offset), (), ())
};

// How the land around a track looks: colors, light and models. Read from the theme.json files in
// assets/art/props/scenery; assets/art/props/format.md explains the members.
struct Theme {
  struct Sky {
    Color top, middle, bottom;
    BOOST_DESCRIBE_CLASS(Sky, (), (top, middle, bottom), (), ())
  };
  struct Fog {
    Color color;
    float near = 0, far = 0;
    BOOST_DESCRIBE_CLASS(Fog, (), (color, near, far), (), ())
  };
  struct Light {
    Color color;
    float power = 1, shadow = 0;
    Vector3 dir{0, 1, 0};  // toward the light, relative to the track's direction at the start
    BOOST_DESCRIBE_CLASS(Light, (), (color, power, shadow, dir), (), ())
  };
  struct Ambient {
    Color sky, ground;
    float power = 1;
    BOOST_DESCRIBE_CLASS(Ambient, (), (sky, ground, power), (), ())
  };
  struct Ground {
    Color near, far;
    std::vector<Color> patch;
    BOOST_DESCRIBE_CLASS(Ground, (), (near, far, patch), (), ())
  };
  struct Track {
    std::vector<Color> surface, kerb;  // two colors each, which alternate
    Color line;
    float band = 10, lineWidth = 0.15f, kerbWidth = 0.5f, kerbStep = 2;
    int lanes = 4;
    BOOST_DESCRIBE_CLASS(Track, (),
                         (surface, kerb, line, band, lineWidth, kerbWidth, kerbStep, lanes), (), ())
  };
  enum class Turn { track, along, random };  // named as in the files
  struct Piece {
    std::string model;
    float per100 = 0, from = 0, to = 0, radius = 0;
    Vector2 scale{1};
    Turn turn = Turn::random;
    std::optional<Vector2> up;  // range of heights, for things in the sky
    BOOST_DESCRIBE_CLASS(Piece, (), (model, per100, from, to, radius, scale, turn, up), (), ())
  };

  std::string theme, icon;
  int id = 0;
  Sky sky;
  Fog fog;
  Light light;
  Ambient ambient;
  Ground ground;
  Track track;
  std::optional<ThemeEdge> edge;
  std::vector<Piece> kit;
  BOOST_DESCRIBE_CLASS(Theme, (),
                       (theme, icon, id, sky, fog, light, ambient, ground, track, edge, kit), (),
                       ())
};
BOOST_DESCRIBE_ENUM(Theme::Turn, track, along, random)

const std::vector<Theme>& GetThemes();
// Find a theme by its name, such as "Farm", or by its id in the map table. Null if there is none.
const Theme* FindTheme(std::string_view name);
const Theme* FindTheme(int id);

}  // namespace racer::engine
