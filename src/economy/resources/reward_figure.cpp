/*
 * Shows the model of an item that is an athlete or a skin; a skin also passes its item id as text,
 * anything else an empty string.
 */
#include "economy/resources/reward_figure.h"

#include "ui/items/res_display_handler.h"
#include "ui/items/reward_data_ext.h"

namespace racer::economy {

RACER_COMPONENT(RewardFigure);

void RewardFigure::Setup(std::int32_t itemId) {
  const bool isSkin = ui::RewardDataExt::ParseMainType(itemId) == core::ResMainType::Skin;
  athlete->Show(ui::ResDisplayHandler::ModelAddress(itemId), isSkin ? std::to_string(itemId) : "");
}

}  // namespace racer::economy
