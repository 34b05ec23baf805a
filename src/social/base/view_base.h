#pragma once

#include "engine/scene/scene_object.h"
#include "social/base/social_controller.h"

namespace racer::social {

// Base of the panels that others show and hide, as tabs do. It listens only while it is shown.
// Whoever shows it also activates its object.
class ViewBase : public engine::Component {
 public:
  // Prepares it before it is shown.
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
    // After a logout there is nobody left to listen to.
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
