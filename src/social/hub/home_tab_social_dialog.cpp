/*
 * Switches the social hub between its tabs and, inside the clan tab, between two halls depending
 * on whether the player is in a clan. Opening the hub connects the red dots, checks the unlock
 * state and then picks a tab. The stored unlock flag decides whether a later selection has an
 * effect. The clan tab also listens to group events, so its halls are swapped when membership
 * changes and not just when the tab is shown.
 */
#include "social/hub/home_tab_social_dialog.h"

#include "core/services/context.h"
#include "net/analytics/page_open_report.h"
#include "progression/unlock/unlock_check.h"
#include "social/base/social_controller.h"
#include "social/clan/clan_handler.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {

using engine::Bind;
using progression::UnlockCheck;

RACER_COMPONENT(HomeTabSocialClanView);
RACER_COMPONENT(HomeTabSocialDialog);

namespace {

void SetShown(ViewBase& hall, bool isShown) {
  if (isShown) hall.Init();
  hall.GetObject().SetActive(isShown);
  if (isShown) {
    hall.Show();
  } else {
    hall.Hide();
  }
}

}  // namespace

void HomeTabSocialClanView::OnCreated() {
  auto& listener = core::Context::Services<SocialController>().group.listener;
  listener.OnJoinedGroupAdded += Bind<&HomeTabSocialClanView::OnGroupAdded>(this);
  listener.OnJoinedGroupDeleted += Bind<&HomeTabSocialClanView::OnGroupDeleted>(this);
}

void HomeTabSocialClanView::Show() {
  net::PageOpenReport::Report(net::PageOpenEvent::SocialClan);
  UpdateView();
}

void HomeTabSocialClanView::Hide() { clanHallOutside->Hide(); }

void HomeTabSocialClanView::OnGroupAdded(const LocalGroup& group) {
  constexpr float RainTime = 4, FadeTime = 1;
  if (!group.Is(GroupType::Clan)) return;
  UpdateView();
  // Stops the fade of an earlier join first, because its completion would hide the confetti in the
  // middle of the new run.
  engine::Tween::KillAll(*confetti);
  confetti->SetAlpha(1);
  confetti->GetObject().SetActive(true);
  engine::Tween::Fade(*confetti, 0, FadeTime).SetDelay(RainTime).OnComplete([this] {
    confetti->GetObject().SetActive(false);
  });
}

void HomeTabSocialClanView::OnGroupDeleted(const LocalGroup& group) {
  if (group.Is(GroupType::Clan)) UpdateView();
}

void HomeTabSocialClanView::UpdateView() {
  const bool isInClan = ClanHandler::IsInClan();
  SetShown(*clanHallWithin, isInClan);
  SetShown(*clanHallOutside, !isInClan);
}

void HomeTabSocialDialog::Open() {
  HomePanelBase::Open();
  auto& dots = core::Context::Services<ui::RedDotManager>();
  for (std::size_t i = 0; i < tabRedDot.size(); ++i) {
    // The number texts are optional: with three dots and two counts, the dot at index 2 is
    // registered with a null count.
    dots.SetRedDotNodeCallback(fmt::format("{}.{}", ui::RedDotConst::HomeSocialTab, i), {},
                               tabRedDot[i], i < tabRedCount.size() ? tabRedCount[i] : nullptr);
  }
  unlock = UnlockCheck::ModelUnlock(net::ModuleType::WholeSocial);
  lockMsg->SetActive(!unlock);
  tabContent->SetActive(unlock);
  tabButtonHub->GetObject().SetActive(unlock);
  if (unlock) {
    tabButtonHub->Init();
  } else {
    lockText->SetText(UnlockCheck::GetModuleLockMsg(net::ModuleType::WholeSocial));
  }
  if (isAway) tabButtonHub->Exit();  // ends the search there
  const int open = std::exchange(isAway, false) ? -1 : tabButtonHub->GetSelectedIndex();
  // Button indices start at 0 and tab types at 1. A selected index of 1 becomes FriendsPage (2),
  // which SelectTab turns back into 1, while -1 leads to the clan page.
  SelectTab(open < 0 ? SocialTabType::ClanPage : static_cast<SocialTabType>(open + 1));
}

void HomeTabSocialDialog::SelectTab(SocialTabType tabType) {
  if (unlock) tabButtonHub->Select(static_cast<int>(tabType) - 1);
}

}  // namespace racer::social
