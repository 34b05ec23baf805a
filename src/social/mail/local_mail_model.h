#pragma once

#include <map>
#include <string>
#include <vector>

#include "core/items/reward_data.h"
#include "net/ws/pb.h"
#include "proto/mail.pb.h"

namespace racer::social {

// The text of a mail in one language.
struct MailTxtModel {
  std::string Title, Content;
  BOOST_DESCRIBE_CLASS(MailTxtModel, (), (Title, Content), (), ())
};

// A mail, as stored by the client.
struct LocalMailModel {
  static constexpr std::string_view PrimaryKey = "Id";
  static constexpr std::int32_t TextMail = 1, RewardMail = 2;       // values of MailType
  static constexpr std::int32_t Unread = 0, Read = 1, Deleted = 2;  // values of IsReviewed

  std::int64_t Id = 0;
  std::string ReceiverId;                 // a player's ID, or "all"
  std::int64_t SendTs = 0, ExpireTs = 0;  // Unix seconds
  std::int32_t MailType = 0;
  std::int32_t IsReviewed = 0;  // Read also means that the rewards were claimed
  std::int32_t IsAutoRead = 0;
  std::vector<core::RewardData> RewardList;
  std::map<std::string, MailTxtModel> Contents;  // by language

  // RewardList and Contents as JSON, for the database.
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
  // Fills RewardList and Contents of a mail that was read from the database.
  static void Unpack(LocalMailModel& mail);
  // Falls back to the player's language, then to English, then to an empty text.
  static MailTxtModel GetContent(const LocalMailModel& mail, std::string_view languageCode);
  static MailTxtModel GetContent(const LocalMailModel& mail);  // in the player's language
};

}  // namespace racer::social
