#include "proto/event_catalogue.h"

#include <unordered_map>

namespace racer {
namespace {

constexpr std::nullopt_t none = std::nullopt;

// Names are matched letter for letter; the servers know them with their odd spellings.
constexpr EventInfo mainEvents[] = {
    // Launch, configuration, assets
    {"launch.topic.confirm", "LaunchTopicConfirmReq", none},
    {"launch.event.confirm", "LaunchEventConfirmReq", none},
    {"launch.config.confirm", "LaunchConfigConfirmReq", none},
    {"launch.done", none, ""},
    {"launch.progress.change", none, "LaunchProgressResp"},
    {"launch.version.check", none, "LaunchCheckResp"},
    {"launch.timeout", none, ""},
    {"game.config.controller", none, "ConfigControllerPush"},
    {"game.asset.download", none, "AssetSync"},
    {"game.asset.preload", none, "AssetSync"},

    // Reports
    {"report.download.build", "ReportHotUpdateAsset", none},
    {"report.download.asset", "ReportHotUpdateAsset", none},
    {"report.network.status", "NetworkStatusReq", none},
    {"report.page.open", "ReportPageOpen", none},
    {"report.click.privacy.policy", "", none},
    {"report.check.privacy.policy", "", none},
    {"report.check.privacy.policy.service", "", none},
    {"report.send.matching.start", "ReportReq", none},
    {"report.receive.matching.result", "ReportReq", none},
    {"report.connect.battle", "ReportReq", none},
    {"report.receive.battle.init", "ReportReq", none},
    {"report.battle.open.cloud", "ReportReq", none},
    {"report.battle.finish", "ReportReq", none},
    {"report.battle.receive.result.", "ReportReq", none},
    {"report.battle.result", "ReportReq", none},
    {"report.battle.continue", "ReportReq", none},
    {"report.battle.quite", "ReportReq", none},
    {"stat.event.trigger", none, "StatEvent"},

    // Items and modules
    {"game.item.change", none, "ItemChangeResp"},
    {"game.item.sync", none, "ItemBalanceResp"},
    {"game.user.base.sync", none, "SyncBaseResp"},
    {"game.item.res.source.sync", none, "ItemResSourceSync"},
    {"game.module.unlock.sync", none, "ModuleUnlockSync"},
    {"module.enter", "ModuleEnterReq", none},

    // Shop, purchases, claw machines, advertisements
    {"game.shop.sync", none, "SyncShopResp"},
    {"shop.goods.sync", none, "SyncGoodsResp"},
    {"game.goods.change", none, "GoodsChangeResp"},
    {"shop.buy", "ShopBuyReq", none},
    {"shop.item.convert", "ShopItemConvertReq", none},
    {"iap.order.create", "IapCreateRep", "IapCreateResp"},
    {"iap.order.verify", "IapVerifyRep", ""},
    {"iap.payment.fail", "IapFailRep", none},
    {"claw.random.catch.reward", "ClawRandomReq", none},
    {"claw.random.skin.reward", "ClawRandomReq", none},
    {"game.advertisement.sync", none, "AdvertisePosListResp"},
    {"game.advertisement.change", none, "AdvertisePosListResp"},
    {"advertisement.report", "AdvertisementReportReq", none},
    {"ad.reward.multiplier", "AdRewardMultiplierReq", none},
    {"game.ad.reward.multiplier", none, "AdRewardMultiplierResp"},

    // Tasks, pass, career road, idle income, guide
    {"event.task.sync", none, "TaskSync"},
    {"event.task.change", none, "TaskChangeSync"},
    {"--task.group.refresh", none, "TaskGroupSync"},
    {"task.refresh", "TaskRefreshReq", "TaskRefreshResp"},
    {"task.claim", "TaskClaimReq", none},
    {"task.claim.all", "TaskMultiClaimReq", none},
    {"game.battlepass.sync", none, "BattlePassSync"},
    {"game.battlepass.claim", none, "PushBattlepassClaimMsg"},
    {"battlepass.claim", "BpRewardClaimReq", none},
    {" battlepass.bug.exp", "BpBuyExpReq", none},
    {"game.career.road.v2.sync", none, "CareerRoadSyncV2"},
    {"game.career.road.claim", none, "PushCareerRoadClaimMsg"},
    {"career.road.claim.v2", "CareerRoadClaim", none},
    {"game.idle.v2.sync", none, "IdleSync"},
    {"idle.reward.claim.v2", "", none},
    {"game.guide.sync", none, "FinishedGuideInfo"},
    {"guide.save", "GuideFinishReq", none},

    // Athletes
    {"game.athlete.info.sync", none, "AthleteInfoResp"},
    {"game.athlete.info.change", none, "AthleteInfoResp"},
    {"game.athlete.del", none, "AthleteAnimalDelResp"},
    {"game.athlete.upgrade.star", none, "AthleteInfoResp"},
    {"game.athlete.upgrade.star.result", none, "AthleteUpgradeStarResp"},
    {"game.athlete.upgrade.lv.v3", none, "AthleteInfoResp"},
    {"game.athlete.upgrade.lv.result", none, "AthleteUpgradeLvResp"},
    {"game.athlete.rename", none, "AthleteInfoResp"},
    {"game.refresh.badge", none, "AthleteInfoResp"},
    {"game.athlete.career.sync", none, "AthleteCareer"},
    {"game.athlete.career.change", none, "AthleteCareer"},
    {"athlete.upgrade.star.v3", "AthleteUpgradeStarReq", none},
    {"athlete.upgrade.lv.v3", "AthleteUpgradeLvReq", none},
    {"athlete.rename", "AthleteRenameReq", none},
    {"athlete.refresh.badge", "BadgeRefreshReq", none},
    {"athlete.wear.clothes", "AthleteWearClothesReq", none},

    // Trophy race, rankings, star league
    {"game.pvp.sync", none, "SyncPvpResp"},
    {"game.pvp.session.map.sync", none, "PvpMapScenesResp"},
    {"game.pvp.match.room.player", none, "PvpMatchRoomChangeResp"},
    {"game.pvp.match.result", none, "MatchResultResp"},
    {"game.pvp.battle.sync", none, "MatchResultResp"},
    {"game.pvp.finish", none, "PvpFinishResp"},
    {"game.best.record.sync", none, "BestRecordSync"},
    {"game.best.record.change", none, "BestRecord"},
    {"pvp.match", "PvpSingleMatchReq", none},
    {"pvp.match.cancel", "PvpSingleMatchReq", none},
    {"pvp.rank", "PvpRankReq", none},
    {"game.pvp.rank.sync", none, "PvpRankResp"},
    {"pvp.stage.rank", "PvpRankReq", none},
    {"game.pvp.stage.rank.sync", none, "PvpRankResp"},
    {"group.rank", "GroupRankReq", none},
    {"game.group.rank.sync", none, "GroupRankResp"},
    {"game.pvp.league.sync", none, "PvpLeagueSync"},
    {"pvp.league.claim", "", none},
    {"pvp.league.rank", "PvpRankReq", none},
    {"game.pvp.league.rank.sync", none, "PvpRankResp"},

    // Arena
    {"game.arena.sync", none, "ArenaSync"},
    {"game.arena.period.finish", none, "ArenaPeriodFinish"},
    {"game.arena.def.change", none, "ArenaDefFinishChange"},
    {"game.arena.ticket.change", none, "ArenaTicketChange"},
    {"game.arena.match.list.sync", none, "ArenaMatchListSync"},
    {"game.arena.battle.log.sync", none, "BattleLogSync"},
    {"game.arena.battle.log.change", none, "BattleLogInfo"},
    {"game.arena.room.result", none, "MatchResultResp"},
    {"game.arena.battle.sync", none, "MatchResultResp"},
    {"game.arena.finish", none, "ArenaFinishResp"},
    {"arena.battle.start", "ArenaBattleStartReq", none},
    {"arena.save.layout", "ArenaSaveLayoutReq", none},
    {"arena.refresh.list", "", none},
    {"arena.period.reward.claim", "", none},
    {"arena.pull.battle.log", "", none},
    {"arena.rank", "PvpRankReq", none},
    {"game.arena.rank.sync", none, "PvpRankResp"},
    {"arena.stage.rank", "PvpRankReq", none},
    {"game.arena.stage.rank.sync", none, "PvpRankResp"},

    // Novice race and activities
    {"novice.match", "", none},
    {"game.novice.match.result", none, "MatchResultResp"},
    {"game.novice.finish", none, "CommonPveFinishResp"},
    {"game.timing.race.new.sync", none, "TimingRaceNewSync"},
    {"timing.race.match", "TimingRaceReq", none},
    {"game.timing.race.match.result", none, "MatchResultResp"},
    {"game.timing.race.finish", none, "TimingRaceFinishResp"},
    {"timing.race.rank", "ActivityRankReq", none},
    {"game.timing.race.rank.sync", none, "ActivityRankResp"},
    {"game.relay.race.new.sync", none, "RelayRaceNewSync"},
    {"relay.race.match", "RelayRaceReq", none},
    {"game.relay.race.match.result", none, "MatchResultResp"},
    {"game.relay.race.finish", none, "RelayRaceFinishResp"},
    {"relay.race.rank", "ActivityRankReq", none},
    {"game.relay.race.rank.sync", none, "ActivityRankResp"},
    {"game.beat.run.sync", none, "BeatRunSync"},
    {"activity.game.finish", "ActivityGameFinishReq", none},
    {"beat.run.rank", "PvpRankReq", none},
    {"game.beat.run.rank.sync", none, "PvpRankResp"},
    {"game.environment.sync", none, "EnvironmentSync"},

    // Former modes whose names stay taken; nobody sends them
    {"gold.rush.start", "", none},
    {"gold.rush.purchases.cnt", "", none},
    {"game.gold.rush.cnt.add", none, ""},
    {"game.gold.rush.change", none, ""},
    {"game.gold.rush.sync", none, ""},
    {"game.gold.rush.match.result", none, ""},
    {"game.gold.rush.finish", none, ""},
    {"practice.match", "", none},
    {"practice.box.claim", "", none},
    {"game.practice.chapter.sync", none, ""},
    {"game.practice.level.change", none, ""},
    {"game.practice.box.claim.change", none, ""},
    {"game.practice.match.result", none, ""},
    {"game.practice.finish", none, ""},

    // Home
    {"game.home.self.layout.sync", none, "HomeSelfLayout"},
    {"home.save.all.layout", "HomeSaveAllLayoutReq", none},
    {"home.athlete.layout.save", "HomeAthleteLayoutSaveReq", none},
    {"home.update.athlete.state", "HomeUpdateAthleteStateReq", none},
    {"home.interact.state.save", "HomeInteractStateSaveReq", none},
    {"home.interact.layout.save", "HomeInteractLayoutSaveReq", none},
    {"home.reset.layout", "", none},
    {"home.other.layout", "HomeOtherLayoutReq", ""},  // pushed only to report that a visit failed
    {"game.other.home.layout.sync", none, "HomeOtherLayout"},
    {"home.pull.stranger.list", "", none},
    {"home.refresh.stranger.list", "", none},
    {"game.home.stranger.list", none, "HomeStrangerList"},
    {"home.praise", "HomePraiseReq", none},
    {"home.cancel.praise", "HomeCancelPraiseReq", none},
    {"game.home.game.sync", none, "HomeGameRecordSync"},
    {"home.game.finish", "HomeGameFinishReq", none},

    // Mail
    {"mail.sync", none, "MailSync"},
    {"mail.change", none, "MailChange"},
    {"mail.claim", "MailClaim", none},
    {"mail.del.all", "", none},

    // Users
    {"game.user.info.sync", none, "SyncUserInfoResp"},
    {"game.user.avatar.list.sync", none, "UserAvatarList"},
    {"user.update.base", none, "UserInfoUpdateResp"},
    {"user.update.name", "NicknameChangeReq", "UserInfo"},
    {"user.update.profile", "UserReq", "UserInfo"},
    {"user.info", "GetUsersReq", "GetUsersResp"},
    {"user.info.query", "UserInfoQueryReq", "UserInfoQueryResp"},
    {"user.recommend", "GetUsersReq", "GetUsersResp"},
    {"user.status.boot.sync", none, "SyncUserStatusResp"},
    {"user.status.notification", none, "TipsComm"},

    // Conversations and chat
    {"topic.conversation.sync", none, "SyncConversationResp"},
    {"conversation.notification", none, "TipsComm"},
    {"conv.field.update", "ModifyConversationFieldReq", "ModifyConversationFieldResp"},
    {"conv.delete", "DelConversationReq", none},
    {"chat.send", "MsgData", "MsgDataResp"},
    {"im.msg.receive", none, "MsgData"},
    {"chat.translate", "TranslateMsg", "TranslateMsg"},

    // Friends
    {"topic.friend.sync", none, "SyncFriendResp"},
    {"friend.notification", none, "TipsComm"},
    {"friend.list", "GetFriendListReq", "GetFriendListResp"},
    {"friend.apply.list", none, "GetFriendApplyListResp"},
    {"friend.add", "AddFriendReq", "AddFriendResp"},
    {"friend.delete", "DeleteFriendReq", "DeleteFriendResp"},
    {"friend.response", "AddFriendResponseReq", "AddFriendResponseResp"},
    {"friend.response.all", "AddFriendResponseAllReq", ""},

    // Clans and teams
    {"topic.group.sync", none, "SyncGroupResp"},
    {"group.notification", none, "TipsComm"},
    {"group.create", "CreateGroupReq", "CreateGroupResp"},
    {"group.set.info", "SetGroupInfoReq", "SetGroupInfoResp"},
    {"group.join", "JoinGroupReq", "JoinGroupResp"},
    {"group.quit", "QuitGroupReq", "QuitGroupResp"},
    {"group.transfer", "TransferGroupOwnerReq", "TransferGroupOwnerResp"},
    {"group.application.list", "GetGroupApplicationListReq", "GetGroupApplicationListResp"},
    {"group.application.response", "GroupApplicationResponseReq", "GroupApplicationResponseResp"},
    {"group.allapplication.response", "GroupApplicationResponseReq",
     "GroupApplicationResponseResp"},
    {"group.joined.list", "GetJoinedGroupListReq", "GetJoinedGroupListResp"},
    {"group.all.member.list", "GetGroupMemberListReq", "GetGroupMemberListResp"},
    {"group.add.users", "AddUserToGroupReq", "AddUserToGroupResp"},
    {"group.kick.user", "KickGroupMemberReq", "KickGroupMemberResp"},
    {"group.info", "GetGroupsInfoReq", "GetGroupsInfoResp"},
    {"group.member.info.set", "SetGroupMemberInfoReq", "SetGroupMemberInfoResp"},
    {"group.invite.users", "InviteUserToGroupReq", "InviteUserToGroupResp"},
    {"group.invite.response", "ResponseBeInvitedToGroupReq", "ResponseBeInvitedToGroupResp"},
    {"group.mute.switch", "GroupSwitchReq", "GroupSwitchResp"},
    {"group.invite.switch", "GroupSwitchReq", "GroupSwitchResp"},
    {"group.recommend.switch", "GroupSwitchReq", "GroupSwitchResp"},
    {"group.role.add", "GroupRoleAddReq", "GroupRoleAddResp"},
    {"group.role.update", "GroupRoleUpdateReq", "GroupRoleUpdateResp"},
    {"group.search", "SearchGroupsReq", "SearchGroupsResp"},
    {"group.recommend.bt", "RecommendGroupsReq", "RecommendGroupsResp"},
    {"group.recommend.clan", "RecommendGroupsReq", "RecommendGroupsResp"},
};

constexpr EventInfo battleEvents[] = {
    {"input.operate", "request.General", none},
    {"manual.speed.up", "request.General", none},
    {"manual.move.v2", "request.General", none},
    {"item.release.v2", "request.General", none},
    {"finish.jump", "request.General", none},
    {"check.rtt", "request.General", none},
    {"quit.mid.game", "request.General", none},
    {"init.room.info", none, "response.InitRoomInfo"},
    {"frame.state", none, "response.FrameState"},
    {"field.event", none, "response.FieldEvent"},
    {"broadcast.data", none, "response.BroadcastState"},
    {"inside.buy", none, "response.InsideBuyChange"},
    {"game.end", none, ""},
};

}  // namespace

std::span<const EventInfo> MainEvents() { return mainEvents; }

const EventInfo* FindMainEvent(std::string_view name) {
  static const auto byName = [] {
    std::unordered_map<std::string_view, const EventInfo*> events;
    for (const EventInfo& event : mainEvents) events.emplace(event.name, &event);
    return events;
  }();
  const auto found = byName.find(name);
  return found == byName.end() ? nullptr : found->second;
}

std::span<const EventInfo> BattleEvents() { return battleEvents; }

}  // namespace racer
