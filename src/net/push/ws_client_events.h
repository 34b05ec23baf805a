#pragma once

#include <string_view>

namespace racer::net {

// The names under which requests are sent and pushes arrive on the main socket, letter for letter
// as the server knows them. proto/event_catalogue.h tells their messages and also has the chat
// service's names.
struct WsClientEvents {
  static constexpr std::string_view LaunchReadyTopic = "launch.topic.confirm";
  static constexpr std::string_view LaunchReadyEvent = "launch.event.confirm";
  static constexpr std::string_view LaunchReadyConfig = "launch.config.confirm";
  static constexpr std::string_view LaunchDataDone = "launch.done";
  static constexpr std::string_view LaunchProgress = "launch.progress.change";
  static constexpr std::string_view LaunchVersion = "launch.version.check";
  static constexpr std::string_view LaunchTimeout = "launch.timeout";
  static constexpr std::string_view ConfigReceive = "game.config.controller";
  static constexpr std::string_view HotUpdate = "game.asset.download";
  static constexpr std::string_view HotUpdatePreDownload = "game.asset.preload";
  static constexpr std::string_view ReportHotUpdateDlBuild = "report.download.build";
  static constexpr std::string_view ReportHotUpdateDlAsset = "report.download.asset";

  static constexpr std::string_view ClawRandomCatchReward = "claw.random.catch.reward";
  static constexpr std::string_view ClawRandomSkinReward = "claw.random.skin.reward";

  static constexpr std::string_view ActivityFinishReq = "activity.game.finish";
  static constexpr std::string_view BeatRunSync = "game.beat.run.sync";
  static constexpr std::string_view PvpRankResp = "game.beat.run.rank.sync";
  static constexpr std::string_view PvpRankReq = "beat.run.rank";

  static constexpr std::string_view ItemChange = "game.item.change";
  static constexpr std::string_view ItemBalance = "game.item.sync";
  static constexpr std::string_view BaseSync = "game.user.base.sync";
  static constexpr std::string_view ModelUnlockSync = "game.module.unlock.sync";
  static constexpr std::string_view ItemResSourceSync = "game.item.res.source.sync";
  static constexpr std::string_view ModuleEnter = "module.enter";
  static constexpr std::string_view StatEventTrigger = "stat.event.trigger";

  static constexpr std::string_view ReportNetworkStatus = "report.network.status";
  static constexpr std::string_view ReportPageOpen = "report.page.open";

  static constexpr std::string_view IapOrderCreate = "iap.order.create";
  static constexpr std::string_view IapOrderVerify = "iap.order.verify";
  static constexpr std::string_view IapPaymentFail = "iap.payment.fail";

  static constexpr std::string_view ShopSync = "game.shop.sync";
  static constexpr std::string_view GoodsChange = "game.goods.change";
  static constexpr std::string_view GoodsSync = "shop.goods.sync";
  static constexpr std::string_view ShopBuy = "shop.buy";
  static constexpr std::string_view ShopItemConvert = "shop.item.convert";

  static constexpr std::string_view TaskSync = "event.task.sync";
  static constexpr std::string_view TaskChange = "event.task.change";
  static constexpr std::string_view TaskGroupRefresh = "--task.group.refresh";
  static constexpr std::string_view TaskRefresh = "task.refresh";
  static constexpr std::string_view TaskClaim = "task.claim";
  static constexpr std::string_view TaskClaimAll = "task.claim.all";

  static constexpr std::string_view AthSync = "game.athlete.info.sync";
  static constexpr std::string_view AthChange = "game.athlete.info.change";
  static constexpr std::string_view DelAthResp = "game.athlete.del";
  static constexpr std::string_view AthUpStarResp = "game.athlete.upgrade.star";
  static constexpr std::string_view AthUpStarResult = "game.athlete.upgrade.star.result";
  static constexpr std::string_view AthUpAttrResp = "game.athlete.upgrade.lv.v3";
  static constexpr std::string_view AthUpAttrResult = "game.athlete.upgrade.lv.result";
  static constexpr std::string_view AthRenameResp = "game.athlete.rename";
  static constexpr std::string_view AthBadgeRefreshResp = "game.refresh.badge";
  static constexpr std::string_view AthUpStarReq = "athlete.upgrade.star.v3";
  static constexpr std::string_view AthUpAttrReq = "athlete.upgrade.lv.v3";
  static constexpr std::string_view AthRenameReq = "athlete.rename";
  static constexpr std::string_view AthBadgeRefresh = "athlete.refresh.badge";
  static constexpr std::string_view AthCareerSync = "game.athlete.career.sync";
  static constexpr std::string_view AthCareerChange = "game.athlete.career.change";

