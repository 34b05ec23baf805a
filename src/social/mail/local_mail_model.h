#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "net/ws/pb.h"
#include "proto/mail.pb.h"

namespace racer::social {

// A mail's words in one language.
struct MailTxtModel {
  std::string Title, Content;
  BOOST_DESCRIBE_CLASS(MailTxtModel, (), (Title, Content), (), ())
};

// A mail as the client keeps it.
struct LocalMailModel {
  static constexpr std::string_view PrimaryKey = "Id";
  static constexpr std::int32_t TextMail = 1, RewardMail = 2;       // MailType
  static constexpr std::int32_t Unread = 0, Read = 1, Deleted = 2;  // IsReviewed

  std::int64_t Id = 0;
  std::string ReceiverId;                 // a player's id, or "all"
  std::int64_t SendTs = 0, ExpireTs = 0;  // Unix seconds
  std::int32_t MailType = 0;
  std::int32_t IsReviewed = 0;  // of a mail with rewards: whether they were claimed
  std::int32_t IsAutoRead = 0;
  std::vector<core::RewardData> RewardList;
  std::map<std::string, MailTxtModel> Contents;  // by language

  // The two above, as the database keeps them.
  std::string StringRewards, StringContents;

  bool HasReward() const { return !RewardList.empty(); }

  BOOST_DESCRIBE_CLASS(LocalMailModel, (),
                       (Id, ReceiverId, SendTs, ExpireTs, MailType, IsReviewed, IsAutoRead,
                        StringRewards, StringContents),
                       (), ())
};

class LocalMailModelExt {
 public:
  static LocalMailModel MailDataTransfer(const pb::MailItem& mail);
  // Rewards and texts of a mail that was just read from the database.
  static void Unpack(LocalMailModel& mail);
  // In that language, else in the player's, else in English, else empty.
  static MailTxtModel GetContent(const LocalMailModel& mail, std::string_view languageCode);
  static MailTxtModel GetContent(const LocalMailModel& mail);  // in the player's language
};

}  // namespace racer::social
