#pragma once

#include "engine/text/text.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"

namespace racer::social {

struct SocialTranslateData;

// Published when the height of a message changes, so that its list measures it again.
struct EventExecuteChatExpandAnim {
  std::string ClientMsgId;
};

// The translation below another player's message: a dividing line, dots while it is loading, and
// then the text.
class ChatTranslateAnim : public engine::Component {
 public:
  // Shows the current state without animations. `result` is null if there is no translation.
  void SetTranslateView(const std::string& messageId, bool translating,
                        const SocialTranslateData* result);

  void ExecuteTranslatingAnim();
  void ExecuteTranslateCompleteAnim(const std::string& text);
  void ExecuteHideTranslateAnim();

  void OnDisabled() override { Kill(); }

 private:
  void Kill();
  void ExecuteExpandAnim();
  void ShowParts(bool isLoading, bool isTranslated);
  void LoadingDotAnim();

  engine::Ref<engine::RectTransform> dividingLine;
  engine::Ref<engine::CanvasGroup> loadingCanvasGroup;
  std::vector<engine::Ref<engine::RectTransform>> loadingDots;
  engine::Ref<engine::Text> translateText;
  engine::Ref<engine::CanvasGroup> translation;  // the text and the logo of the service
  std::string clientMsgId;
  engine::Tween translateAnimSeq, loadingDotAnimSeq;

  BOOST_DESCRIBE_CLASS(ChatTranslateAnim, (Component), (), (),
                       (dividingLine, loadingCanvasGroup, loadingDots, translateText, translation))
};

}  // namespace racer::social
