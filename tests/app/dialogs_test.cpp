#include <gtest/gtest.h>

#include <mutex>

#include "app/screen_faults.h"
#include "app/showroom.h"
#include "engine/base/failure.h"
#include "engine/base/log.h"
#include "engine/data/localisation.h"

namespace racer::app {
namespace {

// All dialogs with all their samples, in one of the languages.
class DialogsTest : public testing::TestWithParam<std::string> {
 protected:
  DialogsTest() {
    engine::SetLogListener([this](engine::LogLevel level, std::string_view text) {
      if (level != engine::LogLevel::Error) return;
      const std::lock_guard lock(mutex);
      errors.emplace_back(text);
    });
  }
  ~DialogsTest() override { engine::SetLogListener(nullptr); }

  std::vector<std::string> TakeErrors() {
    const std::lock_guard lock(mutex);
    return std::exchange(errors, {});
  }

 private:
  std::mutex mutex;
  std::vector<std::string> errors;
};

TEST_P(DialogsTest, AreWhole) {
  constexpr double Entrance = 2;
  Showroom room(engine::MakeNullHost(), GetParam());
  TakeErrors();
  for (const std::string& dialog : ListDialogs()) {
    for (const DialogView& view : FindDialogViews(dialog)) {
      SCOPED_TRACE(view.GetTitle() + " in " + GetParam());
      engine::Guard("dialog", [&] {
        for (const std::string& fault : FindScreenFaults(room.Show(view, Entrance))) {
          ADD_FAILURE() << fault;
        }
      });
      for (const std::string& error : TakeErrors()) ADD_FAILURE() << "logged: " << error;
    }
  }
}

std::vector<std::string> GetLanguageCodes() {
  std::vector<std::string> codes;
  for (const engine::Language& language : engine::GetLanguages()) codes.emplace_back(language.code);
  return codes;
}

INSTANTIATE_TEST_SUITE_P(Languages, DialogsTest, testing::ValuesIn(GetLanguageCodes()),
                         [](const auto& test) {
                           std::string name = test.param;
                           std::erase(name, '-');
                           return name;
                         });

}  // namespace
}  // namespace racer::app
