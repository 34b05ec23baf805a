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

// A dialog, and the sample that fills it with content, if any.
struct DialogView {
  std::string dialog;
  std::string state;         // the sample's name
  void (*open)() = nullptr;  // opens the sample; null: the dialog is opened by name

  std::string GetTitle() const { return state.empty() ? dialog : dialog + " " + state; }
};
// Returns a view for each sample, or a single view if the dialog has no samples. Returns an empty
// list if there is no such dialog.
std::vector<DialogView> FindDialogViews(const std::string& dialog);
std::vector<std::string> ListDialogs();

// The game at home with a sample player, for opening one dialog after another.
class Showroom : public SteppedGame {
 public:
  explicit Showroom(std::unique_ptr<engine::Host> host, const std::string& language = {});
  // Leaves the sound on, and prepares new players with `welcome` instead of MakeSamplePlayer.
  Showroom(std::unique_ptr<engine::Host> host, const std::string& language,
           std::function<void(server::Player&)> welcome);

  // Closes all other dialogs, opens this dialog over the home and runs the game for `seconds`
  // without drawing. Throws if the dialog is not open afterwards.
  engine::SceneObject& Show(const DialogView& view, double seconds);

 private:
  void Open(const DialogView& view);
  void WaitForServer(const std::string& dialog);

  // The sample that was opened last. If the next sample is a different one, the player is changed
  // first.
  void (*sample)() = nullptr;
};

}  // namespace racer::app
