/*
 * Derives the server URLs from one address, prepares the settings for account requests and tells
 * whether the servers can be reached.
 */
#include "launch/account/network_settings.h"

#include "core/platform/reg.h"
#include "engine/host/device.h"
#include "engine/net/url.h"

namespace racer::launch {

DomainData DomainData::Of(const std::string& server) {
  // http becomes ws, https becomes wss.
  const std::string socket = server.starts_with("http") ? "ws" + server.substr(4) : server;
  // Only UrlWs gets the socket form. Replacing just the first four characters keeps the "s" of
  // https.
  return {socket, server, server, server};
}

bool NetworkSettings::IsReachable() {
  const std::optional<engine::Url> url = engine::ParseUrl(Domain().UrlAccountBase);
  // A server on this machine needs no network. A URL that cannot be parsed does not count as
  // local, so the network state decides.
  const bool isOnThisMachine = url && !url->isSecure && engine::IsAllowed(*url);
  return isOnThisMachine || engine::Device::IsNetworkReachable();
}

net::HttpSettings NetworkSettings::NewNetworkSetting(const std::string& url) {
  core::IPlatformAPI& platform = core::Reg::PlatformAPI();
  net::HttpSettings settings;
  settings.baseUrl = url;
  settings.headers["basic-info"] = platform.GetHttpHeader();
  settings.headers["appid"] = platform.GetAppId();
  settings.encoder = std::make_shared<net::HttpEncoder>();
  return settings;
}

}  // namespace racer::launch
