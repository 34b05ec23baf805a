#pragma once

#include <string>
#include <vector>

#include "engine/scene/scene_object.h"

namespace racer::engine {

// Shows the text of a term in the Text component beside it, in the player's current language:
//   <Text style="label"/><LocalisedText term="button_ok"/>
// Without a term, it leaves the text alone.
class LocalisedText : public Component {
 public:
  const std::string& GetTerm() const { return term; }
  // The arguments fill the term's placeholders.
  void SetTerm(std::string_view value, std::vector<std::string> newArguments = {});

  void OnEnabled() override;
  void OnDisabled() override;

 private:
  void Show();

  std::string term;
  std::vector<std::string> arguments;
  int shownVersion = 0;
  BOOST_DESCRIBE_CLASS(LocalisedText, (Component), (), (), (term, arguments))
};

}  // namespace racer::engine
