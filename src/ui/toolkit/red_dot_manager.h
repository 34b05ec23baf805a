#pragma once

#include <memory>
#include <string>
#include <unordered_map>
#include <vector>

#include "core/services/manager.h"
#include "engine/base/delegate.h"
#include "engine/text/text.h"

namespace racer::ui {

// What a view shows of a path's count: an object that is there while something counts, and the
// number where there is a text for it. A view that shows it otherwise derives from it, and says
// when it is gone.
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

  std::int32_t selfDotNum = 0;   // set for this path
  std::int32_t childDotNum = 0;  // of all paths below it
  std::vector<View> views;

  std::int32_t GetDotNum() const { return selfDotNum + childDotNum; }
};

// The badges that lead the player to what is new or can be claimed. Counts belong to dotted paths
// such as "Home.Shop.Skin" and add up along them, so that the button on the home screen is lit as
// long as anything behind it is. RedDotConst has the fixed paths; features append parts of their
// own.
//
//   dots->SetInvoke(RedDotConst::HomeTasks, claimable, false);                 // the feature
//   dots->SetRedDotNodeCallback(RedDotConst::HomeTasks, {}, tasksRedDot);      // the view
class RedDotManager : public core::Manager {
 public:
  // Sets the path's own count, or adds to it; it never falls below 0.
  void SetInvoke(const std::string& strNode, std::int32_t rdNum, bool isAdd);
  // From now on the object and the text show the path's count beside its other views, and no longer
  // that of another path.
  void SetRedDotNodeCallback(const std::string& strNode,
                             engine::Delegate<void(const RedDotNode&)> callBack,
                             engine::Ref<engine::SceneObject> redDotObj,
                             engine::Ref<engine::Text> redDotText = {});
  void SetRedDotNodeCallback(const std::string& strNode,
                             engine::Delegate<void(const RedDotNode&)> callBack,
                             std::shared_ptr<const RedDotNodeUI> dotNodeUI);
  std::int32_t GetDotNum(const std::string& strNode) const;

  // The logout: all dots go out.
  void Dispose() override;

 private:
  static void Notify(const RedDotNode& node);

  std::unordered_map<std::string, RedDotNode> nodeDict;
};

}  // namespace racer::ui
