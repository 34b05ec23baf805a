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

// A dialog with the content of a sample, or without any.
struct DialogView {
  std::string dialog;
  std::string state;         // the sample's name
  void (*open)() = nullptr;  // null: opened by name

  std::string GetTitle() const { return state.empty() ? dialog : dialog + " " + state; }
};
// Returns a view for each sample, or one if there are no samples. Empty if there is no such dialog.
std::vector<DialogView> FindDialogViews(const std::string& dialog);
std::vector<std::string> ListDialogs();

// The game at home with a sample player, for opening one dialog after another.
class Showroom : public SteppedGame {
 public:
  explicit Showroom(std::unique_ptr<engine::Host> host, const std::string& language = {});
  // With another player, and with sound.
  Showroom(std::unique_ptr<engine::Host> host, const std::string& language,
           std::function<void(server::Player&)> welcome);

  // Closes all other dialogs, opens this one over the home and runs the game for that time without
  // drawing. Throws if the dialog is not open then.
  engine::SceneObject& Show(const DialogView& view, double seconds);

 private:
  void Open(const DialogView& view);
  void WaitForServer(const std::string& dialog);

  void (*sample)() = nullptr;  // opened last
};

}  // namespace racer::app
