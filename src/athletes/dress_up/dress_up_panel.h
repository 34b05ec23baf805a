#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "athletes/dress_up/dress_up_handlers.h"
#include "athletes/roster/athlete_detail_tabs.h"
#include "core/events/auto_refresh.h"

namespace racer::roster {
class AssetRarityView;
}  // namespace racer::roster
namespace racer::economy {
struct GoodsViewModel;
class ResourceCostTips;
}  // namespace racer::economy
namespace racer::engine {
class Icon;
class ListView;
class Shape;
class Text;
}  // namespace racer::engine
namespace racer::ui {
class AnimatedButton;
}

namespace racer::athletes {

struct DressUpSource;

// A cell for a skin or fashion item. Template: athletes/dress_up_item.
class DressUpItem : public engine::Component {
 public:
  std::function<void(DressUpVm&)> click;

  void Setup(std::shared_ptr<DressUpVm> value);
  void OnItemClick();

 private:
  engine::Ref<engine::Shape> bg;
  engine::Ref<engine::Icon> icon;
  engine::Ref<engine::SceneObject> lockMark, selectMark, wornMark, redDot, newMark, discountMark;
  engine::Ref<engine::Text> discountText;
  std::shared_ptr<DressUpVm> vm;

  BOOST_DESCRIBE_CLASS(DressUpItem, (Component), (OnItemClick), (),
                       (bg, icon, lockMark, selectMark, wornMark, redDot, newMark, discountMark,
                        discountText))
};

// The tab for a part of the body, or for skins.
class DressUpTab : public engine::Component {
 public:
  roster::FashionPartType partType = roster::FashionPartType::None;  // None: skins

  void SetSelect(bool isSelected);
  void SetRedDot(int count);

 private:
  engine::Ref<engine::SceneObject> selected, redDot;

  BOOST_DESCRIBE_CLASS(DressUpTab, (Component), (partType), (), (selected, redDot))
};

struct DressUpPanelVm {
  AthDetailTabVm TabVm;
};

// An athlete's wardrobe. A tap on an item tries it on without notifying the server. The button puts
// it on, or leads to where the player can get it.
class DressUpPanel : public engine::Component {
 public:
  void Setup(DressUpPanelVm value);
  // Takes off what was only tried on.
  void Close();
  // Shows the items selected in all tabs on the model.
  void SetAnimal();
  void UpdateCurHandler();
  // Turns the model so that the part of the open tab is visible.
  void TurnModel();

  void OnTabClick(int tabIndex);
  void OnBtnClick();
  void OnBoutiqueClick();
  void OnCreated() override;
  void OnDestroyed() override { rotation.Kill(); }

 private:
  void MakeHandlers();
  bool HasSelected() const;
  void UpdateHandlerData();
  void ShowLook();  // on the model
  void SetView(bool keepsPlace = true);
  void ShowTips(const std::string& up, const std::string& down);
  void SetBtnView();
  void ShowOwned();
  void ShowSource(const DressUpSource& source);
  void ShowTask(const DressUpSource& source);
  void ShowPrice(const economy::GoodsViewModel& goods);
  void SetBtn(const char* term, const char* face);
  void ShowRow(engine::SceneObject& row, int item);
  void OnRowMade(engine::SceneObject& row);
  void AfterItemClickHandle(DressUpVm& item);
  void ShowBoutiqueDot();

  std::vector<engine::Ref<DressUpTab>> tabBtnList;
  std::vector<engine::Vector3> tabRotationList;  // the model's rotation for each tab
  engine::Ref<engine::ListView> list;
  engine::Ref<ui::AnimatedButton> btn;
  engine::Ref<engine::Text> btnText;
  engine::Ref<engine::Text> descText, sourceText;
  // Name and progress of the task that rewards the item, or a note that the item is unavailable.
  engine::Ref<engine::Text> upTip, downTip;
  engine::Ref<engine::SceneObject> resourceTip;  // the price
  engine::Ref<economy::ResourceCostTips> resourceCostTips;
  engine::Ref<engine::SceneObject> earlier;  // the price before a discount
  engine::Ref<engine::Text> earlierText;
  engine::Ref<roster::AssetRarityView> rarityView;
  engine::Ref<engine::SceneObject> boutiqueDot;

  DressUpPanelVm vm;
  std::vector<std::unique_ptr<DressUpHandlerBase>> handlers;  // by tab
  int curTab = 0;
  engine::Tween rotation;
  core::AutoRefresh refresh;

  BOOST_DESCRIBE_CLASS(DressUpPanel, (Component), (OnTabClick, OnBtnClick, OnBoutiqueClick), (),
                       (tabBtnList, tabRotationList, list, btn, btnText, descText, sourceText,
                        upTip, downTip, resourceTip, resourceCostTips, earlier, earlierText,
                        rarityView, boutiqueDot))
};

}  // namespace racer::athletes
