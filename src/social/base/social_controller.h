#pragma once

#include "core/services/context.h"
#include "core/services/manager.h"
#include "social/chat/chat_handler.h"
#include "social/chat/chat_notify.h"
#include "social/chat/conversation_handler.h"
#include "social/chat/translate_handler.h"
#include "social/groups/group.h"
#include "social/team/team_handler.h"

namespace racer::social {

// The root of the social features: groups, invitations, chats, conversations and translation.
//
//   Context::Services<SocialController>().group.QuitGroup(clanId);
//
// Friends, profiles and mail have their own managers.
class SocialController : public core::Manager {
 public:
  Group group;
  social::TeamInviteHandler TeamInviteHandler{group};
  social::ChatHandler ChatHandler;
  social::ChatNotify ChatNotify;
  ConversationHandler ConvHandler{group};
  ChatIntegration Integration{ChatHandler};
  TranslateHandler Translate;
};

}  // namespace racer::social
