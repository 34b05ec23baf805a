#pragma once

#include "economy/resources/currency_manager.h"
#include "engine/scene/scene_object.h"
#include "net/config/player_records.h"
#include "ui/home/home_layout.h"

namespace racer::home {

// A tile at the side of the lobby that opens a feature. It appears when the feature is unlocked,
// and is refreshed when a balance changes.
class HomeLayoutCommon : public engine::Component, public ui::HomeLayoutBase {
 public:
  void Refresh() override;
  virtual void OnBtnClick() {}
  void OnCreated() override;

 protected:
  engine::Ref<engine::SceneObject> modelObj, redDot;
  net::ModuleType module = net::ModuleType::None;

 private:
  void OnBalance(const economy::EventBalanceChanged&) { Refresh(); }

  BOOST_DESCRIBE_CLASS(HomeLayoutCommon, (Component), (OnBtnClick), (modelObj, redDot, module), ())
};

// Opens the capsule machine, from which the player draws athletes.
class HomeLayoutClaw : public HomeLayoutCommon {
 public:
  void Refresh() override;
  void OnBtnClick() override;

 private:
  BOOST_DESCRIBE_CLASS(HomeLayoutClaw, (HomeLayoutCommon), (), (), ())
};

// Opens the boutique.
class HomeLayoutStyle : public HomeLayoutCommon {
 public:
  void Refresh() override;
  void OnBtnClick() override;

 private:
  BOOST_DESCRIBE_CLASS(HomeLayoutStyle, (HomeLayoutCommon), (), (), ())
};

// Opens the rankings.
class HomeLayoutRank : public HomeLayoutCommon {
 public:
  void OnBtnClick() override;

 private:
  BOOST_DESCRIBE_CLASS(HomeLayoutRank, (HomeLayoutCommon), (), (), ())
};

// Sets up and refreshes all widgets that features have in a part of the lobby.
class HomeLayoutControl : public engine::Component {
 public:
  void Setup();
  void Refresh();

 private:
  BOOST_DESCRIBE_CLASS(HomeLayoutControl, (Component), (), (), ())
};

}  // namespace racer::home
