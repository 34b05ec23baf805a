/*
 * Sends each account operation as one POST to a path of the account or e-mail service. Await
 * unwraps the reply: a missing one becomes an exception, while one with a failure code reaches the
 * caller unchanged. DropData follows where the caller gets no account data.
 */
#include "launch/account/login_client.h"

#include "engine/net/url.h"

namespace racer::launch {

namespace {

struct EmailBody {
  std::string email;
  BOOST_DESCRIBE_CLASS(EmailBody, (), (email), (), ())
};

// The task is taken by value, so the coroutine keeps it alive while it waits.
template <class T>
LoginClient::Reply<T> Await(engine::Task<std::optional<net::Resp<T>>> request) {
  std::optional<net::Resp<T>> reply = co_await request;
  if (!reply) throw std::runtime_error("an empty reply from the account service");
  co_return std::move(*reply);
}

// The conversion to a reply without data happens at co_return, after the inner task has finished
// or thrown.
LoginClient::Reply<> DropData(LoginClient::Reply<net::LoginUserInfo> request) {
  co_return co_await request;
}

}  // namespace

LoginClient::Reply<net::LoginUserInfo> LoginClient::GuestRegister(std::string deviceId) const {
  return Await(
      httpClient.Post<net::LoginUserInfo>(httpClient.Req("passport/guest/register"), deviceId));
}

LoginClient::Reply<net::LoginUserInfo> LoginClient::ThirdLogin(net::ThirdBindInfo info) const {
  return Await(httpClient.Post<net::LoginUserInfo>(httpClient.Req("passport/third/login"), info));
}

LoginClient::Reply<net::LoginUserInfo> LoginClient::ThirdRegister(net::ThirdBindInfo info) const {
  return Await(
      httpClient.Post<net::LoginUserInfo>(httpClient.Req("passport/third/register"), info));
}

LoginClient::Reply<net::BindUserInfo> LoginClient::ThirdBind(net::ThirdBindInfo info,
                                                             std::string token) const {
  net::Req request = httpClient.Req("passport/third/bind");
  // Escaped because some characters have a meaning in a URL. An unescaped "a&b" would end the
  // value after "a".
  request.AddParam("token", engine::EscapeUrl(token));
  return Await(httpClient.Post<net::BindUserInfo>(request, info));
}

LoginClient::Reply<> LoginClient::AccountDelete(net::LoginUserInfo info) const {
  net::Req request = httpClient.Req("passport/account/delete");
  // The token travels as a parameter, and the whole record, which also contains it, is the body.
  request.AddParam("token", engine::EscapeUrl(info.token));
  return DropData(Await(httpClient.Post<net::LoginUserInfo>(request, info)));
}

// Uses `emailClient`, because the e-mail service has a different base URL.
LoginClient::Reply<> LoginClient::EmailLogin(std::string email) const {
  return DropData(Await(httpClient.Post<net::LoginUserInfo>(
      emailClient.Req("user/verification/code"), EmailBody{std::move(email)})));
}

LoginClient::Reply<net::QivBindInfo> LoginClient::QivUserLoginApi(net::QivLoginInfo body) const {
  return Await(httpClient.Post<net::QivBindInfo>(emailClient.Req("user/login"), body));
}

}  // namespace racer::launch
