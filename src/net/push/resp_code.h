/*
 * Names the result codes that are compared with the error code of an answer. The Reasons table in
 * refusals.cpp uses them to choose the text for the player.
 */
#pragma once

namespace racer::net {

// Result codes of the server.
struct RespCode {
  static constexpr int Success0 = 0;
  static constexpr int Success1 = 1;
  // IsRefusal accepts only 0 and 1 as success, so it does not count this code as one.
  static constexpr int Success_200 = 200;
  static constexpr int Error_400 = 400;
  static constexpr int Res_402 = 402;
  static constexpr int Error_403 = 403;
  static constexpr int Res_504 = 504;
  static constexpr int Friend_601 = 601;
  static constexpr int Friend_1009 = 1009;
  static constexpr int Friend_1013 = 1013;
  static constexpr int Friend_1014 = 1014;
  static constexpr int Group_1019 = 1019;
  static constexpr int GroupIsGone = 1101;
  // The text depends on the request: names beginning with "group.application" or
  // "group.allapplication" have their own.
  static constexpr int GroupIsFull = 1102;
  static constexpr int NotInGroup = 1103;
  static constexpr int AlreadyInClan = 1104;
  static constexpr int AlreadyInTeam = 1105;
  static constexpr int InvalidGroupCard = 1106;
  static constexpr int LeaderCannotLeave = 1107;
  static constexpr int KickedFromGroup = 1108;
  static constexpr int MailExpired = 1201;
  static constexpr int Kick_2002 = 42;  // identifier of the envelope that logs the client out
};

}  // namespace racer::net
