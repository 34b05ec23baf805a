#pragma once

#include "engine/data/localisation.h"
#include "net/config/configurator.h"

namespace racer::net {

// Brings the texts of the server's language table into the game. The table "lang" is an archive
// with a file of rows "term,text" for each language.
class LanguageHelper {
 public:
  // Takes the current language's texts over. Throws when the table is damaged.
  static void HandleConfig(const LocalConfigMeta& record);
  // The same with the table that is kept; call it after the player has picked another language.
  static void LangUpdate();
  // A table with the texts of one language alone, in the saved form.
  static std::string TranslateString(const LocalConfigMeta& record);
};

// Lets a table "lang_<code>" replace texts of its language, whenever that is loaded. The
// application installs it when it starts.
class LocalSourceDataInterface : public engine::LanguageSourceDataInterface {
 public:
  std::string GetSourceData(int languageIndex,
                            const engine::LanguageSource& languageSource) override;
  bool ForceLoadLanguage(const std::string& code) override;
};

}  // namespace racer::net
