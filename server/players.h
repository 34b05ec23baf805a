#pragma once

#include <boost/describe.hpp>
#include <boost/json/object.hpp>
#include <functional>
#include <map>
#include <string>
#include <string_view>
#include <vector>

#include "server/player.h"

namespace racer::server {

// By what a person signs in; empty once he has deleted himself.
struct Account {
  std::string token, deviceId;
  std::map<std::string, std::string> identities;  // by platform
  std::int64_t lookedIn = 0;  // when he was here last, as long as he has not raced yet
  BOOST_DESCRIBE_CLASS(Account, (), (token, deviceId, identities, lookedIn), (), ())
};

// Everybody who plays on this server, and by what they sign in.
class Players {
 public:
  explicit Players(World& world);

  // Null when there is none.
  Player* Find(std::string_view userId);
  Player* FindByToken(std::string_view token) { return FindBy("token", token); }
  Player* FindByDevice(std::string_view deviceId) { return FindBy("deviceId", deviceId); }
  Player* FindByIdentity(std::string_view platform, std::string_view identity) {
    return FindBy(platform, identity);
  }
  std::vector<Player*> GetConnected();
  // From now on once in so many seconds for each who is connected: for some at a time, because
  // races wait meanwhile. Begun in a StartStep.
  void Every(double seconds, std::function<void(Player&)> action);

  Player& Create(std::string_view deviceId);
  void AddIdentity(const Player& player, std::string_view platform, std::string_view identity);
  // What features have changed of their players goes where the store keeps it.
  void KeepStates();
  // Nobody can sign in to it any more, and what was kept is gone.
  void Delete(std::string_view token);
  // Who has not raced yet has been here once more.
  void NoteVisit(Player& player);
  // What is kept of those who have only looked in, long ago. Should one come back, he begins anew.
  void ForgetVisitors();

  // Null for scripted players.
  const Account* FindAccount(const std::string& userId) const;
  // What is kept of a player: his "state" by feature.
  boost::json::object& GetDocument(const std::string& userId);
  const boost::json::object& ReadDocument(const std::string& userId);

 private:
  Player* FindBy(std::string_view key, std::string_view value);
  void Change(const std::string& userId, const Account& account);
  void Index(const std::string& userId, const Account& account);
  // Only the account is left of him.
  void Clear(Player& player, const Account& account);

  World& world;
  std::size_t timesKept = 0;
  std::map<std::string, Player, std::less<>> players;  // as far as somebody asked for them
  std::map<std::string, Account, std::less<>> accounts;
  std::map<std::string, std::string, std::less<>> userIds;  // by "token …", "deviceId …", "2 …"
};

}  // namespace racer::server
