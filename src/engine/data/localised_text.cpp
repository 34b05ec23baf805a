/*
 * Puts the text of a term into the StyledText beside the component. Show does the work, called by
 * SetTerm, by the Changed event while enabled, and by OnEnabled if the texts changed in between.
 */
#include "engine/data/localised_text.h"

#include "engine/data/localisation.h"
#include "engine/data/templates.h"
#include "engine/text/styled_text.h"

namespace racer::engine {

RACER_COMPONENT(LocalisedText);
RACER_TEMPLATE_CHECK(LocalisedText, [](const LocalisedText& text) {
  const bool isKnown = text.GetTerm().empty() || Localisation::Instance().Find(text.GetTerm());
  return isKnown ? std::string() : fmt::format("there is no text \"{}\"", text.GetTerm());
});

void LocalisedText::SetTerm(std::string_view value, std::vector<std::string> newArguments) {
  term = value;
  arguments = std::move(newArguments);
  Show();
}

void LocalisedText::OnEnabled() {
  Localisation& texts = Localisation::Instance();
  // A fresh component has version 0 and Localisation starts at 1, so the first enabling shows the
  // term.
  texts.Changed += Bind<&LocalisedText::Show>(this);
  // Shows the term again only if texts have changed, because code may have set another text in the
  // meantime.
  if (shownVersion != texts.GetVersion()) Show();
}

void LocalisedText::OnDisabled() {
  Localisation::Instance().Changed -= Bind<&LocalisedText::Show>(this);
}

void LocalisedText::Show() {
  // Returning here leaves shownVersion as it was, so the next enabling tries again.
  auto* text = GetComponent<StyledText>();
  if (!text || term.empty()) return;
  const std::string* words = Localisation::Instance().Find(term);
  shownVersion = Localisation::Instance().GetVersion();
  const std::vector<FormatArgument> values(arguments.begin(), arguments.end());
  // An unknown term clears the text.
  text->SetText(words ? FormatWith(*words, values) : std::string());
}

}  // namespace racer::engine
