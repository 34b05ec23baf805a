/*
 * Fills a reward cell and animates its number when the reward is multiplied. Setup has to come
 * first, because RewardMultiple counts up from the amount stored there. Both keep the newest
 * reward, so a click handler reads the multiplied amount even while the number is still counting.
 */
#include "economy/resources/box_reward_item.h"

#include "engine/text/icon.h"
#include "engine/text/text.h"
#include "engine/ui/shape.h"
#include "ui/items/res_display_handler.h"

namespace racer::economy {

RACER_COMPONENT(BoxRewardItem);

using engine::Tween;

void BoxRewardItem::Setup(const core::RewardData& data, ClickAction click) {
  RewardData = data;
  clickAction = std::move(click);
  frame->SetStyle("cell " + ui::ResDisplayHandler::GetRarityStyle(data.ItemId));
  icon->SetIcon(ui::ResDisplayHandler::IconAddress(data.ItemId));
  rewardNumText->SetText(std::to_string(data.ItemCnt));
  // Hidden again, in case the cell showed a multiple before.
  multipleText->GetObject().SetActive(false);
  Tween::Scale(*this, 1, 0.2f);
}

void BoxRewardItem::SetNumText(float value) {
  rewardNumText->SetText(std::to_string(std::lrint(value)));
}

void BoxRewardItem::RewardMultiple(const core::RewardData& data, int multiple, float delay) {
  // Reads the old amount before RewardData is replaced, or the count would start at its end.
  const auto from = static_cast<float>(RewardData.ItemCnt), to = static_cast<float>(data.ItemCnt);
  RewardData = data;
  multipleText->SetText(fmt::format("x{}", multiple));
  multipleText->GetTransform().SetLocalScale(2);
  // Stops an earlier run, so that two animations don't write the same number.
  multipleAnim.Kill();
  multipleAnim =
      engine::Sequence(*this)
          .AppendInterval(delay)
          .AppendCallback([this] { multipleText->GetObject().SetActive(true); })
          .Append(Tween::Scale(*multipleText, 1, 0.2f).SetEase(engine::Ease::OutSine))
          .Join(Tween::Run(*this, from, to, 0.5f, [this](float value) { SetNumText(value); }));
}

void BoxRewardItem::OnClick() {
  if (clickAction) clickAction(*this);
}

}  // namespace racer::economy
