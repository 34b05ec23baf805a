#pragma once

#include "engine/scene/scene_object.h"
#include "social/base/social_controller.h"

namespace racer::social {

// Base class of panels that other components show and hide, such as tabs. Listens to events only
// while it is shown. The caller must also activate its object.
class ViewBase : public engine::Component {
 public:
  // Prepares the panel before it is shown.
  virtual void Init() {}
  void Show() {
    AddListener();
    ViewShowInternal();
  }
  void Hide() {
    RemoveListener();
    ViewHideInternal();
  }
  void AddListener() {
    if (!std::exchange(listenerAdded, true)) AddListenerInternal();
  }
  void RemoveListener() {
    // After a logout, the services to unsubscribe from no longer exist.
    if (std::exchange(listenerAdded, false) && core::Context::FindService<SocialController>()) {
      RemoveListenerInternal();
    }
  }
  void OnDestroyed() override { RemoveListener(); }

 protected:
  virtual void ViewShowInternal() {}
  virtual void ViewHideInternal() {}
  virtual void AddListenerInternal() {}
  virtual void RemoveListenerInternal() {}

 private:
  bool listenerAdded = false;

  BOOST_DESCRIBE_CLASS(ViewBase, (Component), (Show, Hide), (), ())
};

}  // namespace racer::social
