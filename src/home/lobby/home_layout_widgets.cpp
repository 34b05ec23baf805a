#include "home/lobby/home_layout_widgets.h"

#include "athletes/capture/capture_screens.h"
#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "home/lobby/home_ui.h"
#include "progression/unlock/unlock_check.h"

namespace racer::home {

RACER_COMPONENT(HomeLayoutCommon);
RACER_COMPONENT(HomeLayoutClaw);
RACER_COMPONENT(HomeLayoutStyle);
RACER_COMPONENT(HomeLayoutRank);
RACER_COMPONENT(HomeLayoutControl);

namespace {

void ShowComingSoon() { core::TipsDialog::ShowDialog(engine::Localise("label_coming_soon")); }

void HideLobby(bool hide) {
  if (const auto home = HomeUI::InsHome()) home->HideUI(hide);
}

}  // namespace

void HomeLayoutCommon::Refresh() {
  modelObj->SetActive(progression::UnlockCheck::ModelUnlock(module));
}

void HomeLayoutClaw::OnBtnClick() {
  core::Open<athletes::CaptureGachaDialog>(athletes::CaptureGachaCtx{{}, &HideLobby});
}
void HomeLayoutStyle::OnBtnClick() { ShowComingSoon(); }
void HomeLayoutRank::OnBtnClick() { ShowComingSoon(); }

void HomeLayoutControl::Setup() {
  for (auto* item : GetComponentsInChildren<HomeLayoutBase>()) item->Setup();
}

void HomeLayoutControl::Refresh() {
  for (auto* item : GetComponentsInChildren<HomeLayoutBase>()) item->Refresh();
}

}  // namespace racer::home
