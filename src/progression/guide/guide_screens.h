#pragma once

#include <functional>
#include <string>

#include "core/dialog/open.h"
#include "core/settings/pref_keys.h"
#include "progression/guide/common_guide_click.h"

// Screens shown by guides. Open them with GuideUtil and GameIntroductionTool.
namespace racer::progression {

// Dims everything except the next element to press, while the coach explains why.
class CommonGuideDialog;
struct CommonGuideDialogContext : core::DialogContext {
  std::string GuideText;                      // in the player's language; hidden if empty
  engine::Vector2 TextPosOffset{0};           // relative to the target
  bool TextPosIgnoreTrs = false;              // relative to the screen's center instead
  bool BgTransparent = false;                 // does not dim the screen
  bool ClickAnyClose = false;                 // a tap anywhere is enough
  bool PointerDownClose = false;              // completes on touch instead of on release
  bool ClosesAtFinish = false;                // for races: blocks nothing, closes at the finish
  engine::Ref<ICommonGuideClick> GuideClick;  // null if there is only a text to show
  std::function<void()> GuidePositiveAction;  // runs when the player has completed the step
};

// Explains a game mode in three images that appear one after another.
class GameIntroductionDialog;
struct GameIntroductionCtx : core::DialogContext {
  std::string Title;                 // in the player's language
  std::string IntronKey, RewardKey;  // parts of the images' names
};

// Asks for consent to the privacy policy, before anything else.
class PrivacyPolicyDialog;
struct PrivacyPolicyDialogCtx : core::DialogContext {
  static constexpr core::DeviceKey AgreePrivacyPolicyKey{"AgreePrivacyPolicy"};
  std::function<void()> OnComplete;
};

class RateUsDialog;  // asks the player for a rating; open it with OpenOnce

}  // namespace racer::progression
