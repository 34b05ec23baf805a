#pragma once

#include <memory>
#include <string_view>

namespace racer::engine {
class Camera;
}
namespace racer::core {

template <class Context>
class Dialog;

// Creates and destroys dialogs. The default pipeline instantiates the templates under Dialogs/.
// Tests can install another pipeline.
class IDialogPipeline {
 public:
  virtual ~IDialogPipeline() = default;
  // The camera that draws the dialogs; may be null.
  virtual engine::Camera* GetRenderCamera() const = 0;
  // Creates a dialog without showing it. Returns null if there is no dialog of that name.
  virtual Dialog<void>* LoadDialog(std::string_view name) = 0;
  // Prepares a dialog that is about to be shown.
  virtual void OpenDialog(Dialog<void>& dialog) = 0;
  // Destroys a dialog that has left the stack.
  virtual void CloseDialog(Dialog<void>& dialog) = 0;
};

struct DialogUtil {
  // Installs the pipeline and returns the previous one.
  static std::shared_ptr<IDialogPipeline> Startup(std::shared_ptr<IDialogPipeline> pipeline);
  static IDialogPipeline& GetPipeline();
};

}  // namespace racer::core
