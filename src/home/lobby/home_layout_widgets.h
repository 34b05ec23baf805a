#pragma once

#include "economy/resources/currency_manager.h"
#include "engine/scene/scene_object.h"
#include "net/config/player_records.h"
#include "ui/home/home_layout.h"

namespace racer::home {

// A tile at the side of the lobby that leads to a feature. Its body appears when the feature opens.
// What it shows may depend on balances.
class HomeLayoutCommon : public engine::Component, public ui::HomeLayoutBase {
 public:
  void Refresh() override;
  virtual void OnBtnClick() {}
  void OnCreated() override;

 protected:
  engine::Ref<engine::SceneObject> modelObj, redDot;
  net::ModuleType module = net::ModuleType::None;

 private:
  void OnBalance(const economy::EventBalance&) { Refresh(); }

  BOOST_DESCRIBE_CLASS(HomeLayoutCommon, (Component), (OnBtnClick), (modelObj, redDot, module), ())
};

// To the machine with the capsules, out of which athletes come.
class HomeLayoutClaw : public HomeLayoutCommon {
 public:
  void Refresh() override;
  void OnBtnClick() override;

 private:
  BOOST_DESCRIBE_CLASS(HomeLayoutClaw, (HomeLayoutCommon), (), (), ())
};

// To the boutique.
class HomeLayoutStyle : public HomeLayoutCommon {
 public:
  void Refresh() override;
  void OnBtnClick() override;

 private:
  BOOST_DESCRIBE_CLASS(HomeLayoutStyle, (HomeLayoutCommon), (), (), ())
};

// To the rankings.
class HomeLayoutRank : public HomeLayoutCommon {
 public:
  void OnBtnClick() override;

 private:
  BOOST_DESCRIBE_CLASS(HomeLayoutRank, (HomeLayoutCommon), (), (), ())
};

// Looks after all that features have in a part of the lobby.
class HomeLayoutControl : public engine::Component {
 public:
  void Setup();
  void Refresh();

 private:
  BOOST_DESCRIBE_CLASS(HomeLayoutControl, (Component), (), (), ())
};

}  // namespace racer::home
