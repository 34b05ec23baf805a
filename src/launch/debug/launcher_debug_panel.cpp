/*
 * Shows the stored login and server URLs, and writes the edited values back before the game
 * launches. `loginUserInfo` and `debugDomainData` hold what was loaded, and saving updates them
 * from the input fields.
 */
#include "launch/debug/launcher_debug_panel.h"

#ifdef RACER_DEVELOPMENT

#include "engine/data/json.h"
#include "engine/data/preferences.h"
#include "net/account/login_helper.h"

namespace racer::launch {

using engine::Preferences;

RACER_COMPONENT(LauncherDebugPanel);

void LauncherDebugPanel::Setup(std::function<void()> launchCallback) {
  // Must come first, because the following calls show what it loads.
  SetData();
  SetDomainDropdown();
  SetLoginUserView(loginUserInfo);
  SetDomainView(debugDomainData);
  gameLaunchCallback = std::move(launchCallback);
}

void LauncherDebugPanel::SetData() {
  auto user = net::LoginHelper::GetLoginUserInfo();
  // Falls back to the guest. With neither, the default record has an empty token, and the panel
  // shows `notLoginTips`.
  if (!user) user = net::LoginHelper::GetGuestUserInfo();
  loginUserInfo = user.value_or(net::LoginUserInfo());
  const std::string stored = Preferences::GetString(TestDomainKey);
  const bool isRead = !stored.empty() && engine::ReadJson(stored, debugDomainData, TestDomainKey);
  // Used if nothing is stored or the stored JSON cannot be read.
  if (!isRead && !domainDataArray.empty()) debugDomainData = domainDataArray.front().DomainData();
}

void LauncherDebugPanel::SetDomainDropdown() {
  std::vector<std::string> titles;
  for (const DebugDomain& domain : domainDataArray) titles.push_back(domain.Title);
  domainDropdown->SetOptions(std::move(titles));
  for (std::size_t i = 0; i < domainDataArray.size(); ++i) {
    if (domainDataArray[i].DomainData() == debugDomainData) {
      // Set without notification, because OnDropDownChanged would load the set and fill the fields
      // again. URLs that match no set leave the selection alone.
      domainDropdown->SetValueWithoutNotify(static_cast<int>(i));
    }
  }
}

void LauncherDebugPanel::SetLoginUserView(const net::LoginUserInfo& user) {
  tokenInputField->SetText(user.token.empty() ? notLoginTips : user.token);
  userIdInputField->SetText(std::to_string(user.userId));
}

void LauncherDebugPanel::SetDomainView(const DomainData& domain) {
  wsInputField->SetText(domain.UrlWs);
  httpInputField->SetText(domain.UrlHttp);
  accountBaseInputField->SetText(domain.UrlAccountBase);
  accountEmailInputField->SetText(domain.UrlAccountEmail);
}

void LauncherDebugPanel::OnDropDownChanged(int index) {
  // An index out of range throws before anything changes.
  debugDomainData = domainDataArray.at(index).DomainData();
  SetDomainView(debugDomainData);
}

void LauncherDebugPanel::OnConfirmClick() {
  // Both are saved before the callback, so the launch already finds the new values.
  SaveDomainData();
  SaveLoginUserInfo();
  if (gameLaunchCallback) gameLaunchCallback();
  GetObject().SetActive(false);
}

void LauncherDebugPanel::SaveDomainData() {
  // The order must match the members of DomainData. All four are strings, so the compiler would
  // not notice a swap.
  debugDomainData = {wsInputField->GetText(), httpInputField->GetText(),
                     accountBaseInputField->GetText(), accountEmailInputField->GetText()};
  NetworkSettings::Instance().DebugDomain = debugDomainData;
  Preferences::SetString(TestDomainKey, engine::WriteJson(debugDomainData));
}

void LauncherDebugPanel::SaveLoginUserInfo() {
  std::string token = tokenInputField->GetText();
  // The tip is shown in place of a token and must not be saved as one. The loaded token is kept
  // instead.
  if (token.empty() || token == notLoginTips) token = loginUserInfo.token;
  // Without a token there is no login to save, and a changed user id is ignored.
  if (token.empty()) return;
  loginUserInfo.token = token;
  engine::ParseText(userIdInputField->GetText(), loginUserInfo.userId);
  net::LoginHelper::SaveUserInfo(loginUserInfo);
}

}  // namespace racer::launch

#endif
