#pragma once

#include <memory>
#include <string_view>

namespace racer::engine {
class Camera;
}
namespace racer::core {

template <class Context>
class Dialog;

// Brings dialogs into the picture and out of it. The game's own copies the templates under Dialogs/
// and destroys them again; a test can install another one.
class IDialogPipeline {
 public:
  virtual ~IDialogPipeline() = default;
  // Draws the dialogs; may be null.
  virtual engine::Camera* GetRenderCamera() const = 0;
  // A new one, which nobody sees yet; null when there is none of that name.
  virtual Dialog<void>* LoadDialog(std::string_view name) = 0;
  // It is about to show.
  virtual void OpenDialog(Dialog<void>& dialog) = 0;
  // It has left the stack.
  virtual void CloseDialog(Dialog<void>& dialog) = 0;
};

struct DialogUtil {
  // From now on dialogs come through this one. Returns the earlier one.
  static std::shared_ptr<IDialogPipeline> Startup(std::shared_ptr<IDialogPipeline> pipeline);
  static IDialogPipeline& GetPipeline();
};

}  // namespace racer::core
