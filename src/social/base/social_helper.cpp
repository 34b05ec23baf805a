/*
 * Supplies the IDs, times and logging that chat requests and notifications need. SelfCommId builds
 * on the other helpers, and ReadTips parses a notification before it logs it.
 */
#include "social/base/social_helper.h"

#include <limits>

#include "core/log/game_log.h"
#include "engine/math/random.h"
#include "net/account/login_helper.h"
#include "net/time/server_time_manager.h"
#include "proto/message_json.h"
#include "proto/parse_message.h"

namespace racer::social {

std::string SocialHelper::UserId() { return net::LoginHelper::GetUserId(); }

std::int64_t SocialHelper::GetMillionSeconds() {
  // Widened before multiplying, because current timestamps in milliseconds do not fit in 32 bits.
  return std::int64_t{net::ServerTimeManager::GetServerTimestamp()} * 1000;
}

std::string SocialHelper::NewOperationId() {
  // Tells apart requests made in the same second. The sum is therefore no usable time: the random
  // part alone can add over 24 days.
  const int chance = engine::Random::Shared().Range(0, std::numeric_limits<int>::max());
  return std::to_string(GetMillionSeconds() + chance);
}

pb::CommID SocialHelper::SelfCommId() {
  pb::CommID id;
  id.set_opuserid(UserId());
  id.set_fromuserid(UserId());
  id.set_operationid(NewOperationId());
  return id;
}

void SocialHelper::Log(std::string_view what, const google::protobuf::Message& message,
                       std::string_view arrow) {
  const auto& log = core::GameLogManager::Instance();
  // Checked first to avoid building the JSON for nothing.
  if (log.IsLogEnable()) log.Log(fmt::format("{}{}{}", what, arrow, ToJson(message)));
}

void detail::ReadTips(const pb::TipsComm& tips, google::protobuf::Message& content,
                      std::string_view handler, std::string_view arrow) {
  if (!ParseMessage(tips.detail(), content)) {
    throw std::runtime_error(fmt::format("unreadable detail for {}", handler));
  }
  SocialHelper::Log(handler, content, arrow);
}

}  // namespace racer::social
