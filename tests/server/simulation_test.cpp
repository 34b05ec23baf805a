/*
 * Runs whole races without a game and checks their rules and their balance. Tests usually take a
 * field of eight equal athletes, change one of them, and step a race with a fixed seed until it is
 * over, reading the frames that Step returns or the runners themselves. Where chance matters, many
 * races are added up and compared with wide limits. The room tests send and receive messages
 * around such a race, and the announcer tests pass the frames on to an Announcer. Units are
 * numbered from 1, so the first entrant is unit 1.
 */
#include <gtest/gtest.h>

#include <algorithm>
#include <map>
#include <set>

#include "net/push/map_entries.h"
#include "proto/battle_request.pb.h"
#include "proto/message.pb.h"
#include "race/room/unit_states.h"
#include "server/battle/battle_room.h"

namespace racer::server {
namespace {

// Eight foxes with the same stats, except that unit 4 has the given advantage.
std::vector<Entrant> MakeField(float advantage) {
  std::vector<Entrant> field(8);
  for (Entrant& entrant : field) {
    auto& basic = *entrant.athlete.mutable_athletebasicinfo();
    basic.set_modelid(2102);
    for (const int stat : {1, 2, 3}) {
      auto& entry = *basic.add_statscurrmap();
      entry.set_key(stat);
      // With an advantage of 1.2, the stats of unit 4 are 24000 and those of the others 20000. The
      // comparison of addresses finds the fourth entrant, at index 3.
      entry.set_value(static_cast<int>(20000 * (&entrant == &field[3] ? advantage : 1)));
    }
    // The ids are the indexes as text, so unit 1 belongs to user "0". The room tests rely on this.
    entrant.userId = std::to_string(&entrant - field.data());
  }
  return field;
}

// The outcome of simulated races on all maps.
struct Season {
  int races = 0, wins = 0;  // wins: of unit 4
  // The first race replaces both start values. The spread adds up the time between the first and
  // the last runner of each race.
  double shortest = 1000, longest = 0, spread = 0;
};
Season RunSeason(float advantage) {
  Season season;
  for (const net::MapData& map : RaceTables::Get().maps.MapData) {
    for (std::uint64_t seed = 1; seed <= 5; ++seed) {
      RaceSimulation race(map, MakeField(advantage), seed);
      while (!race.IsOver() && race.GetFrameId() < 2000) race.Step();
      // A race that has not ended after 2000 frames, or 200 seconds, is left out. The number of
      // races then falls short of the expected one, which fails the test.
      if (!race.IsOver()) continue;
      // The finishes are in the order of arrival, so the front is the winner and the back is the
      // last.
      const auto& finishes = race.GetFinishes();
      const double first = finishes.front().allspeedtime(), last = finishes.back().allspeedtime();
      ++season.races;
      season.wins += finishes.front().entitynumber() == 4;
      season.shortest = std::min(season.shortest, first);
      season.longest = std::max(season.longest, last);
      season.spread += last - first;
    }
  }
  return season;
}

TEST(BattleSimulation, RacesAreCloseAndFavorStrongerAthletes) {
  const Season even = RunSeason(1), uneven = RunSeason(1.2f);
  for (const Season& season : {even, uneven}) {
    // Five seeds on each of 13 maps. A new map changes this number.
    EXPECT_EQ(season.races, 65);
    EXPECT_GT(season.shortest, 40);
    EXPECT_LT(season.longest, 90);
    EXPECT_LT(season.spread / season.races, 4);
  }
  // With equal chances, unit 4 would win about 8 of 65 races, so the limit leaves room for luck.
  // With the advantage it must win more than 40.
  EXPECT_LT(even.wins, 25);
  EXPECT_GT(uneven.wins, 40);
  EXPECT_LT(uneven.wins, 65);  // rivals can still win
}

// Players watch their athlete most closely there.
TEST(BattleSimulation, RunnersDoNotSwerveBeforeTheFinish) {
  // Smaller movements than this do not count as a turn, or every slight wobble would be one.
  constexpr float Sprint = 60, Visible = 0.25f;  // meters
  int sprint = 0, earlier = 0;  // how often runners turn from left to right or back
  for (const net::MapData& map : RaceTables::Get().maps.MapData) {
    RaceSimulation race(map, MakeField(1), 7);
    std::map<int, std::pair<float, bool>> ways;  // the farthest side on the way, and whether right
    while (!race.IsOver()) {
      race.Step();
      for (const auto& runner : race.GetRunners()) {
        // A new runner starts with side 0 and the way to the left.
        auto& [farthest, isRight] = ways[runner->unitId];
        // Positive while the runner goes on in its direction. If it runs to the right and was at
        // 1.0, side 0.9 gives -0.1, which is no turn, and 1.0 is kept. Side 0.7 gives -0.3: the
        // runner has turned, and the next way is measured from 0.7. Slow movements back therefore
        // add up.
        const float step = isRight ? runner->side - farthest : farthest - runner->side;
        const bool turns = step < -Visible;
        if (step > 0 || turns) farthest = runner->side;
        if (!turns) continue;
        isRight = !isRight;
        const float left = runner->around.left;
        // Compares two stretches of equal length: the last 60 meters and the 60 before them. Turns
        // farther from the finish are ignored.
        if (left < 2 * Sprint) ++(left < Sprint ? sprint : earlier);
      }
    }
  }
  EXPECT_LT(sprint, 3 * earlier);
}

// The game relies on an event being in the same frame as the change that it causes.
TEST(BattleSimulation, EventsAreInTheFrameOfTheirEffect) {
  const net::MapData& map = *RaceTables::Get().FindMap(103);
  // The twin has the same map, field and seed and gets the same successful calls, so its frames
  // must be equal byte by byte.
  RaceSimulation race(map, MakeField(1), 7), twin(map, MakeField(1), 7);
  race.FindRunner(1)->AddItem(122, 1);
  twin.FindRunner(1)->AddItem(122, 1);
  std::map<int, int> status;
  int broken = 0, whistles = 0, rockets = 0, skills = 0;
  while (!race.IsOver()) {
    if (race.GetFrameId() == 300) {
      EXPECT_TRUE(race.FindRunner(1)->UseItem(122));
      // The only rocket has been used, so a second use is refused. The twin does not try it, so
      // the comparison of frames also shows that the refused use has no effect on the race.
      EXPECT_FALSE(race.FindRunner(1)->UseItem(122));
      twin.FindRunner(1)->UseItem(122);
    }
    const response::FrameState frame = race.Step();
    ASSERT_EQ(frame.SerializeAsString(), twin.Step().SerializeAsString());
    for (const auto& entry : frame.specialobjectmap()) {
      const bool isBroken = entry.value().status() == response::Die;
      // A broken object can stay in later frames as broken. Its last status is remembered, so only
      // the first such frame counts and is searched for the event.
      if (!isBroken || std::exchange(status[entry.key()], response::Die) == response::Die) continue;
      ++broken;
      EXPECT_TRUE(
          std::ranges::any_of(frame.eventtrigger(), [&](const response::EventTrigger& event) {
            return event.effecttype() == response::ObjectDie && event.effectid() == entry.key();
          }));
    }
    for (const auto& entry : frame.unitstatemap()) {
      // Until then the athletes wait for the start and must not have moved.
      if (frame.frameid() < 131) {
        EXPECT_EQ(entry.value().naturalskilldurationstate().naturalskillstate(), 3);
        EXPECT_EQ(entry.value().distanceall(), 0);
      }
      for (const auto& state : entry.value().skillbuffstate()) {
        // Adds one when an effect begins and subtracts one when it ends, so the sums tell how many
        // are still active. All rockets must have ended by the finish, but each of the eight
        // runners may still be whistling.
        const int change = state.stateflag() == 1 ? 1 : state.stateflag() == 2 ? -1 : 0;
        if (state.statetype() == 3) whistles += change;
        if (state.statetype() == 2) rockets += change;
        // Ids of skills end in 09, as 2109 does; this also keeps traits out of the count.
        if (state.statetype() == 0 && state.skillid() % 100 == 9) ++skills;
      }
    }
  }
  EXPECT_GT(broken, 0);
  EXPECT_GT(skills, 8);
  EXPECT_EQ(rockets, 0);  // each one that began has ended
  EXPECT_LE(whistles, 8);
}

TEST(BattleSimulation, WolfRollsItsDieBeforeItRunsFaster) {
  // The level of the skill allows four uses and the trait adds two.
  constexpr int SecondFrames = 10, Wolf = 502, Stars = 7, DoubleTalent = 1826, Uses = 4 + 2;
  std::vector<Entrant> field = MakeField(1);
  auto& basic = *field[0].athlete.mutable_athletebasicinfo();
  basic.set_modelid(Wolf);
  field[0].athlete.add_skills()->set_lv(Stars);
  auto& trait = *basic.add_traitmap();
  trait.set_key(DoubleTalent);
  trait.set_value(4);
  RaceSimulation race(*RaceTables::Get().FindMap(102), field, 1);
  int rolled = 0, rolledAt = 0, skills = 0;
  while (!race.IsOver()) {
    const response::FrameState frame = race.Step();
    const response::UnitState& own = *race::FindUnitState(frame.unitstatemap(), 1);
    for (const response::SkillAndBuffState& state : own.skillbuffstate()) {
      if (state.statetype() != 0 || state.skillid() % 100 != 9) continue;
      // The number on the die is sent when the skill is being prepared and must be repeated when
      // it takes effect. The frame is remembered to measure the time between the two, which must
      // be more than ten frames.
      if (state.stateflag() == static_cast<int>(race::SkillFlagType::Prepare)) {
        rolled = static_cast<int>(state.effectvalue());
        rolledAt = frame.frameid();
        EXPECT_GE(rolled, 1);
        EXPECT_LE(rolled, 6);
      } else if (state.stateflag() == static_cast<int>(race::SkillFlagType::SkillEnter)) {
        EXPECT_EQ(state.effectvalue(), rolled);
        EXPECT_GT(frame.frameid() - rolledAt, SecondFrames) << "the die rolls for a second";
        ++skills;
      }
    }
  }
  EXPECT_EQ(skills, Uses) << "must hurry, because the die takes its time";
}

TEST(BattleSimulation, SkillsDoWhatTheirDescriptionsPromise) {
  constexpr int Sunny = 102, Digby = 302, Kiki = 402, Waddles = 1002, Barley = 1402;
  for (const int species : {Sunny, Digby, Kiki, Waddles, Barley}) {
    SCOPED_TRACE(species);
    int skillFrames = 0, bumps = 0, obstacles = 0, tired = 0;
    // Bumps and obstacles are matters of chance, so 20 races are added up to give them a chance to
    // occur.
    for (std::uint64_t seed = 1; seed <= 20; ++seed) {
      std::vector<Entrant> field = MakeField(1);
      field[0].athlete.mutable_athletebasicinfo()->set_modelid(species);
      RaceSimulation race(*RaceTables::Get().FindMap(103), field, seed);
      for (double stamina = 0; !race.IsOver();) {
        const response::FrameState frame = race.Step();
        const response::UnitState& own = *race::FindUnitState(frame.unitstatemap(), 1);
        // The stamina is updated in each frame, before frames without an active skill are skipped.
        // A drop is therefore always measured against the frame directly before.
        const double before = std::exchange(stamina, own.hpprogressstate().progressvalue());
        const int phase = own.naturalskilldurationstate().naturalskillstate();
        if (phase != static_cast<int>(race::SkillFlagType::SkillEnter)) continue;
        ++skillFrames;
        tired += stamina < before;
        for (const response::EventTrigger& event : frame.eventtrigger()) {
          // Counts collisions that affect unit 1, and below them the obstacles that it runs into
          // itself.
          bumps += event.effecttype() == response::Collision && event.effectid() == 1;
          obstacles += event.triggerid() == 1 &&
                       std::ranges::count(event.triggeractiveviewlist(), response::Attacked_Lean,
                                          &response::ActiveView::activeviewid) > 0;
        }
      }
    }
    // Without enough frames with an active skill, the zeros expected below would prove nothing.
    EXPECT_GT(skillFrames, 200);
    // Barley may be bumped but must not lose stamina. The others must not be bumped, and all of
    // them except Sunny must not hit obstacles either.
    if (species != Barley) EXPECT_EQ(bumps, 0);
    if (species != Barley && species != Sunny) EXPECT_EQ(obstacles, 0);
    if (species == Barley) EXPECT_EQ(tired, 0);
  }
}

// Returns the current state of an athlete.
response::UnitState Describe(const RaceSimulation& race, int unitId) {
  response::UnitState state;
  race.FindRunner(unitId)->Describe(state);
  return state;
}
// The arrow at the stamina bar points down while the athlete whistles, so a negative type is taken
// as the sign for it.
bool IsWhistling(const RaceSimulation& race, int unitId) {
  return Describe(race, unitId).hpprogressstate().arrowtype() < 0;
}

TEST(BattleSimulation, HeldWhistlePausesForBreath) {
  std::vector<Entrant> field = MakeField(1);
  field[0].hasPlayer = true;
  RaceSimulation race(*RaceTables::Get().FindMap(103), field, 7);
  int blown = 0;
  for (bool was = false; !race.IsOver(); race.Step()) {
    // The player never lets go, so each pause must come from the athlete itself.
    race.FindRunner(1)->SetWhistle(true);
    const bool is = IsWhistling(race, 1);
    const response::UnitState state = Describe(race, 1);
    const response::ProgressState& breath = state.hpprogressstate();
    // With a stamina of 100 at most, a silent athlete below 9 must be out of breath, and a new
    // whistle may only begin above 28. The gap between the two keeps the whistle from flickering
    // on and off.
    if (!is && breath.progressvalue() < 0.09 * breath.progressmaxvalue()) {
      EXPECT_NE(state.sprintstate(), static_cast<int>(race::RunType::Normal));  // out of breath
    }
    if (is && !was) {
      EXPECT_GT(breath.progressvalue(), 0.28 * breath.progressmaxvalue());
      ++blown;
    }
    was = is;
  }
  EXPECT_GT(blown, 2);
  EXPECT_LT(blown, 8);
}

TEST(BattleSimulation, GoldenWhistleCountsOnlyIfOwned) {
  constexpr int GoldWhistle = 10122;
  Entrant entrant = MakeField(1)[0];
  const float plain = entrant.GetStat(1);
  // An item without a count counts as zero, so having the entry alone must not raise the stat.
  entrant.selectItems.emplace_back().set_itemid(GoldWhistle);
  EXPECT_EQ(entrant.GetStat(1), plain);
  entrant.selectItems[0].set_itemcnt(1);
  EXPECT_GT(entrant.GetStat(1), plain);
  // The mark inside the number only separates digits: the values are 61299 and 70399.
  entrant.athlete.mutable_athletebasicinfo()->set_combatpower(612'99);
  EXPECT_EQ(entrant.GetPower(), 703'99) << "must be the rating that the game has shown";
}

// Runs a race in which all athletes have this trait. Returns those for whom it has taken effect.
// Also returns those who were among the first three after the start.
struct TraitRace {
  std::set<int> active, startedWell;
};
TraitRace RunTraitRace(int trait, std::uint64_t seed) {
  constexpr int StartMeters = 50;
  std::vector<Entrant> field = MakeField(1);
  // All eight get the trait, so the units differ only in their place and in chance.
  for (Entrant& entrant : field)
    entrant.athlete.mutable_athletebasicinfo()->add_traitmap()->set_key(trait);
  RaceSimulation race(*RaceTables::Get().FindMap(103), field, seed);
  TraitRace result;
  while (!race.IsOver()) {
    const response::FrameState frame = race.Step();
    for (const auto& [unitId, unit] : net::UniqueEntries(frame.unitstatemap())) {
      const response::UnitState& state = unit->value();
      // Within the first 50 meters, the entry is renewed in each frame, so the last frame of that
      // stretch decides. A runner who is third at 30 meters but fourth at 49 is not in the set,
      // and later changes of place do not matter.
      if (state.distanceall() <= StartMeters) result.startedWell.erase(unitId);
      if (state.distanceall() <= StartMeters && state.rank() <= 3)
        result.startedWell.insert(unitId);
      if (std::ranges::count(state.skillbuffstate(), trait, &response::SkillAndBuffState::skillid))
        result.active.insert(unitId);
    }
  }
  return result;
}

TEST(BattleSimulation, TraitsDependOnPlaceAndRivals) {
  constexpr int BornLeader = 2126, QuietType = 226, Copycat = 1726;
  for (std::uint64_t seed = 1; seed <= 20; ++seed) {
    const TraitRace race = RunTraitRace(BornLeader, seed);
    // Both directions count: each good starter must get the effect, and nobody else may.
    EXPECT_EQ(race.active, race.startedWell);
  }
  for (const int trait : {QuietType, Copycat}) EXPECT_GT(RunTraitRace(trait, 7).active.size(), 5u);
}

TEST(BattleSimulation, SkillIsUsedAsOftenAsPromised) {
  // Barley's skill is for hills, and track 102 has none. Truffle uses its skill late.
  constexpr struct {
    int species, level, track, uses;
  } Cases[] = {{1302, 4, 103, 3}, {1402, 1, 102, 2}, {1402, 7, 102, 4}};
  for (const auto& [species, level, track, uses] : Cases) {
    std::vector<Entrant> field = MakeField(1);
    field[0].athlete.mutable_athletebasicinfo()->set_modelid(species);
    field[0].athlete.add_skills()->set_lv(level);
    RaceSimulation race(*RaceTables::Get().FindMap(track), field, 7);
    int used = 0;
    while (!race.IsOver()) {
      race.Step();
      // True only in the frame in which the skill begins, so the sum is the number of uses, not of
      // frames.
      used += race.FindRunner(1)->HasBegun(race::SkillFlagType::SkillEnter);
    }
    EXPECT_EQ(used, uses) << species;
  }
}

// The preview of a track marks the first stretches of favorite ground, one for each use.
TEST(BattleSimulation, SkillIsUsedWherePreviewMarksIt) {
  constexpr int Uses = 2;
  int marked = 0, all = 0;
  for (const net::MapData& map : RaceTables::Get().maps.MapData) {
    std::vector<Entrant> field = MakeField(1);
    field[0].athlete.add_skills()->set_lv(1);
    RaceSimulation race(map, field, 7);
    // The runner belongs to the race, so this reference shows its current state after each step.
    const Runner& runner = *race.FindRunner(1);
    int stretches = 0, used = 0;
    for (bool wasFavorite = false; !race.IsOver(); race.Step()) {
      const bool isFavorite = std::ranges::any_of(runner.species.PrefTracks, [&](int track) {
        // The last digit of a preferred track tells the ground: 12 would fit ground 2.
        return track % 10 == static_cast<int>(runner.around.ground);
      });
      // Counts only the change from other ground to favorite ground, so a long stretch counts
      // once.
      stretches += isFavorite && !wasFavorite;
      wasFavorite = isFavorite;
      // A use counts if it begins on favorite ground within the first two stretches. The stretch
      // is counted before, so one that starts in this very frame is included.
      if (runner.HasBegun(race::SkillFlagType::Prepare)) used += isFavorite && stretches <= Uses;
    }
    // A track with fewer stretches cannot hold both uses and would distort the share.
    if (stretches < Uses) continue;
    marked += used;
    all += Uses;
  }
  EXPECT_GT(marked, 0.7 * all);
}

TEST(BattleSimulation, TraitRaisesStamina) {
  constexpr int BigEater = 826;
  const auto getStamina = [](int trait) {
    // Both calls start from the same seed, so the trait is the only difference between the two
    // athletes. Key 0 stands for an athlete without the trait.
    engine::Random random(7);
    Entrant entrant = MakeField(1)[0];
    entrant.athlete.mutable_athletebasicinfo()->add_traitmap()->set_key(trait);
    response::UnitState state;
    Runner(entrant, 1, 0, random).Describe(state);
    return state.hpprogressstate().progressmaxvalue();
  };
  EXPECT_NEAR(getStamina(BigEater), 1.1 * getStamina(0), 0.01);
}

// The text of this trait says "1% faster while in the lead".
TEST(BattleSimulation, TraitRaisesSpeedAsItsTextSays) {
  constexpr int ShowOff = 126;
  const auto getSpeed = [](int trait) {
    engine::Random random(7);
    Entrant entrant = MakeField(1)[0];
    entrant.athlete.mutable_athletebasicinfo()->add_traitmap()->set_key(trait);
    Runner runner(entrant, 1, 0, random);
    // Five seconds in steps of a tenth, so the start is over and the speed no longer depends on
    // it.
    for (int i = 0; i < 50; ++i) runner.Run(0.1f);
    return runner.speed;
  };
  // Grow takes 200 for the stat that MakeField stores as 20000. The difference of the two speeds
  // must be one percent of this cruising speed.
  const float cruise = RunnerRules::Grow(BattleRules::Get().runner.cruise, 200);
  EXPECT_NEAR(getSpeed(ShowOff) - getSpeed(0), 0.01f * cruise, 0.001f);
}

TEST(BattleSimulation, TraitAllowsSkillOnAnyGround) {
  constexpr int NervesOfSteel = 21526, Barley = 1402, EightSeconds = 80;
  // Returns after how many frames the skill begins.
  const auto getStart = [](int trait) {
    std::vector<Entrant> field = MakeField(1);
    auto& basic = *field[0].athlete.mutable_athletebasicinfo();
    basic.set_modelid(Barley);
    basic.add_traitmap()->set_key(trait);
    // Barley likes hills, and this track has none.
    RaceSimulation race(*RaceTables::Get().FindMap(102), field, 7);
    // If the skill never begins, the loop ends with the race and the result is the length of the
    // race, which is also more than eight seconds.
    while (!race.IsOver() && !race.FindRunner(1)->HasBegun(race::SkillFlagType::SkillEnter))
      race.Step();
    // The frames before the start do not count.
    return race.GetFrameId() - BattleRules::Get().frames.runFrom;
  };
  EXPECT_GT(getStart(0), EightSeconds);
  EXPECT_LT(getStart(NervesOfSteel), EightSeconds);
}

TEST(BattleSimulation, TraitsChangeTheCostOfABump) {
  constexpr int GoodSport = 1426, Cheeky = 1526;
  // Returns the speed of an athlete whom another one has just bumped.
  const auto getSpeed = [](int traitOfOther, int ownTrait) {
    engine::Random random(7);
    Entrant entrants[] = {MakeField(1)[0], MakeField(1)[1]};
    entrants[0].athlete.mutable_athletebasicinfo()->add_traitmap()->set_key(traitOfOther);
    entrants[1].athlete.mutable_athletebasicinfo()->add_traitmap()->set_key(ownTrait);
    Runner other(entrants[0], 1, 0, random), own(entrants[1], 2, 0, random);
    // The athlete first gets up to speed, or the bump would cost little. The half second after the
    // bump lets the loss show in its speed.
    own.Run(5);
    other.Bump(own);
    own.Run(0.5f);
    return own.speed;
  };
  // The first argument is the trait of the one who bumps, the second that of the one who is
  // bumped. Good sports lose less speed, and a bump by a cheeky rival costs more.
  EXPECT_GT(getSpeed(0, GoodSport), getSpeed(0, 0));
  EXPECT_LT(getSpeed(Cheeky, 0), getSpeed(0, 0));
}

// The player has several athletes in the race, as in the arena.
TEST(BattleRoomTest, FollowedAthleteWaitsForPlayersWhistle) {
  RoomPlan plan{.type = net::CompetitionType::Arena, .mapId = 103, .seed = 7, .userId = "0"};
  plan.entrants = MakeField(1);
  // The player now owns two athletes, units 1 and 2.
  plan.entrants[1].userId = "0";
  BattleRoom room(plan, {});
  room.Connect(&plan, [](const std::string&) {});
  // Packs the values as the game does: a general request inside a message with the name of the
  // event, passed to the room as bytes.
  const auto send = [&](const char* event, std::vector<int> values) {
    request::General general;
    general.mutable_values()->Assign(values.begin(), values.end());
    proto::Msg frame;
    frame.set_event(event);
    frame.set_data(general.SerializeAsString());
    room.Receive(frame.SerializeAsString());
  };
  const auto getWhistling = [&](int frames) {
    while (frames-- > 0) room.Advance(true);
    return std::pair(IsWhistling(room.GetRace(), 1), IsWhistling(room.GetRace(), 2));
  };
  EXPECT_EQ(getWhistling(140), std::pair(true, true));  // by themselves
  // The second value is the unit and the third whether it whistles. From here on, unit 1 obeys the
  // player, while unit 2 still decides by itself.
  send("manual.speed.up", {0, 1, 1});
  EXPECT_EQ(getWhistling(10), std::pair(true, true));
  send("manual.speed.up", {0, 1, 0});
  EXPECT_EQ(getWhistling(10), std::pair(false, true));
  // The second value is the athlete that the player follows. Naming unit 1 again changes nothing,
  // so it stays silent; once the player follows unit 2, unit 1 whistles by itself again.
  send("check.rtt", {30, 1});
  EXPECT_EQ(getWhistling(10), std::pair(false, true));
  send("check.rtt", {30, 2});  // the player follows the other athlete
  EXPECT_EQ(getWhistling(10), std::pair(true, true));
}

TEST(BattleRoomTest, NewConnectionReceivesActiveWhistles) {
  RoomPlan plan{.type = net::CompetitionType::SinglePvp, .mapId = 103, .seed = 7, .userId = "0"};
  plan.entrants = MakeField(1);
  BattleRoom room(plan, {});
  std::set<int> announced, sounding;
  const auto hear = [&](const std::string& bytes) {
    proto::Msg message;
    response::FrameState frame;
    ASSERT_TRUE(message.ParseFromString(bytes));
    // Other messages also arrive at a new connection and are skipped.
    if (message.event() != "frame.state" || !frame.ParseFromString(message.data())) return;
    for (const auto& unit : frame.unitstatemap()) {
      for (const auto& state : unit.value().skillbuffstate()) {
        if (state.skillid() == race::ManualSpeedUpSkill && state.stateflag() == race::StateBegins)
          announced.insert(unit.key());
      }
    }
  };
  // Nobody is connected in these frames, so the whistles begin unheard.
  for (int i = 0; i < 250; ++i) room.Advance(true);
  // From the first frame on, the new connection must hear each active whistle as one that begins,
  // although it began earlier; otherwise the game would not show it.
  room.Connect(&plan, hear);
  room.Advance(true);
  for (const auto& runner : room.GetRace().GetRunners()) {
    if (IsWhistling(room.GetRace(), runner->unitId)) sounding.insert(runner->unitId);
  }
  // Two empty sets would also be equal, so at least one whistle must be active.
  EXPECT_FALSE(sounding.empty());
  EXPECT_EQ(announced, sounding);
}

TEST(BattleSimulation, AnnouncerCommentsThroughoutTheRace) {
  RaceSimulation race(*RaceTables::Get().FindMap(103), MakeField(1), 7);
  Announcer announcer(race);
  std::vector<std::pair<int, int>> lines;  // frame and content
  while (!race.IsOver()) {
    // An athlete whose whistle is held all the time gets tired, which one of the expected lines is
    // about.
    race.FindRunner(1)->SetWhistle(true);
    // The announcer must hear every frame, also those for which it has nothing to say.
    if (const auto line = announcer.Listen(race.Step())) {
      lines.emplace_back(line->startframe(), line->contentid());
    }
  }
  const auto count = [&](int content) {
    return std::ranges::count_if(lines,
                                 [content](const auto& line) { return line.second == content; });
  };
  constexpr int Welcome = 1, Start = 4, LastMeters = 11, Victory = 12, Tired = 14;
  for (const int content : {Welcome, Start, LastMeters, Victory, Tired}) {
    EXPECT_EQ(count(content), 1);
  }
  EXPECT_EQ(lines.front().second, Welcome);
  EXPECT_GT(lines.size(), 10u);
  EXPECT_LT(lines.size(), 30u);
}

TEST(BattleSimulation, AnnouncerTellsSkillsAndRocketsFromOtherEffects) {
  constexpr int SkillLine = 9, RocketLine = 10;
  constexpr int Dash = 2109, ShowOff = 126, Rocket = 122, JuiceBox = 222;
  const std::map<int, std::set<int>> linesOfEffect = {
      {Dash, {SkillLine}}, {ShowOff, {}}, {Rocket, {RocketLine}}, {JuiceBox, {}}};
  for (const auto& [effect, expected] : linesOfEffect) {
    RaceSimulation race(*RaceTables::Get().FindMap(103), MakeField(1), 7);
    Announcer announcer(race);
    std::set<int> lines;
    while (!race.IsOver()) {
      response::FrameState frame = race.Step();
      // In this copy of the frame, all effects are replaced by one that begins for every unit. The
      // lines about skills and rockets can then only come from the effect under test, while the
      // race itself goes on unchanged.
      for (auto& unit : *frame.mutable_unitstatemap()) {
        unit.mutable_value()->clear_skillbuffstate();
        response::SkillAndBuffState& state = *unit.mutable_value()->add_skillbuffstate();
        state.set_skillid(effect);
        state.set_stateflag(race::StateBegins);
      }
      const auto line = announcer.Listen(frame);
      if (line && (line->contentid() == SkillLine || line->contentid() == RocketLine))
        lines.insert(line->contentid());
    }
    EXPECT_EQ(lines, expected) << effect;
  }
}

// Players read a line for some seconds, in which another runner may take the lead.
TEST(BattleSimulation, AnnouncerNamesTheNewLeaderInTime) {
  constexpr int NewLeader = 6, ShownFrames = 36, SecondFrames = 10;
  std::vector<Entrant> field = MakeField(1);
  // MakeField sets no names, but the line about the leader contains one, and it is compared with
  // the leader's name below.
  for (Entrant& entrant : field) entrant.userName = entrant.userId;
  int lines = 0, outdated = 0;
  for (std::uint64_t seed = 1; seed <= 50; ++seed) {
    RaceSimulation race(*RaceTables::Get().FindMap(103), field, seed);
    Announcer announcer(race);
    std::string leader, named;
    int leadsFrom = 0, shownUntil = 0, wrongFrames = 0;
    // Ends with the first finish, since after that nobody can take the lead any more.
    while (race.GetFinishes().empty()) {
      const response::FrameState frame = race.Step();
      const auto& first =
          *std::ranges::find(race.GetRunners(), 1, [](auto& it) { return it->rank; });
      const std::string& name = first->entrant.userName;
      // Remembers the frame in which the current leader took the lead; the line about it may start
      // at most 30 frames later.
      if (std::exchange(leader, name) != name) leadsFrom = frame.frameid();
      if (const auto line = announcer.Listen(frame)) {
        const bool isAboutLead = line->contentid() == NewLeader;
        lines += isAboutLead;
        // A line about something else replaces the one about the leader, so there is no name left
        // to become outdated.
        named = isAboutLead ? line->placeholder(0) : "";
        if (isAboutLead) EXPECT_LE(line->startframe() - leadsFrom, 3 * SecondFrames);
        shownUntil = line->startframe() + ShownFrames;
        wrongFrames = 0;
      }
      if (named.empty() || race.GetFrameId() >= shownUntil) continue;
      // Counts a line once, at its tenth frame with a wrong name; further frames do not add to it.
      // The frames need not be in a row.
      if (leader != named && ++wrongFrames == SecondFrames) ++outdated;
    }
  }
  EXPECT_GT(lines, 40);
  // With 50 lines, at most four may be outdated.
  EXPECT_LT(outdated, lines / 10);
}

}  // namespace
}  // namespace racer::server
