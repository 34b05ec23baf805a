#include <gtest/gtest.h>

#include "app/logged_errors.h"
#include "app/screen_faults.h"
#include "app/showroom.h"
#include "core/dialog/samples.h"
#include "engine/base/failure.h"
#include "engine/data/localisation.h"

namespace racer::app {

void PrintTo(const DialogView& view, std::ostream* out) { *out << view.GetTitle(); }

namespace {

// Shows a dialog with one of its samples. To run some: ./app_tests --gtest_filter='*ShopDialog*'
class DialogsTest : public testing::TestWithParam<DialogView> {
 protected:
  LoggedErrors errors;
};

TEST_P(DialogsTest, HasNoFaultsInAnyLanguage) {
  const double entrance = core::GetOpeningTime(GetParam().dialog);
  Showroom room(engine::MakeNullHost());
  errors.Take();
  for (const engine::Language& language : engine::GetLanguages()) {
    SCOPED_TRACE(language.name);
    engine::Localisation::Instance().SetLanguage(language.code);
    engine::Guard("dialog", [&] {
      const auto look = [&] { return FindScreenFaults(room.Show(GetParam(), entrance)); };
      std::vector<std::string> faults = look();
      // Looks again, because on a busy machine, the server's first answer may arrive after the
      // dialog's opening animation.
      if (!faults.empty()) faults = look();
      for (const std::string& fault : faults) ADD_FAILURE() << fault;
    });
    for (const std::string& error : errors.Take()) ADD_FAILURE() << "logged: " << error;
  }
}

std::vector<DialogView> ListAllViews() {
  std::vector<DialogView> all = FindDialogViews("MainPanel");  // the lobby
  for (const std::string& dialog : ListDialogs()) {
    const std::vector<DialogView> views = FindDialogViews(dialog);
    all.insert(all.end(), views.begin(), views.end());
  }
  return all;
}

INSTANTIATE_TEST_SUITE_P(All, DialogsTest, testing::ValuesIn(ListAllViews()),
                         [](const auto& test) { return test.param.dialog + test.param.state; });

}  // namespace
}  // namespace racer::app
