/*
 * Labels an option by building the text key from its ID, so ID 2 looks up "clan_apply_setting_2".
 */
#include "social/clan/clan_apply_option.h"

#include "engine/data/localisation.h"

namespace racer::social {

RACER_COMPONENT(ClanApplyOption);

void ClanApplyOption::Setup(int id) {
  sortTypeText->SetText(engine::Localise(fmt::format("clan_apply_setting_{}", id)));
}

}  // namespace racer::social
