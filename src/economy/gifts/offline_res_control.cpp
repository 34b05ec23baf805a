/*
 * Shows the gift boxes at home as a pile with a sign above it. Each sync, and each countdown that
 * runs out, leads to ChangeState(), which compares the number of full boxes and the claim time
 * with those last shown. It then plays either GenerateBoxAnim(), which fits the pile to the new
 * number, or ClaimAnim(), which opens the boxes from the top down and sends their rewards to the
 * counters. A claim that is still playing is not interrupted by new boxes; they are added when it
 * ends. While isAnimating is set, taps do not open the dialog.
 */
#include "economy/gifts/offline_res_control.h"

#include "core/audio/audio_controller.h"
#include "core/events/event_bus.h"
#include "core/kits/collection_kit.h"
#include "core/kits/time_kit.h"
#include "core/screen/sub_scene.h"
#include "core/screen/ui_camera.h"
#include "core/services/context.h"
#include "economy/collect/collector_manager.h"
#include "economy/gifts/gifts_screens.h"
#include "economy/gifts/offline_res.h"
#include "economy/resources/res_anim_handler.h"
#include "engine/animation/animator.h"
#include "engine/data/localisation.h"
#include "engine/effects/sprite_renderer.h"
#include "engine/input/input.h"
#include "engine/physics/queries.h"
#include "engine/scene/copy.h"
#include "engine/text/world_text.h"
#include "engine/ui/canvas.h"
#include "engine/ui/pointer_events.h"
#include "ui/toolkit/count_down_center.h"

