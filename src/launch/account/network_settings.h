#pragma once

#include <string>

#include "engine/base/singleton.h"
#include "engine/data/type_description.h"
#include "net/http/http_client.h"

namespace racer::launch {

// The addresses of one set of servers. They are stored under these names.
struct DomainData {
  std::string UrlWs;            // the game server's socket
  std::string UrlHttp;          // its HTTP side
  std::string UrlAccountBase;   // the account service
  std::string UrlAccountEmail;  // its e-mail side

  // All four on one server, named by its address: "https://game.example.com".
  static DomainData Of(const std::string& server);
  bool operator==(const DomainData&) const = default;

  BOOST_DESCRIBE_CLASS(DomainData, (), (UrlWs, UrlHttp, UrlAccountBase, UrlAccountEmail), (), ())
};

// Where the servers are.
class NetworkSettings : public engine::Singleton<NetworkSettings> {
 public:
  static const DomainData& Domain() { return Instance().OnlineDomain; }
  // Once, at start-up, before anything connects: the local server, or the one that an option names.
  static void SetDomain(DomainData domain) { Instance().OnlineDomain = std::move(domain); }
  // False when the way to the servers needs a network and there is none.
  static bool IsReachable();

  // How requests to the account service at that address look.
  static net::HttpSettings NewNetworkSetting(const std::string& url);

  // The set that the development panel has chosen; no connection uses it.
  DomainData DebugDomain;

 private:
  friend Singleton;
  NetworkSettings() = default;

  DomainData OnlineDomain;
};

}  // namespace racer::launch
