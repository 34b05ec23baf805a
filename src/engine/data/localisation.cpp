/*
 * Keeps a table of texts for each language and decides which language is shown. The first call of
 * Instance builds the one Localisation, which picks a language and loads its table; Find then
 * searches that table and after it the English one. A table is filled once from the language's CSV
 * file, and terms of the data source are laid over it. Whoever changes texts ends with Refresh,
 * which tells the subscribers.
 */
#include "engine/data/localisation.h"

#include "engine/base/find_value.h"
#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/csv.h"
#include "engine/data/preferences.h"
#include "engine/loop/system.h"

namespace racer::engine {
namespace {

constexpr char PairMark = '\x1E';
// The preference holds a code from GetLanguages, such as "zh-TW". Under another key, the player's
// earlier choice would not be found.
constexpr std::string_view ChosenKey = "language";

// Returns "de" for "de_DE.UTF-8". The country matters only for Chinese, because it determines the
// script.
std::string_view GetDeviceLanguage() {
  // The order is that of POSIX, where LC_ALL overrides LC_MESSAGES and both override LANG. An
  // empty variable counts as unset.
  for (const char* variable : {"LC_ALL", "LC_MESSAGES", "LANG"}) {
    const char* value = std::getenv(variable);
    if (!value || !*value) continue;
    const std::string_view locale = value;
    if (locale.starts_with("zh_TW") || locale.starts_with("zh_HK")) return "zh-TW";
    return locale.substr(0, locale.find_first_of("_.@"));
  }
  return {};
}

// An empty or unsupported code, such as "C", matches no entry, so the next candidate gets its turn
// and finally the first language.
const Language& ChooseLanguage() {
  const std::string chosen = Preferences::GetString(ChosenKey);
  for (std::string_view code : {std::string_view(chosen), GetDeviceLanguage()}) {
    if (const Language* found = FindLanguage(code)) return *found;
  }
  return GetLanguages().front();
}

std::unique_ptr<Localisation>& Holder() {
  static std::unique_ptr<Localisation> localisation;
  return localisation;
}

// Deletes the texts when the engine stops. The next call of Instance chooses and loads a language
// again, so references and subscriptions must not outlive a stop.
class LocalisationSystem : public System {
 public:
  void OnPhase(Phase) override {}
  void OnStop() override { Holder().reset(); }
};
RACER_SYSTEM(LocalisationSystem);

}  // namespace

// English must stay first, because ChooseLanguage and Find take the front entry as the fallback.
// LanguageSource copies the order, so an index means the same language in both.
const std::vector<Language>& GetLanguages() {
  static const std::vector<Language> languages = {
      {"en", "en", "English", "English", "en"},
      {"zh", "zh", "Chinese", "中文(简体)", "zh-CN"},
      {"zh-TW", "tw", "Chinese (Taiwan)", "中文(繁體)", "zh-TW"},
      {"ja", "jp", "Japanese", "日本語", "ja"},
      {"ko", "kr", "Korean", "한국어", "ko"},
      {"ru", "ru", "Russian", "Русский", "ru"},
      {"de", "de", "German", "Deutsch", "de"},
      {"fr", "fr", "French", "Français", "fr"},
      {"es", "es", "Spanish", "Español", "es"},
      {"pt", "pt", "Portuguese", "Português", "pt"},
      {"it", "it", "Italian", "Italiano", "it"},
      {"tr", "tr", "Turkish", "Türkçe", "tr"},
  };
  return languages;
}

const Language* FindLanguage(std::string_view code) {
  for (const Language& language : GetLanguages()) {
    if (language.code == code) return &language;
  }
  return nullptr;
}

std::string JoinTerms(const Terms& terms) {
  std::string text;
  for (const auto& [term, translation] : terms) {
    if (!text.empty()) text += PairMark;
    text += term + '=' + translation;
  }
  return text;
}

// Only the first '=' divides a pair, so "a=b=c" gives the key "a" and the text "b=c". A pair
// without '=' is dropped.
Terms SplitTerms(std::string_view text) {
  Terms terms;
  while (!text.empty()) {
    const std::string_view pair = text.substr(0, text.find(PairMark));
    const std::size_t equals = pair.find('=');
    if (equals != std::string_view::npos) {
      terms.emplace_back(pair.substr(0, equals), pair.substr(equals + 1));
    }
    // Removes the pair and its mark. The last pair has no mark: for "b=2", size 3, the minimum of
    // 4 and 3 keeps the removal within the text.
    text.remove_prefix(std::min(pair.size() + 1, text.size()));
  }
  return terms;
}

LanguageSource::LanguageSource() {
  for (const Language& language : GetLanguages()) languages.push_back({std::string(language.code)});
}

int LanguageSource::FindIndex(std::string_view code) const {
  const auto found =
      std::ranges::find_if(languages, [&](const Entry& entry) { return entry.code == code; });
  return found == languages.end() ? -1 : static_cast<int>(found - languages.begin());
}

// A missing file counts as an empty one: the error is logged and the result is an empty string.
// The index must be valid, as GetCode throws for -1.
std::string LanguageSource::GetSerializedTerms(int index) const {
  const std::string name = fmt::format("lang/{}.csv", FindLanguage(GetCode(index))->fileCode);
  const auto text = ReadAssetFile(name);
  Terms terms;
  for (std::vector<std::string>& row : ReadCsv(text.value_or(std::string()))) {
    if (row.size() == 2) {
      terms.emplace_back(std::move(row[0]), std::move(row[1]));
    } else {
      LogError(fmt::format("{}: a row is a key and its text, not \"{}\"", name, row[0]));
    }
  }
  if (terms.empty()) LogError(name + " has no texts");
  return JoinTerms(terms);
}

Localisation::Localisation() : data(std::make_unique<DefaultSourceDataInterface>()) {
  Use(ChooseLanguage());
}

Localisation& Localisation::Instance() {
  if (!Holder()) Holder().reset(new Localisation());
  return *Holder();
}

// The language must come from GetLanguages, or the index would be -1. The entries are created once
// and never move, so the reference stays valid.
LanguageSource::Entry& Localisation::Load(const Language& wanted) {
  const int index = source.FindIndex(wanted.code);
  LanguageSource::Entry& entry = source.languages[static_cast<std::size_t>(index)];
  const auto add = [&](const std::string& text) {
    for (auto& [term, translation] : SplitTerms(text)) entry.terms[term] = std::move(translation);
  };
  // The file is read only on the first call, even if that fails. It comes before the other source,
  // whose texts then replace those with the same key.
  if (!std::exchange(entry.isLoaded, true)) add(source.GetSerializedTerms(index));
  // Adds the terms of the other source to those of the file instead of replacing them all, because
  // it may provide only some terms.
  if (data->ForceLoadLanguage(entry.code)) add(data->GetSourceData(index, source));
  return entry;
}

void Localisation::Use(const Language& wanted) {
  language = &wanted;
  terms = &Load(wanted).terms;
}

bool Localisation::SetLanguage(std::string_view code) {
  const Language* wanted = FindLanguage(code);
  if (!wanted) return false;
  Use(*wanted);
  Preferences::SetString(ChosenKey, wanted->code);
  Refresh();
  return true;
}

// Loads the current language again so that the new source is asked at once. Terms it does not
// provide keep their present texts.
void Localisation::SetSource(std::unique_ptr<LanguageSourceDataInterface> value) {
  data = std::move(value);
  Use(*language);
  Refresh();
}

// The version must grow before the event, because LocalisedText notes it while handling the event
// and compares it when enabled later.
void Localisation::Refresh() {
  ++version;
  Changed.Raise();
}

// English is loaded only when a term is first missing from the current language. An empty term
// gives null without a warning.
const std::string* Localisation::Find(std::string_view term) {
  if (const auto* const found = FindValue(*terms, term)) return found;
  LanguageSource::Entry& english = source.languages.front();
  if (!english.isLoaded) Load(GetLanguages().front());
  if (const auto* const found = FindValue(english.terms, term)) return found;
  if (!term.empty()) LogWarning(fmt::format("There is no text \"{:.50}\"", term));
  return nullptr;
}

// Loads the language first, because a later first load would overwrite the changes with the file's
// texts. An unsupported code is ignored.
void Localisation::SetTerms(std::string_view code, const Terms& changed) {
  const Language* wanted = FindLanguage(code);
  if (!wanted) return;
  LanguageSource::Entry& entry = Load(*wanted);
  for (const auto& [term, translation] : changed) entry.terms[term] = translation;
}

}  // namespace racer::engine
