#pragma once

#ifdef RACER_DEVELOPMENT

#include <functional>
#include <vector>

#include "engine/text/text_input.h"
#include "engine/widgets/dropdown.h"
#include "launch/account/network_settings.h"
#include "net/account/account_records.h"

namespace racer::launch {

// A set of servers that can be selected in the panel.
struct DebugDomain {
  std::string Title;
  std::string UrlWs, UrlHttp, UrlAccountBase, UrlAccountEmail;

  launch::DomainData DomainData() const {
    return {UrlWs, UrlHttp, UrlAccountBase, UrlAccountEmail};
  }
  BOOST_DESCRIBE_CLASS(DebugDomain, (), (Title, UrlWs, UrlHttp, UrlAccountBase, UrlAccountEmail),
                       (), ())
};

// Lets developers enter servers and a login before the game launches. The servers are only stored,
// and no connection uses them. The panel's template is "launch/DebugPanel". Release builds do not
// contain the panel, because it shows the login token.
class LauncherDebugPanel : public engine::Component {
 public:
  static constexpr const char* TestDomainKey = "test_domain";
  static constexpr const char* notLoginTips = "未登录";

  // `launchCallback` is called when the choice is confirmed.
  void Setup(std::function<void()> launchCallback);
  void OnConfirmClick();
  void OnDropDownChanged(int index);

 private:
  void SetData();
  void SetDomainDropdown();
  void SetLoginUserView(const net::LoginUserInfo& user);
  void SetDomainView(const DomainData& domain);
  void SaveDomainData();
  void SaveLoginUserInfo();

  std::vector<DebugDomain> domainDataArray;
  engine::Ref<engine::Dropdown> domainDropdown;
  engine::Ref<engine::TextInput> tokenInputField, userIdInputField;
  engine::Ref<engine::TextInput> wsInputField, httpInputField, accountBaseInputField,
      accountEmailInputField;
  net::LoginUserInfo loginUserInfo;
  DomainData debugDomainData;
  std::function<void()> gameLaunchCallback;

  BOOST_DESCRIBE_CLASS(LauncherDebugPanel, (Component), (OnConfirmClick, OnDropDownChanged), (),
                       (domainDataArray, domainDropdown, tokenInputField, userIdInputField,
                        wsInputField, httpInputField, accountBaseInputField,
                        accountEmailInputField))
};

}  // namespace racer::launch

#endif
