/*
 * Keeps the stored mail in step with what the server pushes and tells listeners about it. The
 * message handler routes a full sync or a batch of changes to MailManager, which writes to the
 * database before it raises an event, so listeners can query it at once. Both paths also call
 * UpdateRedDot, which counts unread mail and starts a countdown to the next expiry. MailBehavior
 * only sends requests and leaves the stored mail as it is.
 */
#include "social/mail/mail_manager.h"

#include "core/kits/time_kit.h"
#include "core/services/player_services.h"
#include "economy/resources/res_anim_handler.h"
#include "net/account/login_helper.h"
#include "net/db/db.h"
#include "net/push/ws_client_events.h"
#include "net/ws/ws_client.h"
#include "ui/items/reward_data_ext.h"
#include "ui/toolkit/count_down_center.h"
#include "ui/toolkit/red_dot_const.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::social {

using engine::Bind;
using net::DB;
using Events = net::WsClientEvents;

RACER_PLAYER_SERVICE(MailManager);

void MailMsgHandler::AddListener() {
  routes.On(Events::MailSync, Bind<&MailManager::MailSync>(&Mgr));
  routes.On(Events::MailChange, Bind<&MailManager::MailChange>(&Mgr));
  routes.OnGrant(net::ItemChangeType::MailType, Bind<&MailMsgHandler::OnClaimSuccess>(this));
}

void MailMsgHandler::OnClaimSuccess(const pb::ItemChangeResp& grant) {
  economy::ResAnimHandler::ShowAnim(ui::RewardDataExt::ToRewardData(grant.changes()),
                                    grant.resourceanimationtype());
}

void MailManager::MailSync(const pb::MailSync& sync) {
  std::vector<LocalMailModel> mails;
  for (const pb::MailItem& mail : sync.maillist()) {
    // GetThisMails does not filter by deleted status, so deleted mail must not get into the table.
    if (mail.status() != LocalMailModel::Deleted) {
      mails.push_back(LocalMailModelExt::MailDataTransfer(mail));
    }
  }
  // A sync replaces the whole table. Mail that it does not list disappears, and an empty sync
  // leaves no mail.
  DB::DeleteAll<LocalMailModel>();
  DB::InsertOrReplaceAll(mails);
  UpdateRedDot();
  Listener.OnMailSync();
}

void MailManager::MailChange(const pb::MailChange& change) {
  // One operation type applies to the whole batch.
  for (const pb::MailItem& mail : change.mailitem()) {
    if (change.optype() == pb::Add) OnMailAdded(mail);
    if (change.optype() == pb::Update) OnMailUpdate(mail);
    if (change.optype() == pb::Delete) OnMailDeleted(static_cast<std::int64_t>(mail.mailid()));
  }
  // Runs once after the batch, as each run queries the mail and starts the countdown anew.
  UpdateRedDot();
}

void MailManager::OnMailAdded(const pb::MailItem& mail) {
  const LocalMailModel model = LocalMailModelExt::MailDataTransfer(mail);
  DB::InsertOrReplace(model);
  Listener.OnMailAdded(model);
}

void MailManager::OnMailUpdate(const pb::MailItem& mail) {
  const LocalMailModel model = LocalMailModelExt::MailDataTransfer(mail);
  // An update can also carry a deletion, as the mail's status.
  if (model.IsReviewed == LocalMailModel::Deleted) return OnMailDeleted(model.Id);
  // A mail that is not stored is new if it is unread. If it is read, the player may have deleted
  // it, so it is not added.
  if (model.IsReviewed == LocalMailModel::Unread && !Exists(model.Id)) return OnMailAdded(mail);
  DB::UpdateItem(model);
  Listener.OnMailChanged(model);
}

void MailManager::OnMailDeleted(std::int64_t id) {
  DB::DeletePrimaryKey<LocalMailModel>(id);
  Listener.OnMailDeleted(id);
}

std::vector<LocalMailModel> MailManager::GetThisMails() const {
  std::vector<LocalMailModel> mails =
      DB::Query<LocalMailModel>()
          .Where("ExpireTs >= ?", core::TimeKit::GetServerTime())
          .Where("ReceiverId = 'all' or ReceiverId = ?", net::LoginHelper::GetUserId())
          .OrderBy("IsReviewed, SendTs desc")
          .ToList();
  for (LocalMailModel& mail : mails) LocalMailModelExt::Unpack(mail);
  return mails;
}

bool MailManager::IsUnread(std::int64_t id) {
  const auto mail = DB::Get<LocalMailModel>(id);
  return mail && mail->IsReviewed == LocalMailModel::Unread;
}

bool MailManager::Exists(std::int64_t id) { return DB::Get<LocalMailModel>(id).has_value(); }

// Expired mail does not count, so this runs again when the next mail expires.
void MailManager::UpdateRedDot() {
  constexpr std::int64_t LongestWait = 86'400;
  auto* const dots = core::Context::FindService<ui::RedDotManager>();
  if (!dots) return;
  const std::vector<LocalMailModel> mails = GetThisMails();
  const auto unread =
      std::ranges::count(mails, LocalMailModel::Unread, &LocalMailModel::IsReviewed);
  dots->SetInvoke(ui::RedDotConst::MailEntry, static_cast<std::int32_t>(unread), false);
  // Without mail nothing can expire, and min needs a range that is not empty.
  if (mails.empty()) return;
  // Read mail counts here too, since it also has to leave the list when it expires.
  const std::int64_t left = std::ranges::min(mails, {}, &LocalMailModel::ExpireTs).ExpireTs -
                            core::TimeKit::GetServerTime();
  // The extra second is needed because GetThisMails still returns a mail whose ExpireTs equals the
  // current time: with 50 seconds left, the wait is 51. A longer wait is cut to 86,400 seconds,
  // which also fits the 32-bit parameter, and the next run then starts another one.
  ui::CountDownCenter::DefaultCenter().StartCountDown(
      static_cast<std::int32_t>(std::min(left + 1, LongestWait)), "Mails",
      Bind<&MailManager::OnCountDown>(this));
}

// Acts only when the countdown has ended. UpdateRedDot counts again and starts the next countdown
// if mail is left. OnMailSync then makes listeners query again, so that expired mail drops out of
// their lists.
void MailManager::OnCountDown(std::int32_t seconds) {
  if (seconds > 0) return;
  UpdateRedDot();
  Listener.OnMailSync();
}

bool MailBehavior::ClaimMail(const LocalMailModel& mail) {
  return ClaimMail(static_cast<std::uint64_t>(mail.Id));
}
bool MailBehavior::ClaimMail(std::uint64_t id) {
  pb::MailClaim request;
  request.set_mailid(id);
  return net::WsClient::Instance().SendEvent(Events::MailClaim, request);
}
bool MailBehavior::ClaimAll() { return ClaimMail(0); }
bool MailBehavior::DeleteAll() {
  return net::WsClient::Instance().SendEvent(Events::MailDeleteAll);
}

}  // namespace racer::social
