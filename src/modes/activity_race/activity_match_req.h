/*
 * Builds the match request of an activity from the current game data: the activity, the athlete,
 * the match token and the selected items. Starting and cancelling read the token from the same
 * data, and both do nothing if ToData yields no activity data.
 */
#pragma once

#include "modes/activity_race/activity_pipeline.h"
#include "modes/shared/match_req.h"
#include "net/ws/ws_client.h"
#include "race/flow/game_report.h"
#include "roster/athletes/athlete.h"
#include "ui/items/reward_data_ext.h"

namespace racer::modes {

// Requests the next race of an activity. `Request` is the message type of the mode.
template <class Request>
class ActivityMatchReq : public MatchReq {
 public:
  ActivityMatchReq(net::CompetitionType type, std::string_view event, std::string_view resultEvent)
      : MatchReq(event, resultEvent), type(type) {}
  void StartMatch() override {
    const auto data = race::GameDataUtil::ToData<ActivityGameData>(GetGameData());
    if (!data) return;
    const auto& athletes = roster::AthleteSelected::MainSelectAthletes;
    Request request;
    request.set_activityid(data->ActivityId);
    // Only the first selected athlete is sent; an empty selection sends 0, because front() needs
    // at least one element.
    request.set_athleteid(athletes.empty() ? 0 : athletes.front());
    request.set_matchtoken(data->Ticket.MatchToken);
    ui::RewardDataExt::ToReward(data->SelectItems, *request.mutable_selectitems());
    race::GameReport::BattleReport(race::GameReportEvents::MatchStart, type);
    Ask(request);
  }
  void CancelMatch() override {
    const auto data = race::GameDataUtil::ToData<ActivityGameData>(GetGameData());
    if (data) Cancel(data->Ticket.MatchToken);
  }

 private:
  const net::CompetitionType type;
};

}  // namespace racer::modes
