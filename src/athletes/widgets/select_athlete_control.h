#pragma once

#include <cstdint>

#include "net/config/player_records.h"

namespace racer::athletes {

// An entry in a list of athletes to choose from. Shared by the list and the cell that shows it.
struct SelectAthleteControl {
  enum Mark { NoIcon = 0, Chosen = 1, NotOwned = 2 };  // the icon on a masked cell

  std::int32_t Id = 0;     // of the athlete, or of a species that the player does not have
  std::int32_t Power = 0;  // 100 times the displayed value
  bool IsAthleteId = true;
  bool SelectBorder = false, SelectMask = false;
  int SelectType = Chosen;
  bool RecommendTip = false, RecommendRotateAnim = false;
  bool Sleep = false;                                               // resting, so it can't race
  bool Home = false;                                                // busy in the player's home
  net::GuidePipelineType GuideType = net::GuidePipelineType::None;  // guide that points here
  int GuideStep = 0;

  SelectAthleteControl() = default;
  SelectAthleteControl(std::int32_t id, bool mask, bool border)
      : Id(id), SelectBorder(border), SelectMask(mask) {}
  void SelectWithMask(bool select) { SelectMask = SelectBorder = select; }
};

}  // namespace racer::athletes
