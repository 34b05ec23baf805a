#pragma once

#include <cstdint>

#include "net/config/player_records.h"

namespace racer::athletes {

// One entry of a list of athletes to choose from. The list and the cell that shows it share it.
struct SelectAthleteControl {
  enum Mark { NoIcon = 0, Chosen = 1, NotOwned = 2 };  // what stands on a masked cell

  std::int32_t Id = 0;     // of the athlete, or of a species that the player does not have
  std::int32_t Power = 0;  // in hundredths
  bool IsAthleteId = true;
  bool SelectBorder = false, SelectMask = false;
  int SelectType = Chosen;
  bool RecommendTip = false, RecommendRotateAnim = false;
  bool Sleep = false;                                               // rests, so it can't run
  bool Home = false;                                                // is busy in the player's home
  net::GuidePipelineType GuideType = net::GuidePipelineType::None;  // what may point at the cell
  int GuideStep = 0;

  SelectAthleteControl() = default;
  SelectAthleteControl(std::int32_t id, bool mask, bool border)
      : Id(id), SelectBorder(border), SelectMask(mask) {}
  void SelectWithMask(bool select) { SelectMask = SelectBorder = select; }
};

}  // namespace racer::athletes
