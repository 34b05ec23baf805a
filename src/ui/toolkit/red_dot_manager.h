#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/services/manager.h"
#include "engine/base/delegate.h"
#include "engine/text/text.h"

namespace racer::ui {

// Shows a path's count in a view: an object that is active while the count is above 0, and a text
// with the number if there is one. Views that show the count differently derive from this class and
// define when they are gone.
class RedDotNodeUI {
 public:
  explicit RedDotNodeUI(engine::Ref<engine::SceneObject> redDotObj,
                        engine::Ref<engine::Text> redDotNumText = {})
      : RedDotObj(std::move(redDotObj)), RedDotNumText(std::move(redDotNumText)) {}
  virtual ~RedDotNodeUI() = default;

  virtual void UpdateUI(std::int32_t dotNum) const;
  virtual bool IsGone() const { return !RedDotObj; }
  bool HasSameObject(const RedDotNodeUI& other) const { return RedDotObj == other.RedDotObj; }

 private:
  engine::Ref<engine::SceneObject> RedDotObj;
  engine::Ref<engine::Text> RedDotNumText;
};

struct RedDotNode {
  struct View {
    std::shared_ptr<const RedDotNodeUI> nodeUI;
    engine::Delegate<void(const RedDotNode&)> numChangeFunc;
  };

  std::int32_t selfDotNum = 0;   // of this path itself
  std::int32_t childDotNum = 0;  // of all paths below it
  std::vector<View> views;

  std::int32_t GetDotNum() const { return selfDotNum + childDotNum; }
};

// The red dots that lead the player to new things and unclaimed rewards. Counts belong to dotted
// paths such as "Home.Shop.Skin", and add up along them: the button in the lobby has a dot as long
// as anything behind it does. RedDotConst has the fixed paths, and features append their own parts.
//
//   dots->SetInvoke(RedDotConst::HomeTasks, claimable, false);                 // the feature
//   dots->SetRedDotNodeCallback(RedDotConst::HomeTasks, {}, tasksRedDot);      // the view
class RedDotManager : public core::Manager {
 public:
  // Sets the path's own count, or adds to it; it never falls below 0.
  void SetInvoke(const std::string& strNode, std::int32_t rdNum, bool isAdd);
  // Adds a view of the path's count. An object shows only the path that was set last.
  void SetRedDotNodeCallback(const std::string& strNode,
                             engine::Delegate<void(const RedDotNode&)> callBack,
                             engine::Ref<engine::SceneObject> redDotObj,
                             engine::Ref<engine::Text> redDotText = {});
  void SetRedDotNodeCallback(const std::string& strNode,
                             engine::Delegate<void(const RedDotNode&)> callBack,
                             std::shared_ptr<const RedDotNodeUI> dotNodeUI);
  std::int32_t GetDotNum(const std::string& strNode) const;

  // Called at logout. Hides all dots.
  void Dispose() override;

 private:
  static void Notify(const RedDotNode& node);

  std::unordered_map<std::string, RedDotNode> nodeDict;
};

}  // namespace racer::ui
