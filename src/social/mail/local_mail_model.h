#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/items/reward_data.h"

namespace racer::social {

// A mail's words in one language.
struct MailTxtModel {
  std::string Title, Content;
  BOOST_DESCRIBE_CLASS(MailTxtModel, (), (Title, Content), (), ())
};

// A mail as the client keeps it.
struct LocalMailModel {
  std::int64_t Id = 0;
  std::int64_t SendTs = 0, ExpireTs = 0;  // Unix seconds
  std::int32_t MailType = 0;              // 2: can carry rewards
  std::int32_t IsReviewed = 0;            // 1: read, and its rewards claimed
  std::vector<core::RewardData> RewardList;
  std::map<std::string, MailTxtModel> Contents;  // by language

  bool HasReward() const { return !RewardList.empty(); }
};

class LocalMailModelExt {
 public:
  // In that language, else in the player's, else in English, else empty.
  static MailTxtModel GetContent(const LocalMailModel& mail, std::string_view languageCode);
};

}  // namespace racer::social
