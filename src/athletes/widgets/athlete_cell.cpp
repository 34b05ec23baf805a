/*
 * Fills the parts of an athlete's cell through separate helpers. A derived cell calls ShowAthlete
 * for a complete athlete, or single helpers if it only has an item id or a changed value. Each
 * helper overwrites just its own widgets, so a cell that is used again must call a helper for
 * every part that may differ.
 */
#include "athletes/widgets/athlete_cell.h"

#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "roster/athletes/athlete_utils.h"
#include "roster/athletes/trait_util.h"
#include "roster/model/portrait.h"
#include "ui/items/res_display_handler.h"
#include "ui/widgets/animated_button.h"

namespace racer::athletes {

using roster::AthleteUtils;
using ui::ResDisplayHandler;

void AthleteCell::ShowAthlete(const roster::AthleteInfo& athlete) {
  const std::int32_t species = athlete.BasicInfo.ModelId;
  ShowPicture(roster::GetPortrait(species, athlete.SkinId, athlete.GetFashionDict()), species);
  ShowGrade(AthleteUtils::GetPowerLvIcon(athlete.BasicInfo.PowerLv));
  ShowTrait(roster::TraitUtil::GetTrait(athlete).first);
  ShowStars(athlete.BasicInfo.Star);
}

// The id is looked up as a resource, so the id of a species works here as well as that of an item.
void AthleteCell::ShowPicture(const std::string& icon, std::int32_t rarityOfItem) {
  rewardItem->SetIcon(icon);
  bgRarity->SetStyle("cell " + ResDisplayHandler::GetRarityStyle(rarityOfItem));
}

void AthleteCell::ShowTrait(std::int32_t traitId) {
  const bool hasTrait = ResDisplayHandler::GetRarity(traitId) != net::RarityType::None;
  traitRarity->SetActive(hasTrait);
  if (!hasTrait) return;
  trait->SetFill(ResDisplayHandler::GetRarityStyle(traitId));
  traitIcon->SetIcon(ResDisplayHandler::IconAddress(traitId));
}

void AthleteCell::ShowStars(std::int32_t count) { stars->SetText(AthleteUtils::GetStars(count)); }

void AthleteCell::ShowGrade(const std::string& icon) { runStyleIcon->SetIcon(icon); }

void AthleteCell::SetGuide(net::GuidePipelineType type, int step) {
  guideType = type;
  guideStep = step;
  // Type and step are set first, so GetType and GetStep already answer for the new guide when the
  // cell registers.
  if (type != net::GuidePipelineType::None) progression::CommonGuideClick::Register(*this);
}

}  // namespace racer::athletes
