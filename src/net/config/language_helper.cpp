/*
 * Brings texts from tables into the game in two ways. From the archive of all languages, it
 * unpacks the CSV file of the current language, hands the rows to Localisation and refreshes it.
 * For a table of one language, the language source asks for the texts itself, and gets its own
 * serialised terms back if the table has none.
 */
#include "net/config/language_helper.h"

#include "engine/base/ordered_map.h"
#include "engine/data/csv.h"
#include "engine/data/encoding.h"
#include "engine/data/zip.h"
#include "net/config/config_type.h"

namespace racer::net {
namespace {

// 16,777,216 bytes, given to ReadZipFile as the limit for one language's file.
constexpr std::size_t MaxTextSize = 16 << 20;

// The record must have content, as the optional is read without a test. HandleConfig checks this
// first, and FindTexts returns only records whose content decodes to something.
std::string Decode(const LocalConfigMeta& record) {
  const std::optional<std::string> content = engine::DecodeBase64(*record.Content);
  if (!content) throw std::runtime_error(record.ModelName + " is not valid Base64");
  return *content;
}

// Ignores a damaged table, because an exception would prevent the start of the game.
std::optional<LocalConfigMeta> FindTexts(const std::string& code) {
  std::optional<LocalConfigMeta> record = Configurator::LoadConfigMeta("lang_" + code);
  const std::string content = record ? record->Content.value_or("") : "";
  return engine::DecodeBase64(content).value_or("").empty() ? std::nullopt : record;
}

}  // namespace

void LanguageHelper::HandleConfig(const LocalConfigMeta& record) {
  if (!record.Content) return;
  engine::Localisation& localisation = engine::Localisation::Instance();
  const engine::Language& language = localisation.GetLanguage();
  // If the archive has no text for the language, the result is treated as an empty file, which
  // yields no terms.
  const std::optional<std::string> text =
      engine::ReadZipFile(Decode(record), fmt::format("{}.csv", language.fileCode), MaxTextSize);
  engine::Terms terms;
  for (std::vector<std::string>& row : engine::ReadCsv(text.value_or(std::string()))) {
    // Guarantees that row[1] exists. A row with only a term gets an empty text, and cells after
    // the second are dropped.
    row.resize(2);
    terms.emplace_back(std::move(row[0]), std::move(row[1]));
  }
  // Without any rows, the present texts stay in place.
  if (terms.empty()) return;
  localisation.SetTerms(language.code, terms);
  localisation.Refresh();
}

void LanguageHelper::LangUpdate() {
  const std::optional<LocalConfigMeta> record =
      Configurator::LoadConfigMeta(ConfigType::LanguageCfg);
  if (record) HandleConfig(*record);
}

std::string LanguageHelper::TranslateString(const LocalConfigMeta& record) {
  engine::OrderedMap<std::string, std::string> texts;
  for (std::vector<std::string>& row : engine::ReadCsv(Decode(record))) {
    // Rows that do not have exactly two cells are skipped here, not padded. If a term occurs
    // twice, its last text wins.
    if (row.size() == 2) texts[row[0]] = std::move(row[1]);
  }
  return engine::JoinTerms({texts.begin(), texts.end()});
}

std::string LocalSourceDataInterface::GetSourceData(int languageIndex,
                                                    const engine::LanguageSource& languageSource) {
  const std::optional<LocalConfigMeta> record = FindTexts(languageSource.GetCode(languageIndex));
  const std::string text = record ? LanguageHelper::TranslateString(*record) : std::string();
  // An empty result falls back to the source's own terms, so a table without usable rows does not
  // blank the language.
  return text.empty() ? languageSource.GetSerializedTerms(languageIndex) : text;
}

bool LocalSourceDataInterface::ForceLoadLanguage(const std::string& code) {
  // Only reports whether a table has texts for the language; GetSourceData reads them.
  return FindTexts(code).has_value();
}

}  // namespace racer::net
