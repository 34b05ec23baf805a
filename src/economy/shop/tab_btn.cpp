/*
 * Switches a shop tab between two looks by activating one of two objects, and ties its red dot to
 * a key.
 */
#include "economy/shop/tab_btn.h"

#include "core/services/context.h"
#include "engine/text/text.h"
#include "ui/toolkit/red_dot_manager.h"

namespace racer::economy {

RACER_COMPONENT(TabBtn);

void TabBtn::Init(const std::string& text, std::function<void()> click,
                  const std::string& redDotKey) {
  SetSelect(false);
  SetRedDot(redDotKey);
  SetBtnText(text);
  action = std::move(click);
}

void TabBtn::SetSelect(bool isSelected) {
  selectBtn->SetActive(isSelected);
  unSelectBtn->SetActive(!isSelected);
}

void TabBtn::SetRedDot(const std::string& key) {
  auto* const redDots = core::Context::FindService<ui::RedDotManager>();
  // An empty key, a missing dot or a missing service leaves the dot as it was.
  if (redDots && redDot && !key.empty()) redDots->SetRedDotNodeCallback(key, {}, redDot);
}

void TabBtn::SetBtnText(const std::string& text) {
  // Empty text keeps the labels' present wording.
  if (text.empty()) return;
  if (selectText) selectText->SetText(text);
  if (unSelectText) unSelectText->SetText(text);
}

}  // namespace racer::economy