  static constexpr std::string_view GoldRushCntAdd = "game.gold.rush.cnt.add";
  static constexpr std::string_view GoldRushChange = "game.gold.rush.change";
  static constexpr std::string_view GoldRushSync = "game.gold.rush.sync";
  static constexpr std::string_view GoldMatchResult = "game.gold.rush.match.result";
  static constexpr std::string_view GoldFinish = "game.gold.rush.finish";
  static constexpr std::string_view GoldRushPurchasesCnt = "gold.rush.purchases.cnt";
  static constexpr std::string_view GoldMatch = "gold.rush.start";

  static constexpr std::string_view IdleSync = "game.idle.v2.sync";
  static constexpr std::string_view IdleClaim = "idle.reward.claim.v2";
  static constexpr std::string_view ClothesWear = "athlete.wear.clothes";

  static constexpr std::string_view UserSync = "game.user.info.sync";
  static constexpr std::string_view UserUpdate = "user.update.base";
  static constexpr std::string_view UserAvatarSync = "game.user.avatar.list.sync";
  static constexpr std::string_view UserRename = "user.update.name";
  static constexpr std::string_view UserProfile = "user.update.profile";
  static constexpr std::string_view UserInfo = "user.info";
  static constexpr std::string_view UserInfoQuery = "user.info.query";
  static constexpr std::string_view UserRecommend = "user.recommend";
  static constexpr std::string_view UserPraise = "home.praise";
  static constexpr std::string_view UserUnPraise = "home.cancel.praise";
  static constexpr std::string_view UserStatusBootSync = "user.status.boot.sync";
  static constexpr std::string_view UserStatusNotification = "user.status.notification";

  static constexpr std::string_view ReportPrivacyClick = "report.click.privacy.policy";
  static constexpr std::string_view ReportPrivacyCheck = "report.check.privacy.policy";
  static constexpr std::string_view ReportPrivacyCheckService =
      "report.check.privacy.policy.service";

  static constexpr std::string_view CareerRoadSync = "game.career.road.v2.sync";
  static constexpr std::string_view CareerRoadClaim = "game.career.road.claim";
  static constexpr std::string_view CareerRoadClaimReq = "career.road.claim.v2";

  static constexpr std::string_view BattlePassSync = "game.battlepass.sync";
  static constexpr std::string_view BattlePassClaimResp = "game.battlepass.claim";
  static constexpr std::string_view BattlePassClaim = "battlepass.claim";
  static constexpr std::string_view BattlePassBuyExp = " battlepass.bug.exp";

  static constexpr std::string_view GuideSync = "game.guide.sync";
  static constexpr std::string_view GuideSave = "guide.save";

  static constexpr std::string_view PvpRestore = "game.pvp.battle.sync";
  static constexpr std::string_view PvpMapScenesSync = "game.pvp.session.map.sync";
  static constexpr std::string_view PvPInfoSync = "game.pvp.sync";
  static constexpr std::string_view PvPMatchPlayer = "game.pvp.match.room.player";
  static constexpr std::string_view PvPMatchResult = "game.pvp.match.result";
  static constexpr std::string_view PvPFinish = "game.pvp.finish";
  static constexpr std::string_view PvPRankSync = "game.pvp.rank.sync";
  static constexpr std::string_view StageRankSync = "game.pvp.stage.rank.sync";
  static constexpr std::string_view GroupRankSync = "game.group.rank.sync";
  static constexpr std::string_view BestRecordSync = "game.best.record.sync";
  static constexpr std::string_view BestRecordChange = "game.best.record.change";
  static constexpr std::string_view PvPMatch = "pvp.match";
  static constexpr std::string_view PvPMatchCancel = "pvp.match.cancel";
  static constexpr std::string_view PvPRank = "pvp.rank";
  static constexpr std::string_view StageRank = "pvp.stage.rank";
  static constexpr std::string_view GroupRank = "group.rank";

  static constexpr std::string_view PvpLeagueSync = "game.pvp.league.sync";
  static constexpr std::string_view PvpLeagueRankSync = "game.pvp.league.rank.sync";
  static constexpr std::string_view PvpLeagueClaim = "pvp.league.claim";
  static constexpr std::string_view PvpLeagueRank = "pvp.league.rank";

  static constexpr std::string_view ArenaSync = "game.arena.sync";
  static constexpr std::string_view ArenaPeriodFinish = "game.arena.period.finish";
  static constexpr std::string_view ArenaDefenseSync = "game.arena.def.change";
  static constexpr std::string_view ArenaTicketSync = "game.arena.ticket.change";
  static constexpr std::string_view ArenaMatchListSync = "game.arena.match.list.sync";
  static constexpr std::string_view ArenaBattleLogSync = "game.arena.battle.log.sync";
  static constexpr std::string_view ArenaBattleLogChangeSync = "game.arena.battle.log.change";
  static constexpr std::string_view ArenaRewardClaim = "arena.period.reward.claim";
  static constexpr std::string_view ArenaSaveLayout = "arena.save.layout";
  static constexpr std::string_view ArenaRefreshMatchList = "arena.refresh.list";
  static constexpr std::string_view ArenaPullBattleLog = "arena.pull.battle.log";
  static constexpr std::string_view ArenaRankSync = "game.arena.rank.sync";
  static constexpr std::string_view ArenaStageRankSync = "game.arena.stage.rank.sync";
  static constexpr std::string_view ArenaRank = "arena.rank";
  static constexpr std::string_view ArenaStageRank = "arena.stage.rank";
  static constexpr std::string_view ArenaRestore = "game.arena.battle.sync";
  static constexpr std::string_view ArenaFinishResp = "game.arena.finish";
  static constexpr std::string_view ArenaRoomResult = "game.arena.room.result";
  static constexpr std::string_view ArenaBattleStart = "arena.battle.start";

