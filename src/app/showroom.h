#pragma once

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "app/stepped_game.h"

namespace racer::engine {
class SceneObject;
}

namespace racer::app {

// One look of a dialog: with a sample's content, or without any.
struct DialogView {
  std::string dialog;
  std::string state;         // the sample's name
  void (*open)() = nullptr;  // null: by its name

  std::string GetTitle() const { return state.empty() ? dialog : dialog + " " + state; }
};
// One for each sample, or for the dialog as it is; none when there is no such dialog.
std::vector<DialogView> FindDialogViews(const std::string& dialog);
std::vector<std::string> ListDialogs();

// The game at home with a sample player, in which dialogs are opened one after the other.
class Showroom : public SteppedGame {
 public:
  explicit Showroom(std::unique_ptr<engine::Host> host, const std::string& language = {});
  // With another player, and sound.
  Showroom(std::unique_ptr<engine::Host> host, const std::string& language,
           std::function<void(server::Player&)> welcome);

  // Opens it over the home, in place of all others, and lets it live so long without drawing.
  // Throws when it is not open then.
  engine::SceneObject& Show(const DialogView& view, double seconds);

 private:
  void Open(const DialogView& view);
  void HearServer(const std::string& dialog);

  void (*sample)() = nullptr;  // that was opened last
};

}  // namespace racer::app
