#include "server/progression/guides.h"

#include <boost/mp11.hpp>

#include "server/entries.h"
#include "server/gifts/draws.h"
#include "server/player_data.h"
#include "server/route.h"

// The player's progress in guides: the last step of each, by type.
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

// Gives the player the tokens for a draw when the guide AthleteRec starts for the first time. This
// guide ends with a draw, and the player may have no tokens left.
void PrepareDraw(Player& player, int guide) {
  const auto& steps = GetPush(player, Events::GuideSync).guidestate();
  const bool isBeginning =
      guide == static_cast<int>(GuidePipelineType::AthleteRec) && !FindEntry(steps, guide);
  if (isBeginning) MakeDrawAffordable(player);
}

const Route save(
    Events::GuideSave, +[](Player& player, const server_api_params::GuideFinishReq& request) {
      const auto& guides = request.guides();
      if (request.guideindex() < 1 || !std::ranges::all_of(guides, &IsGuide)) return;
      for (const int guide : guides) {
        PrepareDraw(player, guide);
        SetStep(player, guide, request.guideindex());
      }
      player.Push(Events::GuideSync, GetPush(player, Events::GuideSync));
    });

}  // namespace

void FinishGuides(Player& player) {
  ForEachGuide([&](int guide) { SetStep(player, guide, 1); });
  player.Push(Events::GuideSync, GetPush(player, Events::GuideSync));
}

void ForgetGuide(Player& player, GuidePipelineType guide) {
  server_api_params::FinishedGuideInfo& guides = GetPush(player, Events::GuideSync);
  if (!FindEntry(guides.guidestate(), static_cast<int>(guide))) return;
  EraseEntry(*guides.mutable_guidestate(), static_cast<int>(guide));
  player.Push(Events::GuideSync, guides);
}

}  // namespace racer::server
