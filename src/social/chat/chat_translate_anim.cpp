/*
 * Shows and animates the translation below a message. Each change first switches the parts to
 * their final state, then publishes an event so that the list can measure the new height, and only
 * then sets the starting values and runs the tweens. The dots have a sequence of their own,
 * because they repeat endlessly while the other one ends.
 */
#include "social/chat/chat_translate_anim.h"

#include "core/events/event_bus.h"
#include "social/chat/translate_handler.h"

namespace racer::social {

using engine::Tween;
using engine::Vector3;

RACER_COMPONENT(ChatTranslateAnim);

namespace {

constexpr float Wait = 2 / 15.0f, GrowTime = 0.2f;
constexpr float DotTime = 1 / 3.0f, DotHeight = 10, DotPause = 1;

}  // namespace

void ChatTranslateAnim::Kill() {
  translateAnimSeq.Kill();
  loadingDotAnimSeq.Kill();
}

// Resets the scale and alpha too, because a stopped animation may have left them halfway.
void ChatTranslateAnim::ShowParts(bool isLoading, bool isTranslated) {
  dividingLine->SetLocalScale(1);
  dividingLine->GetObject().SetActive(isLoading || isTranslated);
  loadingCanvasGroup->GetObject().SetActive(isLoading);
  loadingCanvasGroup->SetAlpha(isLoading ? 1 : 0);
  translation->GetObject().SetActive(isTranslated);
  translation->SetAlpha(isTranslated ? 1 : 0);
}

void ChatTranslateAnim::SetTranslateView(const std::string& messageId, bool translating,
                                         const SocialTranslateData* result) {
  Kill();
  clientMsgId = messageId;
  translateText->SetText(result ? result->TranslateMsg.text() : "");
  ShowParts(translating, result && result->Displayable);
  if (translating) LoadingDotAnim();
}

void ChatTranslateAnim::ExecuteTranslatingAnim() {
  ShowParts(true, false);
  ExecuteExpandAnim();
  // While handling the event, the list may have called SetTranslateView, which starts the dots at
  // once. They must stop, because here they start after the fade.
  Kill();
  dividingLine->SetLocalScale(Vector3(0, 1, 0));
  loadingCanvasGroup->SetAlpha(0);
  Tween loading = Sequence(*this);
  loading.AppendInterval(Wait)
      .Append(Tween::Fade(*loadingCanvasGroup, 1, DotTime))
      .AppendCallback([this] { LoadingDotAnim(); });
  translateAnimSeq = Sequence(*this);
  translateAnimSeq.AppendInterval(Wait)
      .Append(Tween::Scale(*dividingLine, 1, GrowTime))
      .Insert(0, loading);
}

void ChatTranslateAnim::ExecuteTranslateCompleteAnim(const std::string& text) {
  // The text must be set before the event, because the height depends on it.
  translateText->SetText(text);
  ShowParts(false, true);
  ExecuteExpandAnim();
  Kill();
  translation->SetAlpha(0);
  translateAnimSeq = Sequence(*this);
  // The line keeps the full scale that ShowParts gave it, so only the fade that runs alongside is
  // visible.
  translateAnimSeq.AppendInterval(Wait)
      .Append(Tween::Scale(*dividingLine, 1, GrowTime))
      .Join(Tween::Fade(*translation, 1, GrowTime));
}

void ChatTranslateAnim::ExecuteHideTranslateAnim() {
  Kill();
  ShowParts(false, false);
  ExecuteExpandAnim();
}

// Call it before starting any animation, because the list may set up the message again, which stops
// all animations.
void ChatTranslateAnim::ExecuteExpandAnim() {
  core::Bus().Publish(EventExecuteChatExpandAnim{clientMsgId});
}

// Each dot starts when the one before it begins to fall. With three dots, they start at 0, 1/3 and
// 2/3 seconds, the last one lands at 4/3, and with the pause a round takes 7/3 seconds.
void ChatTranslateAnim::LoadingDotAnim() {
  loadingDotAnimSeq.Kill();
  loadingDotAnimSeq = Sequence(*this);
  float start = 0;
  for (const auto& dot : loadingDots) {
    dot->SetAnchoredY(0);
    loadingDotAnimSeq.Insert(start, Tween::AnchoredMoveY(*dot, DotHeight, DotTime))
        .Insert(start + DotTime, Tween::AnchoredMoveY(*dot, 0, DotTime));
    start += DotTime;
  }
  loadingDotAnimSeq.AppendInterval(DotPause).SetLoops(engine::Endless);
}

}  // namespace racer::social
