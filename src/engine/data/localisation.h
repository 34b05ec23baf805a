#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/data/format.h"

// The texts of the game in the player's language, by key ("term"):
//   Localise("announcer_7", "Pip", "Bruno") -> "Pip flies past Bruno!"
// Arguments are shown as they are, never translated or formatted again. Texts come from
// assets/lang/; a server can replace them. Main thread only.
namespace racer::engine {

struct Language {
  std::string_view code;      // "zh-TW"
  std::string_view fileCode;  // "tw", as in the names of files and tables
  std::string_view name;      // "Chinese (Traditional)"
  std::string_view ownName;   // "中文(繁體)", as shown in the list of languages
  std::string_view googleCode;
};
const std::vector<Language>& GetLanguages();
const Language* FindLanguage(std::string_view code);  // null when it is not supported

using Terms = std::vector<std::pair<std::string, std::string>>;

// The serialized form of a language's terms: key=text, separated by a character that no text
// contains. If a key occurs twice, the later text counts.
std::string JoinTerms(const Terms& terms);
Terms SplitTerms(std::string_view text);

// The terms of all languages. Each language is loaded on first use.
class LanguageSource {
 public:
  const std::string& GetCode(int index) const { return languages.at(index).code; }
  int FindIndex(std::string_view code) const;  // -1 when there is no such language
  // The terms in the language's file under assets/lang/, serialized.
  std::string GetSerializedTerms(int index) const;

 private:
  friend class Localisation;
  struct StringHash : std::hash<std::string_view> {
    using is_transparent = void;
  };
  using Table = std::unordered_map<std::string, std::string, StringHash, std::equal_to<>>;
  struct Entry {
    std::string code;
    bool isLoaded = false;
    Table terms;
  };

  LanguageSource();
  std::vector<Entry> languages;
};

// Lets the game provide texts from another source. Called whenever a language is loaded.
class LanguageSourceDataInterface {
 public:
  virtual ~LanguageSourceDataInterface() = default;
  // The serialized terms of the language with this index in the source.
  virtual std::string GetSourceData(int languageIndex, const LanguageSource& languageSource) = 0;
  // Whether GetSourceData has terms to add to those of the language's file.
  virtual bool ForceLoadLanguage(const std::string& code) = 0;
};

// Provides the texts under assets/lang/.
class DefaultSourceDataInterface : public LanguageSourceDataInterface {
 public:
  std::string GetSourceData(int languageIndex, const LanguageSource& languageSource) override {
    return languageSource.GetSerializedTerms(languageIndex);
  }
  bool ForceLoadLanguage(const std::string&) override { return false; }
};

// The current language and its texts. Starts with the language that was chosen last, then the
// device's, then English.
class Localisation {
 public:
  static Localisation& Instance();

  const Language& GetLanguage() const { return *language; }
  // False when the language is not supported.
  bool SetLanguage(std::string_view code);
  // Also adds the source's texts to the current language.
  void SetSource(std::unique_ptr<LanguageSourceDataInterface> value);

  // Falls back to English. Returns null if the term is unknown.
  const std::string* Find(std::string_view term);
  // Replaces or adds texts of a language. Call Refresh afterwards.
  void SetTerms(std::string_view code, const Terms& terms);

  // Raised when texts have changed, so that subscribers update what they show.
  Event<> Changed;
  void Refresh();
  // Grows with each refresh.
  int GetVersion() const { return version; }

 private:
  Localisation();
  LanguageSource::Entry& Load(const Language& wanted);
  void Use(const Language& wanted);

  LanguageSource source;
  std::unique_ptr<LanguageSourceDataInterface> data;
  const Language* language = nullptr;
  const LanguageSource::Table* terms = nullptr;
  int version = 1;
};

// Returns the text in the current language, with the arguments in its placeholders. Empty if the
// term is unknown.
template <class... Args>
std::string Localise(std::string_view term, const Args&... args) {
  const std::string* text = Localisation::Instance().Find(term);
  return text ? Format(*text, args...) : std::string();
}

}  // namespace racer::engine
