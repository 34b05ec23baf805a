#pragma once

#include "engine/physics/collider.h"

namespace racer::engine {

struct Contact {
  Collider& own;
  Collider& other;
  Vector3 point{0};   // in world space
  Vector3 normal{0};  // away from `other`; zero for triggers

  // Returns the object of the other collider's body or, if it has no body, of the other collider.
  SceneObject& GetOtherObject() const;
};

// Base class, besides Component, for components that react to contacts. They must be on the object
// of a collider or of its body. Both sides are notified. A collision needs at least one body that
// is not kinematic. A trigger detects every other collider, even one whose transform moves it
// through the trigger in one step. The Stay functions are called in each further fixed step of a
// contact. If a collider is destroyed or deactivated, its contacts end without a call of the Exit
// functions.
class ContactListener {
 public:
  virtual ~ContactListener() = default;
  virtual void OnCollisionEnter(const Contact&) {}
  virtual void OnCollisionStay(const Contact&) {}
  virtual void OnCollisionExit(const Contact&) {}
  virtual void OnTriggerEnter(const Contact&) {}
  virtual void OnTriggerStay(const Contact&) {}
  virtual void OnTriggerExit(const Contact&) {}
};

}  // namespace racer::engine
