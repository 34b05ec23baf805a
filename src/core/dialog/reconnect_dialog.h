#pragma once

#include "core/dialog/dialog.h"

namespace racer::engine {
class LocalisedText;
class Text;
}  // namespace racer::engine

namespace racer::core {

struct ReconnectDialogContext : DialogContext {
  std::string Title, Des, Button;
  std::function<void()> RefreshAction;
};

// Blocks the game after a failed start or login, until the player retries. While it is open,
// ShowDialog does nothing.
class ReconnectDialog : public Dialog<ReconnectDialogContext> {
 public:
  // Without a description the dialog shows the texts of its template.
  static void ShowDialog(std::function<void()> action, std::string des = {}, std::string title = {},
                         std::string button = {});

  void Show() override;
  bool Closable() const override { return false; }
  void RefreshClick();

 private:
  engine::Ref<engine::LocalisedText> title, buttonText;
  engine::Ref<engine::Text> desText;

  BOOST_DESCRIBE_CLASS(ReconnectDialog, (Dialog<ReconnectDialogContext>), (RefreshClick), (),
                       (title, desText, buttonText))
};

}  // namespace racer::core
