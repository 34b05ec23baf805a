/*
 * Names the dotted paths by which RedDotManager counts. A change to a path's own count is also
 * added to every shorter path that ends before a dot, so a parent's path must match the start of
 * its children's paths exactly. For example, one new item at "Home.Fashion.Icon.Tab" also raises
 * "Home.Fashion.Icon", "Home.Fashion" and "Home".
 */
#pragma once

namespace racer::ui {

// The fixed paths of the red dots.
struct RedDotConst {
  static constexpr char Home[] = "Home";
  static constexpr char HomeSetting[] = "Home.HomeSetting";
  static constexpr char HomeSettingAccount[] = "Home.HomeSetting.Account";
  static constexpr char HomeSettingAvatar[] = "Home.HomeSetting.Avatar";
  static constexpr char HomeFashion[] = "Home.Fashion";
  static constexpr char HomeFashionIcon[] = "Home.Fashion.Icon";
  static constexpr char HomeFashionIconTab[] = "Home.Fashion.Icon.Tab";
  static constexpr char HomeEvents[] = "Home.Events";
  static constexpr char HomeEventsMainLevel[] = "Home.Events.MainLevel";
  static constexpr char HomeEventsActivity[] = "Home.Events.Activity";
  static constexpr char HomeEventsActivityArena[] = "Home.Events.Activity.Arena";
  static constexpr char HomeEventsActivityArenaReport[] = "Home.Events.Activity.Arena.Report";
  static constexpr char HomeAthletes[] = "Home.Athletes";
  static constexpr char HomeAthletesList[] = "Home.Athletes.List";
  static constexpr char HomeTasks[] = "Home.Tasks";
  static constexpr char HomeShop[] = "Home.Shop";
  static constexpr char ShopTabBtn[] = "Home.Shop.ShopTabBtn";
  static constexpr char ShopSkin[] = "Home.Shop.Skin";
  static constexpr char ShopSkinLottery[] = "Home.Shop.Skin.Lottery";
  static constexpr char HomeSocial[] = "Home.Social";
  static constexpr char HomeSocialTab[] = "Home.Social.Tab";
  // The path passes through "Home.Social.Tab.1", which has no constant here. SetInvoke() creates
  // such a node when the count below it changes.
  static constexpr char HomeFriendsAdd[] = "Home.Social.Tab.1.FriendsAdd";
  static constexpr char HomeClanMenu[] = "Home.Social.Tab.0.ClanMenu";
  static constexpr char HomeClanApplication[] = "Home.Social.Tab.0.ClanMenu.0.Application";
  static constexpr char MailEntry[] = "Home.Mails";
};

}  // namespace racer::ui
