#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <unordered_map>
#include <vector>

#include "engine/base/delegate.h"
#include "engine/data/format.h"

// The texts that players read, by key ("term") in the language they chose:
//   Localise("announcer_7", "Pip", "Bruno") -> "Pip flies past Bruno!"
// Arguments are data: they are shown as they are, never translated or formatted again. Texts come
// from assets/lang/; a server can replace them. Main thread only.
namespace racer::engine {

struct Language {
  std::string_view code;      // "zh-TW"
  std::string_view fileCode;  // "tw", as in the names of files and tables
  std::string_view name;      // "Chinese (Traditional)"
  std::string_view ownName;   // "中文(繁體)", as players pick it
  std::string_view googleCode;
};
const std::vector<Language>& GetLanguages();
const Language* FindLanguage(std::string_view code);  // null when it is not supported

using Terms = std::vector<std::pair<std::string, std::string>>;

// The saved form of a language's terms: key=text, parted by a mark that no text holds. Later texts
// of the same key replace earlier ones in their place.
std::string JoinTerms(const Terms& terms);
Terms SplitTerms(std::string_view text);

// The terms of all languages; each is read when it is first needed.
class LanguageSource {
 public:
  const std::string& GetCode(int index) const { return languages.at(index).code; }
  int FindIndex(std::string_view code) const;  // -1 when there is no such language
  // The terms as they came with the game, in the saved form.
  std::string GetSavedCopy(int index) const;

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

// Lets the game bring a language's texts from elsewhere. Asked at every load of the current
// language.
class LanguageSourceDataInterface {
 public:
  virtual ~LanguageSourceDataInterface() = default;
  // The terms of the language at that place of the source, in the saved form.
  virtual std::string GetSourceData(int languageIndex, const LanguageSource& languageSource) = 0;
  // Whether the language must be loaded, from GetSourceData, even when it already is.
  virtual bool ForceLoadLanguage(const std::string& code) = 0;
};

// The texts that came with the game.
class DefaultSourceDataInterface : public LanguageSourceDataInterface {
 public:
  std::string GetSourceData(int languageIndex, const LanguageSource& languageSource) override {
    return languageSource.GetSavedCopy(languageIndex);
  }
  bool ForceLoadLanguage(const std::string&) override { return false; }
};

// Which language is on, and its texts. It starts with the language chosen last, else the device's,
// else English.
class Localisation {
 public:
  static Localisation& Instance();

  const Language& GetLanguage() const { return *language; }
  // False when the language is not supported.
  bool SetLanguage(std::string_view code);
  // Takes effect with the next load of a language.
  void SetSource(std::unique_ptr<LanguageSourceDataInterface> value) { data = std::move(value); }

  // In English when the language lacks it; null when the term is unknown.
  const std::string* Find(std::string_view term);
  // Replaces or adds texts of a language. Call Refresh afterwards.
  void SetTerms(std::string_view code, const Terms& terms);

  // Raised when texts are others now: whoever shows some sets them again.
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

// The text in the current language with the arguments in its placeholders; empty when the term is
// unknown.
template <class... Args>
std::string Localise(std::string_view term, const Args&... args) {
  const std::string* text = Localisation::Instance().Find(term);
  return text ? Format(*text, args...) : std::string();
}

}  // namespace racer::engine