namespace racer::economy {

using core::CollectionKit;
using engine::Bind;
using engine::Localise;
using engine::Tween;
using engine::Vector3;
using ui::CountDownCenter;

RACER_COMPONENT(OfflineResBox);
RACER_COMPONENT(OfflineResTip);
RACER_COMPONENT(OfflineResControl);

namespace {

OfflineRes& GetGifts() { return core::Context::Services<OfflineRes>(); }

}  // namespace

void OfflineResBox::OnCreated() {
  anim->clipEvent += Bind<&OfflineResBox::AnimationCallBack>(this);
}

void OfflineResBox::AnimationCallBack(const std::string& evt) {
  // Takes the callback out before running it, so it runs once even if the clip reports its end
  // again, and so it can start the next animation itself.
  const Action action = evt == "unpack_end"  ? std::exchange(openComplete, nullptr)
                        : evt == "claim_end" ? std::exchange(claimComplete, nullptr)
                                             : nullptr;
  if (action) action();
}

void OfflineResBox::ReIdle() { anim->SetTrigger("ReIdle"); }

void OfflineResBox::OpenIdle(Action onComplete) {
  // Replaces the callback of an earlier opening, also when the new one is empty.
  openComplete = std::move(onComplete);
  anim->SetTrigger("Unpack");
}

void OfflineResBox::ClaimAnim(Action onComplete) {
  claimComplete = std::move(onComplete);
  anim->SetTrigger("Claim");
}

void OfflineResBox::SetAniSpeed(float speed) { anim->speed = speed; }

void OfflineResTip::OnCreated() {
  // Remembers the height from the layout, because Setup() moves the text to 0 when the time is
  // hidden.
  msgHeight = msgText->GetTransform().GetLocalPosition().y;
  core::Bus().Subscribe<core::EventChangeLang>(Bind<&OfflineResTip::OnChangeLang>(this));
}

// Chooses between the two looks of the sign. With 2 of 5 boxes full, it shows the ready look
// without a time line. With 5 of 5, the time line returns and says that the limit is reached. With
// none, it shows the waiting look and the time left.
void OfflineResTip::Setup(bool max, int boxNum, std::function<void()> click) {
  onClick = std::move(click);
  index = boxNum > 0 ? 1 : 0;
  timeMax = max;
  for (int i = 0; i < std::ssize(bgs); ++i) bgs[i]->SetActive(i == index);
  msgText->SetColor(msgColor.at(index));
  timeText->SetColor(timeColor.at(index));
  timeIcon->color = timeIconColor.at(index);
  redDot->SetActive(boxNum > 0);
  redDotNum->SetText(std::to_string(boxNum));
  // If a box is ready, hides the time until the next one, because it would look as if the player
  // had to wait before collecting.
  const bool hasTime = index == 0 || timeMax;
  timeText->GetObject().SetActive(hasTime);
  timeIcon->GetObject().SetActive(hasTime);
  msgText->GetTransform().SetLocalPosition({0, hasTime ? msgHeight : 0, 0});
  ShowTexts();
}

void OfflineResTip::ShowTexts() {
  msgText->SetText(Localise(index > 0 ? "label_idle_collect" : "label_idle_waiting"));
  // A running countdown is not redrawn here; its text comes from SetTimeText().
  if (timeMax) ShowTime(Localise("label_idle_max"));
}

void OfflineResTip::SetTimeText(std::int32_t leftTime) {
  ShowTime(core::TimeKit::TimeLeftFormat(leftTime));
}

// Places the clock in front of the text and centers both on the sign.
void OfflineResTip::ShowTime(const std::string& words) {
  constexpr float Gap = 0.1f;
  timeText->SetText(words);
  const auto place = [](const engine::Component& part, float x) {
    const Vector3 old = part.GetTransform().GetLocalPosition();
    part.GetTransform().SetLocalPosition({x, old.y, old.z});
  };
  // Each part is shifted by half of the other part's width plus the gap. With an icon 0.3 wide and
  // a text 0.9 wide, the centers are at -0.5 and 0.2, so the pair reaches from -0.65 to 0.65.
  place(*timeIcon, -(timeText->GetWidthOf(words) + Gap) / 2);
  place(*timeText, (timeIcon->size.x + Gap) / 2);
}

// The normal scale of the sign is 0.4, not 1.
Tween OfflineResTip::Hide(bool hide) { return Tween::Scale(*this, hide ? 0 : 0.4f, 0.3f); }

void OfflineResTip::CheckClick() const {
  if (!engine::Input::WasPressed() || engine::IsTouchOverInterface()) return;
  const auto subScenes = core::SubSceneManager::Instance();
  const auto* camera = subScenes ? subScenes->GetCamera(core::SubSceneType::HomeHub) : nullptr;
  engine::RayHit hit;
  if (!camera || !onClick) return;
  // The mask has one bit per layer, so layer 5 gives 32 and the ray ignores colliders on other
  // layers.
  const std::uint32_t ownLayer = 1u << touchArea->GetObject().GetLayer();
  if (engine::Raycast(camera->ScreenToRay(engine::Input::GetPosition()), hit, engine::Unlimited,
                      ownLayer) &&
      hit.collider == touchArea) {
    onClick();
  }
}

void OfflineResControl::OnFirstFrame() {
  core::Bus().Subscribe<EventOfflineResUpdate>(Bind<&OfflineResControl::OnUpdated>(this));
  // The sync may have arrived before this object subscribed, so the current state is shown right
  // away.
  ChangeState();
}

void OfflineResControl::OnDestroyed() {
  CountDownCenter::DefaultCenter().ExitCountDown(OfflineRes::BoxTipCountDown,
                                                 Bind<&OfflineResControl::OnCountDown>(this));
  // The callbacks of both sequences use this object, so they must not outlive it.
  claimSeq.Kill();
  genAnim.Kill();
}

void OfflineResControl::OnClick() {
  ShowDetailDialog();
  core::AudioController::PlayShotWithLoad(core::AudioConstant::SfxConfirm);
}

void OfflineResControl::ShowDetailDialog() {
  if (!isAnimating) core::OpenOnce<OfflineResDialog>();
}

void OfflineResControl::ChangeState() {
  const OfflineRes& gifts = GetGifts();
  cfg = gifts.GetOfflineResCfg();
  tipContent->SetActive(gifts.IsSyncEnd() && gifts.HasGifts());
  // The check for the sync is needed besides cfg, because level -1 also yields a row.
  if (!gifts.IsSyncEnd() || !cfg) return;
  const std::int32_t left = gifts.GetLeftTimeForNextBox();
  CountDownCenter& clock = CountDownCenter::DefaultCenter();
  // The time left may have changed with the level or the claim, so the old countdown cannot go on.
  clock.StopCountDown(OfflineRes::BoxTipCountDown);
  if (left > 0) {
    // Fills in the time without waiting for the first tick. As left is above 0, this does not lead
    // back into ChangeState().
    OnCountDown(left);
    clock.StartCountDown(left, OfflineRes::BoxTipCountDown,
                         Bind<&OfflineResControl::OnCountDown>(this));
  }
  const int boxNum = gifts.GetOwnedBoxCnt();
  // Also checks the time of the last claim, because a new level can reduce the number of full
  // boxes, too: its boxes may take longer to fill.
  const bool areClaimed = boxNum < ready && gifts.LastClaimTime > claimTime;
  // Stored before an animation starts, because the end of ClaimAnim() reads ready. On the first
  // call ready is still 0, so boxes claimed earlier are not animated.
  ready = boxNum;
  claimTime = gifts.LastClaimTime;
  if (areClaimed) return ClaimAnim();
  // Claimed boxes open first, because their rewards must reach the counters.
  if (!claimSeq.IsPlaying()) GenerateBoxAnim(boxNum);
}

void OfflineResControl::OnCountDown(std::int32_t leftTime) {
  tip->SetTimeText(leftTime);
  if (leftTime <= 0) ChangeState();
}

void OfflineResControl::SetTipPos() {
  // The index of the top box. Callers must have brought boxList to its new size before this runs.
  const int last = static_cast<int>(boxList.size()) - 1;
  const auto place = CollectionKit::GetElementSafe(tipContentPos, last);
  tipContent->GetTransform().SetPosition(place->GetTransform().GetPosition());
  auto* const hubCollider = GetComponentInParent<engine::BoxCollider>();
  if (!hubCollider) return;
  const float height = CollectionKit::GetElementSafe(colliderY, last);
  const Vector3 size = hubCollider->GetSize(), center = hubCollider->GetCenter();
  hubCollider->SetSize({size.x, height, size.z});
  // Half the height as center keeps the bottom at 0: a height of 3 reaches from 0 to 3.
  hubCollider->SetCenter({center.x, height / 2, center.z});
}

void OfflineResControl::GenerateBoxAnim(int boxNum) {
  constexpr float AnimTime = 0.5f;
  isAnimating = true;
  // The replaced sequence no longer clears isAnimating; the new one does so at its end.
  genAnim.Kill();
  genAnim = engine::Sequence(*this)
                .Append(tip->Hide(true))
                .AppendCallback([this, boxNum] {
                  SetTipPos();
                  tip->Setup(boxNum == cfg->BoxLimit, boxNum, [this] { ShowDetailDialog(); });
                })
                .AppendInterval(AnimTime)
                .Append(tip->Hide(false))
                .AppendCallback([this] { isAnimating = false; });
  // Runs at once, while the sign is still shrinking, so SetTipPos() above already finds the new
  // pile.
  GenerateBox(boxNum);
}

void OfflineResControl::GenerateBox(int boxNum) {
  constexpr float AnimTime = 0.5f;
  // No full boxes still give one, shown open and empty. With 7 full boxes and 5 places, 5 are
  // shown.
  const int shown = std::clamp(boxNum, 1, static_cast<int>(boxContent.size()));
  while (std::ssize(boxList) < shown) {
    // The current size of boxList is the index of the next free place.
    engine::SceneObject& box = engine::Instantiate(*boxPer, boxContent[boxList.size()].Get());
    boxList.emplace_back(box.GetComponent<OfflineResBox>());
    box.GetTransform().SetLocalPosition(Vector3(0));
    box.GetTransform().SetLocalScale(0);
    Tween::Scale(box, boxScale, AnimTime).SetEase(engine::Ease::OutBack);
  }
  for (; std::ssize(boxList) > shown; boxList.pop_back()) {
    engine::Destroy(&boxList.back()->GetObject());
  }
  for (const auto& box : boxList) {
    // The bottom box survives a claim, which has sped it up and left it open.
    box->SetAniSpeed(1);
    boxNum > 0 ? box->ReIdle() : box->OpenIdle({});
  }
}

void OfflineResControl::ClaimAnim() {
  constexpr float Pause = 0.8f;
  isAnimating = true;
  genAnim.Kill();
  claimSeq.Kill();
  // Must come before the boxes open, and before boxList shrinks, since its size is the number of
  // boxes claimed.
  HoldCounters(static_cast<int>(boxList.size()));
  // With three boxes, they open at 0.3, 1.1 and 1.9 seconds, and the sign grows back from 2.7 to
  // 3.0.
  claimSeq = engine::Sequence(*this).Append(tip->Hide(true)).AppendCallback([this] {
    tip->Setup(false, 0, [this] { ShowDetailDialog(); });
    SetTipPos();
  });
  for (int i = static_cast<int>(boxList.size()) - 1; i >= 0; --i) {
    // Copies the reference, because boxList lets go of the upper boxes below, before their turn
    // comes.
    claimSeq.AppendCallback([this, box = boxList[i], i] { BoxClaimAnim(box, i); })
        .AppendInterval(Pause);
  }
  // Keeps the bottom box as the empty one. The callback above runs later, so it places the sign
  // over this single box.
  boxList.resize(1);
  claimSeq.Append(tip->Hide(false)).OnComplete([this] {
    isAnimating = false;
    // ChangeState() only updated ready while the claim was playing.
    if (ready > 0) GenerateBoxAnim(ready);  // boxes that were filled in the meantime
  });
}

void OfflineResControl::BoxClaimAnim(engine::Ref<OfflineResBox> box, int index) {
  box->SetAniSpeed(1.5f);
  box->OpenIdle([this, box, index] {
    FlyRewards(box->GetTransform().GetPosition() + flyOffset);
    // The upper boxes vanish and are destroyed after their animation; box 0 stays open in its
    // place.
    if (index > 0) box->ClaimAnim([box] { engine::Destroy(&box->GetObject()); });
  });
}

void OfflineResControl::HoldCounters(int boxes) const {
  // Works on a copy, because the amount is multiplied: 50 per box and 3 boxes make 150.
  for (core::RewardData reward : cfg->IdleReward) {
    reward.ItemCnt *= boxes;
    auto* const counter = CollectorManager::Instance().FindCollectUIUpdater(reward.GetResType());
    if (counter) counter->SetUpdateOriginValue(ResAnimHandler::CalOriValue(reward));
  }
}

void OfflineResControl::FlyRewards(Vector3 fromPos) const {
  // Uses the amounts of a single box, since this runs once for each box that opens.
  for (const core::RewardData& reward : cfg->IdleReward) {
    CollectorManager::Instance().Show({.ResData = reward, .From = CalScreenPos(fromPos)});
  }
}

// Converts a position in the home to the interface position that covers the same pixel.
std::optional<Vector3> OfflineResControl::CalScreenPos(Vector3 worldPos) {
  const auto subScenes = core::SubSceneManager::Instance();
  const auto* camera = subScenes ? subScenes->GetCamera(core::SubSceneType::HomeHub) : nullptr;
  const auto interface = core::UICamera::Current;
  if (!camera || !interface || !interface->UiCam) return std::nullopt;
  Vector3 point = camera->WorldToScreen(worldPos);
  // The depth from the home's camera means nothing to the interface camera, so the canvas distance
  // replaces it.
  point.z = engine::Canvas::Distance;
  return interface->UiCam->ScreenToWorld(point);
}

}  // namespace racer::economy
