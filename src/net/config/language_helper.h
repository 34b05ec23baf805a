#pragma once

#include "engine/data/localisation.h"
#include "net/config/configurator.h"

namespace racer::net {

// Updates the game's texts from the server's language table. This table, "lang", is an archive with
// a CSV file of "term,text" rows for each language.
class LanguageHelper {
 public:
  // Applies the texts of the current language. Throws if the table is damaged.
  static void HandleConfig(const LocalConfigMeta& record);
  // Applies the stored table. Call it after the player has changed the language.
  static void LangUpdate();
  // Returns the texts of a table for a single language, in the form of engine::JoinTerms.
  static std::string TranslateString(const LocalConfigMeta& record);
};

// Lets a table "lang_<code>" replace texts whenever that language is loaded. Installed at startup.
class LocalSourceDataInterface : public engine::LanguageSourceDataInterface {
 public:
  std::string GetSourceData(int languageIndex,
                            const engine::LanguageSource& languageSource) override;
  bool ForceLoadLanguage(const std::string& code) override;
};

}  // namespace racer::net
