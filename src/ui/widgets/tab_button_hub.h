#pragma once

#include "engine/data/template_event.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/shape.h"

namespace racer::ui {

class TabButtonHub;

// A tab of a TabButtonHub. It can have a different text while it is selected.
class TabButton : public engine::Component {
 public:
  engine::Ref<engine::Shape> bgImage;
  engine::Ref<engine::Text> selectText, defaultText;
  engine::TemplateEvent<> onInit;

  virtual void Init() { onInit.Raise(); }
  // In both functions, `index` is the index of the selected tab.
  virtual void Select(float height, int index);
  virtual void Unselect(float height, int index);
  void ResetSize(float height) { GetRect().SetHeight(height); }

 private:
  void Show(bool isSelected, float height, int index);

  BOOST_DESCRIBE_CLASS(TabButton, (engine::Component), (bgImage, selectText, defaultText, onInit),
                       (), ())
};

// The content of a tab. It is never deactivated, only hidden by its canvas group.
class TabContent : public engine::Component {
 public:
  engine::TemplateEvent<> onInit, onSelect, onUnSelect;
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
// once, then Select for the first tab. Templates bind clicks to Select(0), Select(1), …
class TabButtonHub : public engine::Component {
 public:
  std::vector<engine::Ref<TabButton>> tabs;  // by default the direct children with a TabButton
  std::vector<engine::Ref<TabContent>> contents;
  // The shape styles of an unselected and a selected tab.
  std::vector<std::string> buttonSprites;
  float heightDefault = 88, heightSelected = 88;

  // -1 until content has been selected.
  int GetSelectedIndex() const { return selectedIndex; }

  void Init();
  void Select(int index);
  // Hides the selected content, but keeps the selected index.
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
