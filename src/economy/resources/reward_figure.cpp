#include "economy/resources/reward_figure.h"

#include "economy/resources/res_display_handler.h"
#include "economy/resources/reward_data_ext.h"

namespace racer::economy {

RACER_COMPONENT(RewardFigure);

void RewardFigure::Setup(std::int32_t itemId) {
  const bool isSkin = RewardDataExt::ParseMainType(itemId) == core::ResMainType::Skin;
  athlete->Show(ResDisplayHandler::ModelAddress(itemId), isSkin ? std::to_string(itemId) : "");
}

}  // namespace racer::economy
