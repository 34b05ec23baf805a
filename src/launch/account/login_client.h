#pragma once

#include "net/account/account_records.h"
#include "net/http/http_client.h"

namespace racer::launch {

// The requests to the account service. Each returns the service's reply, even if its code means
// failure, and throws if there is no reply.
class LoginClient {
 public:
  template <class T = void>
  using Reply = engine::Task<net::Resp<T>>;

  LoginClient(net::HttpSettings settings, net::HttpSettings emailSettings)
      : httpClient(std::move(settings)), emailClient(std::move(emailSettings)) {}

  // Returns the guest account of this device, and creates it if necessary.
  Reply<net::LoginUserInfo> GuestRegister(std::string deviceId) const;
  Reply<net::LoginUserInfo> ThirdLogin(net::ThirdBindInfo info) const;
  Reply<net::LoginUserInfo> ThirdRegister(net::ThirdBindInfo info) const;
  // Links the identity to the account of the token, or returns the account that already owns it.
  Reply<net::BindUserInfo> ThirdBind(net::ThirdBindInfo info, std::string token) const;
  Reply<> AccountDelete(net::LoginUserInfo info) const;

  // Requests an e-mail with a verification code. QivUserLoginApi checks the code.
  Reply<> EmailLogin(std::string email) const;
  Reply<net::QivBindInfo> QivUserLoginApi(net::QivLoginInfo body) const;

 private:
  net::HttpClient httpClient, emailClient;
};

}  // namespace racer::launch
