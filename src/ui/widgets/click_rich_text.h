#pragma once

#include "engine/text/text.h"
#include "engine/ui/pointer_events.h"

namespace racer::ui {

// Makes the links of the text on its object work: <link=bubble://info_trait> explains itself in a
// bubble with the text of that key, <link=https://…> opens the page in the player's browser.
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
