#pragma once

#include <string>
#include <vector>

#include "server/player.h"

// The chats with friends, in clans and in teams.
namespace racer::server {

// Registers the chat of a type of groups. Define it in a .cpp of the feature:
//   const ChatRoom clanRoom(ChatConst::ClanChatType, &FindReaders);
class ChatRoom {
 public:
  // Returns all readers of the group's chat, including the writer. If the writer may not write
  // there, returns none and sets `refusal`.
  using FindReaders = std::vector<Player*> (*)(Player& writer, const std::string& groupId,
                                               Refusal& refusal);
  ChatRoom(std::int32_t sessionType, FindReaders findReaders);
};

// Creates a message from a player to another player or to a group, with ids and times.
server_api_params::MsgData MakeMessage(Player& writer, const std::string& receiver,
                                       std::int32_t sessionType, std::int32_t contentType,
                                       const std::string& content);
// Sends a message, which also reaches readers who connect later. Also for notices about a group:
//   Deliver(MakeMessage(member, clanId, ChatConst::ClanChatType, Constant::MemberEnterNotification,
//                       ""), members);
void Deliver(const server_api_params::MsgData& message, const std::vector<Player*>& readers);
// Removes the chat of a group that the player has left.
void ForgetConversation(Player& player, const std::string& groupId);

}  // namespace racer::server
