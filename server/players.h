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

// How a person signs in. Empty after the account was deleted.
struct Account {
  std::string token, deviceId;
  std::map<std::string, std::string> identities;  // by platform
  std::int64_t lookedIn = 0;  // time of the last login, or 0 once the player has raced
  BOOST_DESCRIBE_CLASS(Account, (), (token, deviceId, identities, lookedIn), (), ())
};

// All players of this server, and their accounts.
class Players {
 public:
  explicit Players(World& world);

  // Null if there is no such player.
  Player* Find(std::string_view userId);
  Player* FindByToken(std::string_view token) { return FindBy("token", token); }
  Player* FindByDevice(std::string_view deviceId) { return FindBy("deviceId", deviceId); }
  Player* FindByIdentity(std::string_view platform, std::string_view identity) {
    return FindBy(platform, identity);
  }
  std::vector<Player*> GetConnected();
  // Repeats the action at this interval for each connected player. Handles some players at a time,
  // because races wait for it. Call it in a StartStep.
  void Every(double seconds, std::function<void(Player&)> action);

  Player& Create(std::string_view deviceId);
  void AddIdentity(const Player& player, std::string_view platform, std::string_view identity);
  // Writes the changes of all features to the store.
  void KeepStates();
  // Deletes the account and everything that is stored about the player.
  void Delete(std::string_view token);
  // Stores the time of the player's visit if the player has not raced yet.
  void NoteVisit(Player& player);
  // Deletes what is stored about players who have never raced and were last here long ago. If they
  // return, they start over.
  void DeleteInactivePlayers();

  // Null for scripted players.
  const Account* FindAccount(const std::string& userId) const;
  // Returns everything that is stored about a player. "state" has a member for each feature.
  boost::json::object& GetDocument(const std::string& userId);
  const boost::json::object& ReadDocument(const std::string& userId);

 private:
  Player* FindBy(std::string_view key, std::string_view value);
  void Change(const std::string& userId, const Account& account);
  void Index(const std::string& userId, const Account& account);
  // Deletes everything that is stored about the player, and replaces the account with `account`.
  void Clear(Player& player, const Account& account);

  World& world;
  std::size_t timesKept = 0;
  std::map<std::string, Player, std::less<>> players;  // created when first requested
  std::map<std::string, Account, std::less<>> accounts;
  // User ids by what the player can sign in with: "token TOKEN", "deviceId ID" or "PLATFORM
  // IDENTITY".
  std::map<std::string, std::string, std::less<>> userIds;
};

}  // namespace racer::server
