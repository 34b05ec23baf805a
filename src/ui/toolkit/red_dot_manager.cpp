/*
 * Stores a count for each dotted path and keeps the views of that path and its ancestors up to
 * date. SetInvoke() changes a path's own count and carries the difference up to the root,
 * notifying the views on the way. SetRedDotNodeCallback() attaches a view and shows it the current
 * count at once, so counts and views may arrive in either order.
 */
#include "ui/toolkit/red_dot_manager.h"

#include "core/services/player_services.h"
#include "engine/base/find_value.h"

namespace racer::ui {

RACER_PLAYER_SERVICE(RedDotManager);

void RedDotNodeUI::UpdateUI(std::int32_t dotNum) const {
  if (RedDotObj) RedDotObj->SetActive(dotNum > 0);
  if (RedDotNumText) RedDotNumText->SetText(std::to_string(dotNum));
}

// Copies the views, because an object that appears may add more views.
void RedDotManager::Notify(const RedDotNode& node) {
  const std::vector<RedDotNode::View> views = node.views;
  for (const auto& [nodeUI, numChangeFunc] : views) {
    nodeUI->UpdateUI(node.GetDotNum());
    numChangeFunc(node);
  }
}

void RedDotManager::SetInvoke(const std::string& strNode, std::int32_t rdNum, bool isAdd) {
  RedDotNode& node = nodeDict[strNode];
  const std::int32_t old = node.selfDotNum;
  // The difference is taken after the limit at 0. Adding -5 to a count of 2 gives 0, so the
  // ancestors lose 2, not 5.
  node.selfDotNum = std::max(isAdd ? old + rdNum : rdNum, 0);
  const std::int32_t change = node.selfDotNum - old;
  Notify(node);
  if (change == 0) return;
  std::string path = strNode;
  // Cuts off the last part each time: "Home.Shop.Skin" leads to "Home.Shop", then to "Home", which
  // has no dot and ends the loop.
  for (auto dot = path.rfind('.'); dot != path.npos; dot = path.rfind('.')) {
    path.resize(dot);
    RedDotNode& ancestor = nodeDict[path];
    ancestor.childDotNum = std::max(ancestor.childDotNum + change, 0);
    Notify(ancestor);
  }
}

void RedDotManager::SetRedDotNodeCallback(const std::string& strNode,
                                          engine::Delegate<void(const RedDotNode&)> callBack,
                                          engine::Ref<engine::SceneObject> redDotObj,
                                          engine::Ref<engine::Text> redDotText) {
  SetRedDotNodeCallback(
      strNode, std::move(callBack),
      std::make_shared<RedDotNodeUI>(std::move(redDotObj), std::move(redDotText)));
}

void RedDotManager::SetRedDotNodeCallback(const std::string& strNode,
                                          engine::Delegate<void(const RedDotNode&)> callBack,
                                          std::shared_ptr<const RedDotNodeUI> dotNodeUI) {
  // Searches all paths, because the object may have been showing another one. Views whose object
  // is gone are dropped too, unless they have a callback, which can listen without an object.
  for (auto& [path, node] : nodeDict) {
    std::erase_if(node.views, [&](const RedDotNode::View& view) {
      return view.nodeUI->IsGone() ? !view.numChangeFunc : view.nodeUI->HasSameObject(*dotNodeUI);
    });
  }
  RedDotNode& node = nodeDict[strNode];
  node.views.push_back({std::move(dotNodeUI), std::move(callBack)});
  Notify(node);
}

std::int32_t RedDotManager::GetDotNum(const std::string& strNode) const {
  const auto* const found = engine::FindValue(nodeDict, strNode);
  return found ? found->GetDotNum() : 0;
}

void RedDotManager::Dispose() {
  for (const auto& [path, node] : nodeDict) {
    // Must come before the clear, which forgets the views. They have to be set again to show later
    // counts.
    for (const RedDotNode::View& view : node.views) view.nodeUI->UpdateUI(0);
  }
  nodeDict.clear();
}

}  // namespace racer::ui
