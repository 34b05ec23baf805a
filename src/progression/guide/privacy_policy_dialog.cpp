/*
 * Handles the buttons of the consent dialog. Each one reports the click to the server first; the
 * two links then open a page and leave the dialog open, while agreeing stores the consent and
 * closes it.
 */
#include "progression/guide/privacy_policy_dialog.h"

#include "core/platform/web_pages.h"
#include "core/settings/player_prefs.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"

namespace racer::progression {

using core::WebPages;
using net::WsClient;
using net::WsClientEvents;

RACER_COMPONENT(PrivacyPolicyDialog);

void PrivacyPolicyDialog::Agree() {
  WsClient::Instance().SendEvent(WsClientEvents::ReportPrivacyClick);
  // Stored before the callback, so that code it runs already finds the privacy guide finished.
  core::CPlayerPrefs::SetBool(PrivacyPolicyDialogCtx::AgreePrivacyPolicyKey, true);
  if (dialogContext.OnComplete) dialogContext.OnComplete();
  Close();
}

void PrivacyPolicyDialog::ServiceButtonClick() {
  WsClient::Instance().SendEvent(WsClientEvents::ReportPrivacyCheckService);
  WebPages::Open(&WebPages::terms);
}

void PrivacyPolicyDialog::PrivacyButtonClick() {
  WsClient::Instance().SendEvent(WsClientEvents::ReportPrivacyCheck);
  WebPages::Open(&WebPages::privacy);
}

}  // namespace racer::progression
