#pragma once

#include <functional>
#include <string>

#include "core/dialog/open.h"

// Screens in src/launch that other features can open.
namespace racer::launch {

class LanguageDialog;  // chooses the language of the game or, for example, of a clan

// Languages are identified by codes such as "zh-TW".
struct LanguageDialogContext : core::DialogContext {
  std::string LanguageCode;  // the code of the current language
  std::function<void(const std::string& code)> OnSelected;
};

}  // namespace racer::launch
