#pragma once

#include <string>
#include <vector>

#include "server/player.h"

// Messages between players: with a friend, in a clan, in a team.
namespace racer::server {

// A kind of groups that chat. Stands in the .cpp of its feature:
//   const ChatRoom clanRoom(ChatConst::ClanChatType, &FindReaders);
class ChatRoom {
 public:
  // Everybody who reads the group's chat, the writer included; nobody when he may not write there,
  // and why.
  using FindReaders = std::vector<Player*> (*)(Player& writer, const std::string& groupId,
                                               Refusal& hindrance);
  ChatRoom(std::int32_t sessionType, FindReaders findReaders);
};

// A message from the player to another one or to a group, with all that the server knows of it.
server_api_params::MsgData MakeMessage(Player& writer, const std::string& receiver,
                                       std::int32_t sessionType, std::int32_t contentType,
                                       const std::string& content);
// Arrives also at those who come later. Notices of what happens in a group go this way, too:
//   Deliver(MakeMessage(member, clanId, ChatConst::ClanChatType, Constant::MemberEnterNotification,
//                       ""), members);
void Deliver(const server_api_params::MsgData& message, const std::vector<Player*>& readers);
// He no longer belongs to the group.
void ForgetConversation(Player& player, const std::string& groupId);

}  // namespace racer::server
