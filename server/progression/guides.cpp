#include "server/progression/guides.h"

#include <boost/mp11.hpp>

#include "net/config/player_records.h"
#include "server/entries.h"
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

void SetStep(Player& player, int guide, int step) {
  auto& steps = *GetPush(player, Events::GuideSync).mutable_guidestate();
  GetEntry(steps, guide).set_value(step);
}

const Route save(
    Events::GuideSave, +[](Player& player, const server_api_params::GuideFinishReq& request) {
      const auto& guides = request.guides();
      if (request.guideindex() < 1 || !std::all_of(guides.begin(), guides.end(), &IsGuide)) return;
      for (const int guide : guides) SetStep(player, guide, request.guideindex());
      player.Push(Events::GuideSync, GetPush(player, Events::GuideSync));
    });

}  // namespace

void FinishGuides(Player& player) {
  ForEachGuide([&](int guide) { SetStep(player, guide, 1); });
  player.Push(Events::GuideSync, GetPush(player, Events::GuideSync));
}

}  // namespace racer::server
