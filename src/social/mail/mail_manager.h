#pragma once

#include <map>
#include <vector>

#include "net/push/awaited_answer.h"
#include "net/push/routes.h"
#include "social/mail/local_mail_model.h"

namespace racer::social {

class MailManager;

class MailMsgHandler : public net::ManagerMsgHandler<MailManager> {
 public:
  using ManagerMsgHandler::ManagerMsgHandler;
  void AddListener() override;

 private:
  void OnClaimSuccess(const pb::ItemChangeResp& grant);
};

// Raised when the table is written.
struct MailListener {
  engine::Event<> OnMailSync;  // all letters were told anew, or the time of one is over
  engine::Event<const LocalMailModel&> OnMailAdded, OnMailChanged;
  engine::Event<std::int64_t> OnMailDeleted;
};

// The player's letters, as the server last told them. They light the red dot of the mail box while
// one of them is unread.
class MailManager : public core::ManagerOf<MailManager, MailMsgHandler> {
 public:
  MailListener Listener;
  std::map<std::int64_t, net::AwaitedAnswer> Claiming;  // by letter; 0: all

  void MailSync(const pb::MailSync& sync);
  void MailChange(const pb::MailChange& change);

  // Those that the player may see: unread ones first, then the newest.
  std::vector<LocalMailModel> GetThisMails() const;
  // False also for a letter that is gone.
  static bool IsUnread(std::int64_t id);
  static bool IsThere(std::int64_t id);

 private:
  void OnMailAdded(const pb::MailItem& mail);
  void OnMailUpdate(const pb::MailItem& mail);
  void OnMailDeleted(std::int64_t id);
  void UpdateRedDot();
  void OnCountDown(std::int32_t seconds);
};

// What the player does with his letters. The server answers with changes and grants. False when it
// could not be asked.
struct MailBehavior {
  static bool ClaimMail(const LocalMailModel& mail);  // reads a text, or takes the rewards
  static bool ClaimMail(std::uint64_t id);            // 0: all
  static bool ClaimAll();
  static bool DeleteAll();  // those that were read
};

}  // namespace racer::social
