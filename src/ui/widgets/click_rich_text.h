#pragma once

#include "engine/text/text.h"
#include "engine/ui/pointer_events.h"

namespace racer::ui {

// Handles taps on the links of the text on its object: <link=bubble://info_trait> shows the text of
// that key in a bubble, <link=https://…> opens the page in the player's browser.
class ClickRichText : public engine::Component, public engine::PointerClickHandler {
 public:
  void OnCreated() override;
  void OnPointerClick(engine::PointerEvent& event) override;

 private:
  void ShowBubble(std::string_view key, engine::Vector2 screenPoint) const;

  engine::Ref<engine::Text> text;

  BOOST_DESCRIBE_CLASS(ClickRichText, (Component), (), (), ())
};

}  // namespace racer::ui
