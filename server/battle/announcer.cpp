/*
 * Turns the frames of a race into spoken lines. For each frame, Listen goes through the rules in
 * their order, asks Find whether the moment of each has come, and takes the first one that may
 * speak now. The finders compare the race with fields that hold what earlier frames showed, such
 * as the leader, the player's rank and the number of finishes. Listen therefore needs the frames
 * in order and without gaps, and renews some of these fields only after the rules have been
 * checked.
 */
#include "server/battle/announcer.h"

#include <algorithm>

namespace racer::server {

using race::PathSegmentType;

namespace {

constexpr int Cow = 125, Rocket = 122;
constexpr int SecondFrames = 10;
constexpr int SpokenFrames = 16;  // how long a line about the lead is spoken

bool IsRocket(int id) { return id == Rocket; }
bool IsSkill(int id) {
  return core::RewardData{id}.GetMainType() == core::ResMainType::InherentSkill;
}

// Returns the player's name. If it is empty, returns the athlete's name or the text key of its
// species.
std::string GetName(const Runner& runner) {
  const Entrant& entrant = runner.entrant;
  if (!entrant.userName.empty()) return entrant.userName;
  if (!entrant.athlete.name().empty()) return entrant.athlete.name();
  return fmt::format("athlete_name_{}", entrant.athlete.athletebasicinfo().modelid());
}

}  // namespace

// Some runner must hold this rank, because the result of the search is dereferenced as it is.
const Runner& Announcer::GetAt(int rank) const {
  const auto& runners = race.GetRunners();
  return **std::ranges::find_if(runners,
                                [rank](const auto& runner) { return runner->rank == rank; });
}

std::optional<response::BroadcastState> Announcer::Listen(const response::FrameState& frame) {
  // A line that may not speak now is not queued. Moments that last a single frame, such as the
  // start, are lost if they fall into the pause, unless their rule has cannotWait.
  const AnnouncerRules& rules = BattleRules::Get().announcer;
  if (begun == 0) begun = frame.frameid();
  // An outdated line may be corrected as soon as it has been spoken.
  const int waitsUntil = IsOutdated() ? spokenUntil : silentUntil;
  std::optional<response::BroadcastState> line;
  for (const AnnouncerRules::Line& rule : rules.lines) {
    // Calls Find even if a line is already chosen, because Find must see every frame to notice
    // changes.
    const std::optional<Names> names = Find(rule.when, frame);
    // Each line that is spoken is remembered, but this matters only to rules with isOnce.
    const bool isSaid = std::ranges::count(said, rule.contentId) > 0;
    if (!names || line || (rule.isOnce && isSaid)) continue;
    if (frame.frameid() < waitsUntil && !rule.cannotWait) continue;
    line.emplace();
    line->set_contentid(rule.contentId);
    line->set_announcerid(1);
    line->set_startframe(frame.frameid());
    for (const std::string& name : *names) line->add_placeholder(name);
    said.push_back(rule.contentId);
    // With a gap of 3, a line at frame 200 keeps the others silent until frame 230. It has been
    // spoken at frame 216, from which a wrong leader may be corrected.
    silentUntil = frame.frameid() + static_cast<int>(rules.gap * SecondFrames);
    spokenUntil = frame.frameid() + SpokenFrames;
    isAboutLead = rule.when == AnnouncerMoment::newLeader;
    // The good start names the leader too, so FindNewLeader doesn't announce the same runner
    // again. It leaves isAboutLead false, so that line is never treated as outdated.
    if (isAboutLead || rule.when == AnnouncerMoment::goodStart) namedLeader = GetAt(1).unitId;
  }
  // Updated after the rules, so that FindFinish can tell which finishes are new in this frame.
  finished = race.GetFinishes().size();
  // Also after the rules: at frame 150, FindOvertaking still compares with the rank from frame
  // 140.
  if (frame.frameid() % SecondFrames == 0) {
    playerRank = 0;
    for (const auto& runner : race.GetRunners()) {
      if (runner->entrant.hasPlayer && playerRank == 0) playerRank = runner->rank;
    }
  }
  return line;
}

std::optional<Announcer::Names> Announcer::Find(AnnouncerMoment moment,
                                                const response::FrameState& frame) {
  // The number of frames since the start.
  const int running = frame.frameid() - BattleRules::Get().frames.runFrom;
  // With runFrom at 131, frame 131 gives running = 0, which is the start itself. The moments on
  // the track are possible from frame 132 until the first runner finishes.
  const bool isRunning = running > 0 && race.GetFinishes().empty();
  // An empty list means that the moment has come but its line mentions no names. Only nullopt
  // means that it has not come.
  const auto when = [](bool isIt) { return isIt ? std::optional<Names>(Names()) : std::nullopt; };
  switch (moment) {
    case AnnouncerMoment::welcome:
      // Counted from the first frame heard, so the welcome also works if the race begins at a
      // later frame.
      return frame.frameid() == begun + 4 && running < 0
                 ? std::optional<Names>({fmt::format("map_name_{}", race.GetMapId())})
                 : std::nullopt;
    case AnnouncerMoment::warmUp:
      return when(frame.frameid() == 45);
    case AnnouncerMoment::favorite: {
      // Normally frame 80, but later if the race was joined late: with begun = 60, it is frame 99.
      if (frame.frameid() != std::max(80, begun + 39)) return {};
      const auto& runners = race.GetRunners();
      const auto getPower = [](const auto& runner) { return runner->entrant.GetPower(); };
      // Among runners of equal power, the first in the list is named.
      return Names{GetName(**std::ranges::max_element(
          runners, [&](const auto& a, const auto& b) { return getPower(a) < getPower(b); }))};
    }
    case AnnouncerMoment::start:
      return when(running == 0);
    case AnnouncerMoment::goodStart:
      return running == 3 * SecondFrames ? std::optional<Names>({GetName(GetAt(1))}) : std::nullopt;
    case AnnouncerMoment::newLeader:
      return isRunning ? FindNewLeader() : std::nullopt;
    case AnnouncerMoment::overtaking:
      return isRunning ? FindOvertaking() : std::nullopt;
    case AnnouncerMoment::cow:
      return FindHit(frame);
    case AnnouncerMoment::skill:
      return isRunning ? FindOfThree(frame, &IsSkill) : std::nullopt;
    case AnnouncerMoment::rocket:
      // The optional is used only as a bool here, so the name that was found is dropped and the
      // line gets no placeholder.
      return when(isRunning && FindOfThree(frame, &IsRocket));
    case AnnouncerMoment::uphill: {
      const bool isUphill = GetAt(1).around.ground == PathSegmentType::Uphill;
      return when(isRunning && isUphill && !std::exchange(wasUphill, isUphill));
    }
    case AnnouncerMoment::tired: {
      const auto& runners = race.GetRunners();
      const auto tired =
          std::ranges::find_if(runners, [](const auto& runner) { return runner->HasTired(); });
      return isRunning && tired != runners.end() ? std::optional<Names>({GetName(**tired)})
                                                 : std::nullopt;
    }
    case AnnouncerMoment::lastMeters:
      return when(isRunning && GetAt(1).around.left < 100);
    default:
      return FindFinish(moment);
  }
}

// A runner counts as the new leader only with a clear lead, because a narrow one is often lost
// while the player still reads the line. Any lead is enough to correct an outdated line. After some
// seconds, the runner no longer counts as new.
std::optional<Announcer::Names> Announcer::FindNewLeader() {
  constexpr int StableFrames = 5, NewFrames = 3 * SecondFrames;
  constexpr float ClearLead = 1.5f;  // meters
  const Runner& first = GetAt(1);
  if (std::exchange(leader, first.unitId) != first.unitId) leadFrames = 0;
  // The count is 1 in the first frame of a lead, so a new leader can be announced from the 5th to
  // the 30th frame. A runner who was the last to be named is skipped.
  if (++leadFrames < StableFrames || leadFrames > NewFrames || leader == namedLeader) return {};
  if (!IsOutdated() && first.around.behind < ClearLead) return {};
  return Names{GetName(first)};
}

// Returns the player and the runner just behind them if the player has passed two or more runners
// within a second.
std::optional<Announcer::Names> Announcer::FindOvertaking() {
  for (const auto& runner : race.GetRunners()) {
    // If the player was 5th at the last full second, rank 3 or better counts. A playerRank of 0
    // means that no rank has been noted yet. The runner behind exists, because the new rank is at
    // least two better than one that was held.
    if (!runner->entrant.hasPlayer || playerRank == 0 || runner->rank > playerRank - 2) continue;
    return Names{GetName(*runner), GetName(GetAt(runner->rank + 1))};
  }
  return {};
}

std::optional<Announcer::Names> Announcer::FindOfThree(const response::FrameState& frame,
                                                       bool (*isIt)(int)) const {
  for (const auto& entry : frame.unitstatemap()) {
    if (entry.value().rank() > 3) continue;
    for (const auto& state : entry.value().skillbuffstate()) {
      // Only the frame in which the state begins counts, so a lasting effect isn't reported again
      // in each frame.
      if (state.stateflag() == race::StateBegins && isIt(state.skillid()))
        return Names{GetName(*race.FindRunner(entry.key()))};
    }
  }
  return {};
}

std::optional<Announcer::Names> Announcer::FindHit(const response::FrameState& frame) const {
  for (const response::EventTrigger& event : frame.eventtrigger()) {
    if (event.effecttype() != response::ObjectDie) continue;
    // The event has only the object's id, so its model is looked up among the frame's objects. The
    // one that was hit must therefore still be listed in this frame.
    for (const auto& object : frame.specialobjectmap()) {
      const Runner* runner = race.FindRunner(event.triggerid());
      if (object.key() == event.effectid() && object.value().modelid() == Cow && runner)
        return Names{GetName(*runner)};
    }
  }
  return {};
}

std::optional<Announcer::Names> Announcer::FindFinish(AnnouncerMoment moment) const {
  constexpr double PhotoSeconds = 0.1;
  const auto& finishes = race.GetFinishes();
  const auto hasArrived = [&](std::size_t count) {
    // True only in the frame in which the number of finishes reaches count. If it grows from 1 to
    // 3, this holds for 2 and 3, but not for 1.
    return finished < count && finishes.size() >= count;
  };
  if (moment == AnnouncerMoment::photo && hasArrived(2) &&
      finishes[1].allspeedtime() - finishes[0].allspeedtime() < PhotoSeconds)
    return Names();
  if (moment == AnnouncerMoment::victory && hasArrived(1)) {
    return Names{GetName(*race.FindRunner(finishes[0].entitynumber()))};
  }
  if (moment == AnnouncerMoment::applause && hasArrived(race.GetRunners().size())) return Names();
  return {};
}

}  // namespace racer::server
