#pragma once

#include <string>

#include "engine/base/singleton.h"
#include "engine/data/type_description.h"
#include "net/http/http_client.h"

namespace racer::launch {

// The URLs of one set of servers. The member names are also the keys in the stored JSON.
struct DomainData {
  std::string UrlWs;            // the WebSocket of the game server
  std::string UrlHttp;          // the HTTP service of the game server
  std::string UrlAccountBase;   // the account service
  std::string UrlAccountEmail;  // the e-mail service for accounts

  // Returns the URLs for a single server, such as "https://game.example.com".
  static DomainData Of(const std::string& server);
  bool operator==(const DomainData&) const = default;

  BOOST_DESCRIBE_CLASS(DomainData, (), (UrlWs, UrlHttp, UrlAccountBase, UrlAccountEmail), (), ())
};

// The URLs of the servers that the game uses.
class NetworkSettings : public engine::Singleton<NetworkSettings> {
 public:
  static const DomainData& Domain() { return Instance().OnlineDomain; }
  // Call at startup, before anything connects, with the URLs of the local server, or of the server
  // from the options.
  static void SetDomain(DomainData domain) { Instance().OnlineDomain = std::move(domain); }
  // False if the servers are not on this machine and there is no network.
  static bool IsReachable();

  // Returns the settings for requests to the account service at that URL.
  static net::HttpSettings NewNetworkSetting(const std::string& url);

  // The servers entered in the development panel. They are only stored, and connections still use
  // Domain().
  DomainData DebugDomain;

 private:
  friend Singleton;
  NetworkSettings() = default;

  DomainData OnlineDomain;
};

}  // namespace racer::launch
