#include "net/words/name_check.h"

#include "core/dialog/tips_dialog.h"
#include "core/kits/string_kit.h"
#include "engine/data/localisation.h"
#include "net/words/sensitive_words.h"

namespace racer::net {

bool NameCheck::IsAllowed(std::string_view name, std::string_view lengthTerm) {
  const int length = core::StringKit::StrLength(name);
  if (length < MinLen || length > MaxLen) {
    core::TipsDialog::ShowDialog(engine::Localise(lengthTerm));
  } else if (SensitiveWords::HasSensitiveWords(name)) {
    core::TipsDialog::ShowDialog(engine::Localise("tip_text_illegal"));
  } else {
    return true;
  }
  return false;
}

}  // namespace racer::net
