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

// Raised after the database has been updated.
struct MailListener {
  engine::Event<> OnMailSync;  // all mail was received again, or a mail has expired
  engine::Event<const LocalMailModel&> OnMailAdded, OnMailChanged;
  engine::Event<std::int64_t> OnMailDeleted;
};

// Manages the player's mail, as last received from the server. The mail box has a red dot while
// there is unread mail.
class MailManager : public core::ManagerOf<MailManager, MailMsgHandler> {
 public:
  MailListener Listener;
  std::map<std::int64_t, net::AwaitedAnswer> Claiming;  // by mail ID; 0 for all

  void MailSync(const pb::MailSync& sync);
  void MailChange(const pb::MailChange& change);

  // Returns the mail that the player may see, unread ones first, and then the newest.
  std::vector<LocalMailModel> GetThisMails() const;
  // IsUnread also returns false if the mail no longer exists.
  static bool IsUnread(std::int64_t id);
  static bool Exists(std::int64_t id);

 private:
  void OnMailAdded(const pb::MailItem& mail);
  void OnMailUpdate(const pb::MailItem& mail);
  void OnMailDeleted(std::int64_t id);
  void UpdateRedDot();
  void OnCountDown(std::int32_t seconds);
};

// The player's actions on mail. The server answers with changes and rewards. These return false if
// the request could not be sent.
struct MailBehavior {
  static bool ClaimMail(const LocalMailModel& mail);  // marks a text as read, or claims rewards
  static bool ClaimMail(std::uint64_t id);            // 0 means all
  static bool ClaimAll();
  static bool DeleteAll();  // deletes only mail that was read
};

}  // namespace racer::social
