#pragma once

#include "engine/physics/collider.h"

namespace racer::engine {

struct Contact {
  Collider& own;
  Collider& other;
  Vector3 point{0};   // in the world
  Vector3 normal{0};  // away from the other; zero for triggers

  // The other body's object; the collider's own when it is no part of a body.
  SceneObject& GetOtherObject() const;
};

// Reports touches to components that derive from it beside Component. They stand on the object of a
// collider or of its body; both sides are told. A collision needs a moving body; a trigger notices
// every other collider, also one that is moved by its transform and passes through it within one
// step. Stay follows in each further fixed step. Nothing is reported for what is destroyed or
// deactivated.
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
