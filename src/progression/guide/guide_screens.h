#pragma once

#include <functional>
#include <string>

#include "core/dialog/open.h"
#include "core/settings/pref_keys.h"
#include "progression/guide/common_guide_click.h"

// What a guide shows. GuideUtil and GameIntroductionTool open them.
namespace racer::progression {

// All is dark but the next thing to press, and the coach says why.
class CommonGuideDialog;
struct CommonGuideDialogContext : core::DialogContext {
  std::string GuideText;                      // in the player's language; without one nobody speaks
  engine::Vector2 TextPosOffset{0};           // from the target
  bool TextPosIgnoreTrs = false;              // from the middle of the screen instead
  bool BgTransparent = false;                 // nothing is darkened
  bool ClickAnyClose = false;                 // a tap anywhere is enough
  bool PointerDownClose = false;              // the finger need not leave the target again
  bool ClosesAtFinish = false;                // at the latest when an athlete has finished
  engine::Ref<ICommonGuideClick> GuideClick;  // none: there is only something to say
  std::function<void()> GuidePositiveAction;  // once the player has done it
};

// Explains a mode in three pictures that appear one after the other.
class GameIntroductionDialog;
struct GameIntroductionCtx : core::DialogContext {
  std::string Title;                 // in the player's language
  std::string IntronKey, RewardKey;  // name the pictures
};

// The first question of the game.
class PrivacyPolicyDialog;
struct PrivacyPolicyDialogCtx : core::DialogContext {
  static constexpr core::DeviceKey AgreePrivacyPolicyKey{"AgreePrivacyPolicy"};
  std::function<void()> OnComplete;
};

class RateUsDialog;  // how the player likes the game; open it with OpenOnce

}  // namespace racer::progression