  static constexpr std::string_view NoviceFinish = "game.novice.finish";
  static constexpr std::string_view NoviceMatchResult = "game.novice.match.result";
  static constexpr std::string_view NoviceMatch = "novice.match";

  static constexpr std::string_view PracticeSync = "game.practice.chapter.sync";
  static constexpr std::string_view PracticeLevelChange = "game.practice.level.change";
  static constexpr std::string_view PracticeBoxClaimChange = "game.practice.box.claim.change";
  static constexpr std::string_view PracticeFinish = "game.practice.finish";
  static constexpr std::string_view PracticeMatchResult = "game.practice.match.result";
  static constexpr std::string_view PracticeMatch = "practice.match";
  static constexpr std::string_view PracticeBoxClaim = "practice.box.claim";

  static constexpr std::string_view TimingRaceSync = "game.timing.race.new.sync";
  static constexpr std::string_view TimingRaceMatchResult = "game.timing.race.match.result";
  static constexpr std::string_view TimingRaceFinish = "game.timing.race.finish";
  static constexpr std::string_view TimingRaceRankResult = "game.timing.race.rank.sync";
  static constexpr std::string_view TimingRaceMatch = "timing.race.match";
  static constexpr std::string_view TimingRaceRank = "timing.race.rank";

  static constexpr std::string_view RelayRaceSync = "game.relay.race.new.sync";
  static constexpr std::string_view RelayRaceMatchResult = "game.relay.race.match.result";
  static constexpr std::string_view RelayRaceFinish = "game.relay.race.finish";
  static constexpr std::string_view RelayRaceRankResult = "game.relay.race.rank.sync";
  static constexpr std::string_view RelayRaceMatch = "relay.race.match";
  static constexpr std::string_view RelayRaceRank = "relay.race.rank";

  static constexpr std::string_view MailSync = "mail.sync";
  static constexpr std::string_view MailChange = "mail.change";
  static constexpr std::string_view MailClaim = "mail.claim";
  static constexpr std::string_view MailDeleteAll = "mail.del.all";

  static constexpr std::string_view AdvertiseSync = "game.advertisement.sync";
  static constexpr std::string_view AdvertiseChange = "game.advertisement.change";
  static constexpr std::string_view AdvertiseReport = "advertisement.report";
  static constexpr std::string_view AdRwdMultiplierResp = "game.ad.reward.multiplier";
  static constexpr std::string_view AdRwdMultiplierReq = "ad.reward.multiplier";

  static constexpr std::string_view HubLayoutSync = "game.home.self.layout.sync";
  static constexpr std::string_view HubSaveAll = "home.save.all.layout";
  static constexpr std::string_view HubSaveAthlete = "home.athlete.layout.save";
  static constexpr std::string_view HubSaveAthletePlay = "home.update.athlete.state";
  static constexpr std::string_view HubSaveInteractState = "home.interact.state.save";
  static constexpr std::string_view HubSaveInteractPos = "home.interact.layout.save";
  static constexpr std::string_view HubResetLayout = "home.reset.layout";
  static constexpr std::string_view HubOtherLayoutSync = "game.other.home.layout.sync";
  static constexpr std::string_view HubStrangerSync = "game.home.stranger.list";
  static constexpr std::string_view HubOtherLayout = "home.other.layout";
  static constexpr std::string_view HubStranger = "home.pull.stranger.list";
  static constexpr std::string_view HubStrangerRefresh = "home.refresh.stranger.list";
  static constexpr std::string_view HubGameSync = "game.home.game.sync";
  static constexpr std::string_view HubGameFinish = "home.game.finish";

  static constexpr std::string_view EnvironmentSync = "game.environment.sync";
};

// Results as the server reports them.
struct RespCode {
  static constexpr int Success0 = 0;
  static constexpr int Success1 = 1;
  static constexpr int Success_200 = 200;
  static constexpr int Error_400 = 400;
  static constexpr int Res_504 = 504;
  static constexpr int Friend_601 = 601;
  static constexpr int Friend_1009 = 1009;
  static constexpr int Friend_1013 = 1013;
  static constexpr int Friend_1014 = 1014;
  static constexpr int Group_1019 = 1019;
  static constexpr int Kick_2002 = 42;  // the identifier of an envelope that logs the client out
};

}  // namespace racer::net
