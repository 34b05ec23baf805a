/*
 * Gives the server typed access to the rules of trophy races and of the first race, which Get
 * returns as one shared, constant object. The nested types mirror the nesting of the JSON, and
 * their descriptions make the fields known to reflection. A new field must therefore be added to
 * the description of its type as well.
 */
#pragma once

#include <cstdint>
#include <map>
#include <vector>

#include "core/items/reward_data.h"
#include "server/table.h"

namespace racer::server {

// The tracks, rivals and rewards of trophy races: assets/server/races.json.
struct RaceRules {
  // In Track and Power, `trophy` is the number of trophies from which the entry applies.
  struct Track {
    int mapId = 0;
    std::int64_t trophy = 0;
    BOOST_DESCRIBE_CLASS(Track, (), (mapId, trophy), (), ())
  };
  struct Power {
    std::int64_t trophy = 0;
    float power = 0;
    BOOST_DESCRIBE_CLASS(Power, (), (trophy, power), (), ())
  };
  struct Ticket {
    // Must be sorted by rising `trophy`: ChooseTrack takes the last open entry for the most
    // recently unlocked one. With a single open track, nothing would be left after it excludes the
    // last track.
    std::vector<Track> maps;
    std::vector<Power> recommendPower;
    BOOST_DESCRIBE_CLASS(Ticket, (), (maps, recommendPower), (), ())
  };
  // StartNovice uses this track and power for a race at 0 trophies, whatever the player owns.
  struct FirstRace {
    int mapId = 0;
    // In the points that players see, like the powers that FillField receives for trophy races.
    float rivalPower = 0;
    std::vector<core::RewardData> rewards;
    BOOST_DESCRIBE_CLASS(FirstRace, (), (mapId, rivalPower, rewards), (), ())
  };
  struct TrophyChange {
    std::map<int, std::vector<int>> fromStage;  // by stage, then by place
    BOOST_DESCRIBE_CLASS(TrophyChange, (), (fromStage), (), ())
  };
  struct League {
    int fromStage = 0, percentForThreeStages = 0;
    BOOST_DESCRIBE_CLASS(League, (), (fromStage, percentForThreeStages), (), ())
  };
  struct Streak {
    int fromWin = 0;
    core::RewardData reward;
    BOOST_DESCRIBE_CLASS(Streak, (), (fromWin, reward), (), ())
  };
  struct Photo {
    double withinSeconds = 0;
    core::RewardData reward;
    BOOST_DESCRIBE_CLASS(Photo, (), (withinSeconds, reward), (), ())
  };
  struct Reward {
    std::vector<int> percentByRank;
    League league;
    Streak streak;
    Photo photo;
    BOOST_DESCRIBE_CLASS(Reward, (), (percentByRank, league, streak, photo), (), ())
  };
  Ticket ticket;
  FirstRace firstRace;
  TrophyChange trophyChange;
  Reward reward;
  BOOST_DESCRIBE_CLASS(RaceRules, (), (ticket, firstRace, trophyChange, reward), (), ())

  static const RaceRules& Get() { return GetServerRules<RaceRules, "races.json">(); }
};

}  // namespace racer::server
