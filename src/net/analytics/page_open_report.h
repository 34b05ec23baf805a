/*
 * Turns a page name and its optional arguments into one text and sends it to the server.
 * PageOpenEvent supplies the patterns, Report fills in their placeholders, and Send passes the
 * result on. Since the texts are keys in the server's statistics, changing one here splits its
 * counts from the earlier ones.
 */
#pragma once

#include <string>

#include "engine/data/format.h"

namespace racer::net {

// The names of the pages in the server's statistics.
struct PageOpenEvent {
  static constexpr std::string_view Gacha = "open_gacha";
  static constexpr std::string_view Boutique = "open_boutique";
  // Goods 12 in style 3 is reported as "open_pack_12_3".
  static constexpr std::string_view Pack = "open_pack_{0}_{1}";  // {0}: goods id, {1}: style id
  static constexpr std::string_view Rank = "open_rank";
  static constexpr std::string_view StarLeague = "open_star_league";
  static constexpr std::string_view Task = "open_task";
  static constexpr std::string_view BattlePass = "open_battlepass";
  static constexpr std::string_view CareerRoad = "open_career_road";
  static constexpr std::string_view PlayerInfo = "open_player_info";
  static constexpr std::string_view MailBox = "open_mail_box";
  static constexpr std::string_view MailDetail = "open_mail_detail";
  // Game 4 is reported as "open_mini_game_start_4", so each game has a name of its own.
  static constexpr std::string_view MiniGameStart = "open_mini_game_start_{0}";  // {0}: game id
  // {0}: game id, {1}: score
  static constexpr std::string_view MiniGameEnd = "open_mini_game_end_{0}_{1}";
  // A name without placeholders takes no arguments: Report(PageOpenEvent::Shop) sends "open_shop".
  static constexpr std::string_view Shop = "open_shop";
  static constexpr std::string_view AnimalList = "open_animal_list";
  static constexpr std::string_view AnimalDetailAttr = "open_animal_detail_attr";
  static constexpr std::string_view AnimalDetailCareer = "open_animal_detail_career";
  static constexpr std::string_view AnimalDetailCustomization = "open_animal_detail_customization";
  static constexpr std::string_view AnimalUpgradeStar = "open_animal_upgrade_star";
  static constexpr std::string_view SocialClan = "open_social_clan";
  static constexpr std::string_view SocialFriend = "open_social_friend";
  static constexpr std::string_view SocialChat = "open_social_chat";
  static constexpr std::string_view Event = "open_event";
  static constexpr std::string_view EventTimingRace = "open_event_timing_race";
  static constexpr std::string_view EventRelayRace = "open_event_relay_race";
  static constexpr std::string_view RacePreparation = "open_race_preparation";
};

// Reports to the server which pages players open:
//   PageOpenReport::Report(PageOpenEvent::Pack, goods.GoodsId, goods.StyleId);
class PageOpenReport {
 public:
  // Pass the arguments in the order of the placeholder numbers, as many as the pattern has. The
  // compiler does not check them against the pattern.
  template <class... Args>
  static void Report(std::string_view page, const Args&... args) {
    Send(engine::Format(page, args...));
  }

 private:
  // Defined in the source file, which keeps the WebSocket headers out of the files that include
  // this one.
  static void Send(const std::string& page);
};

}  // namespace racer::net
