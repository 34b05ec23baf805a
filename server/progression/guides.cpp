#include "server/progression/guides.h"

#include <boost/json.hpp>
#include <boost/mp11.hpp>

#include "net/config/player_records.h"
#include "server/player_data.h"
#include "server/route.h"

// How far guides have led a player: the last step of each, by its type.
namespace racer::server {
namespace {

using net::GuidePipelineType;

template <class Action>
void ForEachGuide(const Action& action) {
  boost::mp11::mp_for_each<boost::describe::describe_enumerators<GuidePipelineType>>(
      [&](const auto& guide) {
        if (guide.value != GuidePipelineType::None) action(static_cast<int>(guide.value));
      });
}

bool IsGuide(int type) {
  bool isKnown = false;
  ForEachGuide([&](int known) { isKnown |= known == type; });
  return isKnown;
}

const Route save(
    Events::GuideSave, +[](Player& player, const server_api_params::GuideFinishReq& request) {
      const auto& guides = request.guides();
      if (request.guideindex() < 1 || !std::all_of(guides.begin(), guides.end(), &IsGuide)) return;
      ChangePush(player, "game.guide.sync", [&](boost::json::value& data) {
        boost::json::object& state = data.at("guideState").as_object();
        for (const int guide : guides) state[std::to_string(guide)] = request.guideindex();
      });
    });

}  // namespace

void FinishGuides(Player& player) {
  ChangePush(player, "game.guide.sync", [](boost::json::value& data) {
    boost::json::object& state = data.at("guideState").as_object();
    ForEachGuide([&](int guide) { state[std::to_string(guide)] = 1; });
  });
}

}  // namespace racer::server
