/*
 * Fills the rows of the career road from their config and reward status. The overrides of Setup
 * first run the base version, which fills the mark on the track, and then set their own parts.
 * Reward and card views come from pools that are created on the first Setup and kept for later
 * ones, so a Setup has to overwrite whatever the row showed before. Claiming is the one animated
 * change: it tears the ticket, stamps it and then marks its rewards.
 */
#include "progression/career_road/career_road_cells.h"

#include "core/kits/string_kit.h"
#include "engine/data/localisation.h"
#include "net/config/range.h"
#include "progression/career_road/career_road_mgr.h"
#include "progression/stages/stage_handler.h"
#include "ui/bubbles/bubble_controller.h"

namespace racer::progression {

using economy::RewardStatus;
using engine::Ease;
using engine::Tween;

RACER_COMPONENT(CareerRoadCellBanner);
RACER_COMPONENT(CareerRoadCellExpAnchor);
RACER_COMPONENT(CareerRoadCellViewBanner);
RACER_COMPONENT(CareerRoadReward);
RACER_COMPONENT(CareerRoadCellViewRwd);
RACER_COMPONENT(CareerRoadCellViewStage);

void CareerRoadCellExpAnchor::Setup(const CareerRoadCfg& row) {
  const net::StageCfg* const cfg = StageHandler::ConfigByTrophy(row.Trophy);
  // ConfigByTrophy may return a stage that began further down, so the badge needs an exact match.
  // If a stage starts at 400, the row at 400 gets the badge and a row at 450 does not.
  const bool isStart = cfg && cfg->Start == row.Trophy;
  stage = isStart ? cfg->Stage : 0;
  trophyNum->SetText(core::StringKit::NumberStr(row.Trophy));
  stageDisplayItem->GetObject().SetActive(isStart);
  if (isStart) stageDisplayItem->Setup(stage);
}

// Names the stage that the last Setup stored. That is 0 when no stage starts here, but then the
// badge is hidden.
void CareerRoadCellExpAnchor::OnStageTip() {
  const std::string name = StageDisplayHandler::GetStageName(StageHandler::ConfigByStage(stage));
  ui::BubbleController::Instance().ShowTextBubble({name}, stageDisplayItem->GetTransform(),
                                                  [](ui::TextTipsBubble& bubble) {
                                                    bubble.SetOffset({0, 0.7f});
                                                  });
}

// The status is left to the overrides, as the mark looks the same whether or not the row is
// claimed.
void CareerRoadCellView::Setup(const CareerRoadCfg& row, RewardStatus) { stageView->Setup(row); }

void CareerRoadCellBanner::Setup(const CareerRoadCfg& row) {
  const auto findTemplate = [](const std::string& asset) {
    // An empty name stays empty instead of turning into the bare folder "career/".
    return asset.empty() ? asset : "career/" + asset;
  };
  titleText->SetText(engine::Localise(row.TitleKey, row.TitleParam));
  picture.Show(findTemplate(row.BannerAsset), *bannerImg);
  ground.Show(findTemplate(row.BannerBgAsset), *bannerBgImg);
}

void CareerRoadCellViewBanner::Setup(const CareerRoadCfg& row, RewardStatus status) {
  CareerRoadCellView::Setup(row, status);
  banner->Setup(row);
}

void CareerRoadReward::Setup(const core::RewardData& reward, RewardStatus status) {
  rewardItem->Setup(reward);
  // Set at once, without a fade, so that a row claimed earlier appears in the state that
  // ClaimRewards ends with.
  claimedMask->SetAlpha(status == RewardStatus::Claimed ? 1.0f : 0.0f);
}

void CareerRoadCellViewRwd::Setup(const CareerRoadCfg& row, RewardStatus status) {
  CareerRoadCellView::Setup(row, status);
  // Comes before the rest because it also stops a claim animation that is still running on this
  // view.
  ResetTicket(status == RewardStatus::Claimed);
  lockGroup->SetActive(status == RewardStatus::Locked);
  claimGroup->SetActive(status == RewardStatus::CanClaim);
  // The ticket is named after its first reward only. The check keeps front() from being called on
  // an empty list.
  ticketIdText->SetText(row.Rewards.empty()
                            ? std::string()
                            : ui::ResDisplayHandler::GetNameText(row.Rewards.front().ItemId));
  if (!rewardPool) rewardPool.emplace(careerRoadReward);
  const int count = static_cast<int>(row.Rewards.size());
  const auto views = rewardPool->InstantiateAll(count, *rewardContainer);
  for (int i = 0; i < count; ++i) views[i]->Setup(row.Rewards[i], status);
}

void CareerRoadCellViewRwd::ResetTicket(bool isClaimed) {
  // Must come first, or the running sequence would go on changing the position, rotation and alpha
  // that are reset below.
  ticketClaimAnim.Kill();
  // Stored once, before PlayClaimAnim can move the stub. Reading it again later could pick up a
  // place halfway through the tear.
  if (!ticketRightOriginPos) ticketRightOriginPos = ticketRight->GetRect()->GetAnchoredPosition();
  fullTicket->SetActive(!isClaimed);
  claimedMark->SetActive(isClaimed);
  ticketLeft->SetActive(isClaimed);
  // The stub stays hidden in both resting states; it is shown only while PlayClaimAnim tears it
  // off.
  ticketRight->SetActive(false);
  claimedMark->GetTransform().SetLocalScale(1);
  ticketRightImg->SetAlpha(1);
  ticketRight->GetTransform().SetLocalEuler(engine::Vector3(0));
  ticketRight->GetRect()->SetAnchoredPosition(*ticketRightOriginPos);
}

// Needs an earlier Setup, which creates the rewardPool used at the end. Swaps the whole ticket for
// its two halves, then twists the stub for 0.5 s, lets it slide away for 0.35 s and shrinks the
// mark from double size for 0.25 s. These 1.1 s match the ClaimAnimation delay in
// CareerRoadMgr::OnCareerRoadClaimed, so change them together.
void CareerRoadCellViewRwd::PlayClaimAnim() {
  ResetTicket(false);
  lockGroup->SetActive(false);
  claimGroup->SetActive(false);
  fullTicket->SetActive(false);
  ticketLeft->SetActive(true);
  ticketRight->SetActive(true);
  claimedMark->GetTransform().SetLocalScale(2);
  const float width = ticketRight->GetRect()->GetWidth();
  ticketClaimAnim =
      engine::Sequence(*this)
          .Append(Tween::LocalRotate(*ticketRight, {0, 0, -10}, 0.5f).SetEase(Ease::InOutBack))
          .Append(Tween::AnchoredMoveX(*ticketRight, width, 0.35f))
          .Join(Tween::LocalRotate(*ticketRight, {0, 0, -20}, 0.35f))
          .Join(Tween::Fade(*ticketRightImg, 0, 0.25f))
          .AppendCallback([this] { claimedMark->SetActive(true); })
          .Append(Tween::Scale(*claimedMark, 1, 0.25f).SetEase(Ease::OutSine))
          .OnComplete([this] {
            for (auto* const reward : rewardPool->GetAllActivationItem()) reward->ClaimRewards();
          });
}

void CareerRoadCellViewStage::Setup(const CareerRoadCfg& row, RewardStatus status) {
  CareerRoadCellView::Setup(row, status);
  // Without a stage for this trophy count, both texts keep what they showed before.
  if (const net::StageCfg* const stage = StageHandler::ConfigByTrophy(row.Trophy)) {
    titleText->SetText(StageDisplayHandler::GetStageName(*stage));
    subTitleText->SetText(engine::Localise(stage->DescAsset));
  }
  const auto& colors = CareerRoadHandler::GetCfg().CareerRoadColorCfg;
  const auto color =
      std::ranges::find_if(colors, [&](const auto& band) { return net::InRange(band, row.Index); });
  if (color != colors.end()) card->SetFill(color->DarkAreaColor);
  banner->Setup(row);
  // Headline and cards vanish together when there are no rewards, in line with the smaller height
  // that CalRectHeight then returns.
  news->SetActive(!row.Rewards.empty());
  itemRoot->SetActive(!row.Rewards.empty());
  if (!itemPool) itemPool.emplace(itemPre);
  const int count = static_cast<int>(row.Rewards.size());
  const auto cards = itemPool->InstantiateAll(count, *itemRoot);
  for (int i = 0; i < count; ++i) cards[i]->Setup(row.Rewards[i].ItemId);
}

}  // namespace racer::progression
