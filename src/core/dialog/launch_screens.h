#pragma once

#include <functional>
#include <string>

#include "core/dialog/open.h"

// Screens of the launch that features open.
namespace racer::launch {

class LanguageDialog;  // chooses a language, for the game or for something else

// Languages are told by their codes, such as "zh-TW".
struct LanguageDialogContext : core::DialogContext {
  std::string LanguageCode;  // the one in use
  std::function<void(const std::string& code)> OnSelected;
};

}  // namespace racer::launch
