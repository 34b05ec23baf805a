#pragma once

#include "net/account/account_records.h"
#include "net/http/http_client.h"

namespace racer::launch {

// The requests of the account service. Each gives the service's answer as it came, whatever its
// code, and fails when there is none.
class LoginClient {
 public:
  template <class T = void>
  using Reply = engine::Task<net::Resp<T>>;

  LoginClient(net::HttpSettings settings, net::HttpSettings emailSettings)
      : httpClient(std::move(settings)), emailClient(std::move(emailSettings)) {}

  // The account of this device; made when there is none.
  Reply<net::LoginUserInfo> GuestRegister(std::string deviceId) const;
  Reply<net::LoginUserInfo> ThirdLogin(net::ThirdBindInfo info) const;
  Reply<net::LoginUserInfo> ThirdRegister(net::ThirdBindInfo info) const;
  // Adds the identity to the token's account, or tells who owns it.
  Reply<net::BindUserInfo> ThirdBind(net::ThirdBindInfo info, std::string token) const;
  Reply<> AccountDelete(net::LoginUserInfo info) const;

  // Has a code sent to the address, which QivUserLoginApi takes as proof.
  Reply<> EmailLogin(std::string email) const;
  Reply<net::QivBindInfo> QivUserLoginApi(net::QivLoginInfo body) const;

 private:
  net::HttpClient httpClient, emailClient;
};

}  // namespace racer::launch
