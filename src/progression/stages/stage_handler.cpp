/*
 * Looks up trophy stages in the config and derives their icons and names. A search by trophies can
 * find nothing, which becomes null or stage 0, while a search by stage number falls back to a
 * neighboring or empty row, so its callers need no check.
 */
#include "progression/stages/stage_handler.h"

#include "economy/resources/currency_manager.h"
#include "engine/base/find_value.h"
#include "engine/data/localisation.h"
#include "engine/text/icons.h"
#include "net/config/boot_config_manager.h"
#include "net/config/range.h"
#include "ui/images/image_util.h"

namespace racer::progression {

std::int32_t StageHandler::Trophy() {
  return economy::ResHandler::GetResCnt(core::ResType::Trophy);
}

const net::StageCfg* StageHandler::ConfigByTrophy(std::int32_t trophy) {
  const auto& stages = net::BootConfigManager::Pvp->StageCfg;
  const auto found = std::find_if(stages.rbegin(), stages.rend(),
                                  [&](const auto& stage) { return net::InRange(stage, trophy); });
  return found == stages.rend() ? nullptr : &*found;
}

std::int32_t StageHandler::CalStage(std::int32_t trophy) {
  const net::StageCfg* stage = ConfigByTrophy(trophy);
  return stage ? stage->Stage : 0;
}

const net::StageCfg& StageHandler::ConfigByStage(std::int32_t stage) {
  // Static, because the returned reference must outlive the call.
  static const net::StageCfg none;
  const auto& stages = *net::BootConfigManager::StageCfg;
  if (const auto* const found = engine::FindValue(stages, stage)) return *found;
  const auto& rows = net::BootConfigManager::Pvp->StageCfg;
  if (rows.empty()) return none;
  // Relies on rows in ascending stage order: with stages 1 to 20, stage 0 gives the first row and
  // stage 25 the last.
  return stage < 1 ? rows.front() : rows.back();
}

bool StageHandler::StagePromotion(std::int32_t before, std::int32_t after) {
  // Compares stages, not amounts, so a gain within one stage is no promotion. A step from no
  // stage, which counts as 0, to stage 1 is one.
  return after >= before && CalStage(after) > CalStage(before);
}

std::string StageDisplayHandler::StageIconAddress(const net::StageCfg& stage,
                                                  StageDisplayMode mode) {
  return stage.IconAsset + (mode == StageDisplayMode::outline ? "_outline" : "_normal");
}

engine::Sprite& StageDisplayHandler::GetStageIcon(const net::StageCfg& stage,
                                                  StageDisplayMode mode) {
  const std::string name = StageIconAddress(stage, mode);
  // The look is checked by name first, so that an unknown icon in the config still yields a
  // picture.
  return ui::ImageUtil::GetAssetIcon(engine::FindIconLook(name) ? name : "stage_1_normal");
}

std::string StageDisplayHandler::GetStageName(const net::StageCfg& stage) {
  const std::string name = engine::Localise(stage.NameAsset);
  // The name "Gold" with the mark "II" gives "Gold II". Without a mark, no space is added.
  return stage.IconMarkTxt.empty() ? name : name + " " + stage.IconMarkTxt;
}

}  // namespace racer::progression
