#pragma once

#include "engine/data/authored_event.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/shape.h"

namespace racer::ui {

class TabButtonHub;

// One tab of a TabButtonHub; stands right below it. It tells apart a text for each state.
class TabButton : public engine::Component {
 public:
  engine::Ref<engine::Shape> bgImage;
  engine::Ref<engine::Text> selectText, defaultText;
  engine::AuthoredEvent<> onInit;

  virtual void Init() { onInit.Raise(); }
  // Both get the number of the selected tab.
  virtual void Select(float height, int index);
  virtual void Unselect(float height, int index);
  void ResetSize(float height) { GetRect().SetHeight(height); }

 private:
  void Show(bool isSelected, float height, int index);

  BOOST_DESCRIBE_CLASS(TabButton, (engine::Component), (bgImage, selectText, defaultText, onInit),
                       (), ())
};

// What a tab shows. It is never deactivated: its group only fades it and keeps touches out.
class TabContent : public engine::Component {
 public:
  engine::AuthoredEvent<> onInit, onSelect, onUnSelect;
  engine::Ref<engine::CanvasGroup> canvasGroup;

  virtual void Init() { onInit.Raise(); }
  virtual void Select();
  virtual void Unselect();

 private:
  void SetShown(bool isShown);

  BOOST_DESCRIBE_CLASS(TabContent, (engine::Component), (onInit, onSelect, onUnSelect, canvasGroup),
                       (), ())
};

// A tab bar that shows one of several contents, which all stay in the layout. Screens call Init
// once, then Select for the first tab; clicks are bound to Select(0), Select(1), …
class TabButtonHub : public engine::Component {
 public:
  std::vector<engine::Ref<TabButton>> tabs;  // those right below it when left out
  std::vector<engine::Ref<TabContent>> contents;
  // The styles of an unselected and of a selected tab's shape.
  std::vector<std::string> buttonSprites;
  float heightDefault = 88, heightSelected = 88;

  // -1 until a content was selected.
  int GetSelectedIndex() const { return selectedIndex; }

  void Init();
  void Select(int index);
  // Leaves the selected content; the number stays.
  void Exit();

  virtual const std::string& GetButtonBg(bool isSelected, int index) const;

 private:
  int selectedIndex = -1;

  BOOST_DESCRIBE_CLASS(TabButtonHub, (engine::Component),
                       (tabs, contents, buttonSprites, heightDefault, heightSelected, Init, Select,
                        Exit),
                       (), ())
};

}  // namespace racer::ui
