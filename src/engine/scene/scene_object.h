#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/base/class_name.h"
#include "engine/base/object.h"
#include "engine/scene/component_type.h"

namespace racer::engine {

class RectTransform;
class SceneObject;
class Transform;

// Base class of everything that is attached to scene objects. Only the scene calls the hooks. Frame
// hooks that a class does not override cost nothing, and inactive objects receive none. To run the
// frame hooks of a class before or after other classes, declare `static constexpr int
// executionOrder` below or above 0. Components with equal numbers run in the order of their
// creation.
class Component : public Object {
 public:
  SceneObject& GetObject() const { return *object; }
  Transform& GetTransform() const;
  RectTransform& GetRect() const;  // throws if the object has no rectangle
  const std::string& GetName() const;
  const ComponentType& GetType() const { return *componentType; }

  bool IsEnabled() const { return enabled; }
  void SetEnabled(bool value);
  // Whether it is enabled, and its object and all ancestors are active.
  bool IsActiveAndEnabled() const { return isRunning; }

  template <class T>
  T* GetComponent() const;
  template <class T>
  T& Require() const;
  template <class T>
  T* GetComponentInParent() const;
  template <class T>
  T* GetComponentInChildren() const;
  template <class T>
  std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const;

  // Called once, during creation if the object is active, otherwise at its first activation. By
  // then, all template fields are set and all components of the template exist.
  virtual void OnCreated() {}
  // Called each time the component starts or stops being active and enabled, even if an ancestor is
  // the cause.
  virtual void OnEnabled() {}
  virtual void OnDisabled() {}
  // Called once, before the first update. Components that are created or enabled during a frame
  // receive their first update in the next frame.
  virtual void OnFirstFrame() {}
  virtual void OnFixedUpdate() {}
  virtual void OnUpdate() {}
  virtual void OnLateUpdate() {}
  // Called when the component is destroyed, in whatever way, if OnCreated has run.
  virtual void OnDestroyed() {}

 protected:
  void Retire() override;

 private:
  friend class FrameHooks;
  friend class Scene;
  friend class SceneObject;
  friend class SceneCopy;

  void RunFirstFrame();
  void Create();
  void Start();
  void Stop();

  SceneObject* object = nullptr;
  const ComponentType* componentType = nullptr;
  bool enabled = true;
  bool isCreated = false;
  bool isRunning = false;
  bool hadFirstFrame = false;
  std::uint64_t sequence = 0;  // order of creation
  Component* counterpart = nullptr;

  BOOST_DESCRIBE_CLASS(Component, (), (), (), (enabled))
};

// A named node of the scene with a transform, components and children. Parents own their children,
// the scene owns the roots. An object outside the scene, such as a template, is dormant: never
// active and without hooks until it gets a parent in the scene.
class SceneObject final : public Object {
 public:
  // Creates an object below the parent, or at the root of the scene.
  static SceneObject& Create(std::string name, SceneObject* parent = nullptr);
  // Creates an object with a RectTransform, for the interface.
  static SceneObject& CreateRect(std::string name, SceneObject* parent = nullptr);
  // Creates an object outside the scene, for templates. The caller must destroy it.
  static SceneObject& CreateDormant(std::string name, bool isRect);
  ~SceneObject() override;

  const std::string& GetName() const { return name; }
  void SetName(std::string value) { name = std::move(value); }
  int GetLayer() const { return layer; }
  void SetLayer(int value) { layer = value; }
  const std::string& GetTag() const { return tag; }
  void SetTag(std::string value) { tag = std::move(value); }

  // The object's own flag. IsActiveInHierarchy also considers its ancestors.
  bool IsActive() const { return isActive; }
  bool IsActiveInHierarchy() const { return isActiveInHierarchy; }
  void SetActive(bool value);
  // Grows each time the object is deactivated, so that tasks that were started before notice it and
  // end.
  std::uint32_t GetDeactivationCount() const { return activity; }

  Transform& GetTransform() const { return *transform; }
  RectTransform* GetRect() const { return rect; }  // null outside the interface

  SceneObject* GetParent() const { return parent; }
  // Null makes the object a root of the scene. The object keeps its position, rotation and scale in
  // the world or, if `keepWorldPose` is false, relative to its parent.
  void SetParent(SceneObject* value, bool keepWorldPose = true);
  const std::vector<SceneObject*>& GetChildren() const { return children; }
  int GetSiblingIndex() const;
  void SetSiblingIndex(int index);  // clamped
  // Grows whenever an interface element gets a new parent or sibling index.
  static std::uint32_t GetRectOrderVersion() { return rectOrderVersion; }
  bool IsDescendantOf(const SceneObject& ancestor) const;  // true for itself, too
  // Returns the first descendant with that name, level by level, or null.
  SceneObject* Find(std::string_view name) const;
  // Persistent roots, and everything below them, are kept when another scene is loaded.
  bool IsPersistent() const { return isPersistent; }
  void SetIsPersistent(bool value) { isPersistent = value; }

  template <class T>
  T& AddComponent() {
    return static_cast<T&>(AddComponent(ComponentType::Of<T>()));
  }
  Component& AddComponent(const ComponentType& type);
  template <class T>
  T& GetOrAddComponent() {
    T* found = GetComponent<T>();
    return found ? *found : AddComponent<T>();
  }
  // Return the first match on this object, or all. T may be a component, a base class or an
  // interface.
  template <class T>
  T* GetComponent() const;
  template <class T>
  std::vector<T*> GetComponents() const;
  // Return a component, or the first descendant with that name. Throw MissingObject if there is
  // none.
  template <class T>
  T& Require() const;
  SceneObject& Require(std::string_view name) const;
  // Searches the object, then its ancestors.
  template <class T>
  T* GetComponentInParent() const;
  // Search the object and its descendants, parents first.
  template <class T>
  T* GetComponentInChildren(bool includeInactive = false) const;
  template <class T>
  std::vector<T*> GetComponentsInChildren(bool includeInactive = false) const;
  const std::vector<Component*>& GetAllComponents() const { return components; }

 private:
  friend class Component;
  friend class Scene;
  friend class SceneCopy;

  SceneObject(std::string name, bool isRect);
  void Retire() override;
  void Attach(SceneObject* newParent, bool inScene);
  void Detach();
  void RefreshActivity();
  void MarkActivity(bool parentActive, std::vector<Ref<Component>>& changed);
  void EnterScene(bool value);
  [[noreturn]] void ThrowMissing(std::string_view part) const;
  template <class T, class Visitor>
  bool VisitBelow(bool includeInactive, Visitor&& visitor) const;

  static inline std::uint32_t rectOrderVersion = 0;

  std::string name, tag;
  int layer = 0;
  bool isActive = true, isActiveInHierarchy = false;
  bool isInScene = false, isPersistent = false, isDismissed = false;
  std::uint32_t activity = 0;
  SceneObject* parent = nullptr;
  std::vector<SceneObject*> children;
  std::vector<Component*> components;  // the transform is the first
  Transform* transform = nullptr;
  RectTransform* rect = nullptr;
};

template <class T>
ComponentType& ComponentType::Of() {
  static ComponentType type = [] {
    ComponentType t;
    t.type = &typeid(T);
    if constexpr (!std::is_abstract_v<T>) t.make = []() -> Component* { return new T(); };
    const auto overridden = []<class Method>(Method) {
      return !std::is_same_v<Method, void (Component::*)()>;
    };
    t.hooks = (overridden(&T::OnFirstFrame) ? FirstFrame : 0) |
              (overridden(&T::OnFixedUpdate) ? Fixed : 0) |
              (overridden(&T::OnUpdate) ? Update : 0) | (overridden(&T::OnLateUpdate) ? Late : 0);
    if constexpr (requires { T::executionOrder; }) t.order = T::executionOrder;
    return t;
  }();
  return type;
}

template <class T>
T* SceneObject::GetComponent() const {
  for (Component* component : components) {
    if (T* typed = dynamic_cast<T*>(component)) return typed;
  }
  return nullptr;
}

template <class T>
T& SceneObject::Require() const {
  if (T* found = GetComponent<T>()) return *found;
  ThrowMissing(ClassName<T>());
}

template <class T>
std::vector<T*> SceneObject::GetComponents() const {
  std::vector<T*> found;
  for (Component* component : components) {
    if (T* typed = dynamic_cast<T*>(component)) found.push_back(typed);
  }
  return found;
}

template <class T>
T* SceneObject::GetComponentInParent() const {
  for (const SceneObject* at = this; at; at = at->parent) {
    if (T* found = at->GetComponent<T>()) return found;
  }
  return nullptr;
}

template <class T, class Visitor>
bool SceneObject::VisitBelow(bool includeInactive, Visitor&& visitor) const {
  for (Component* component : components) {
    T* typed = dynamic_cast<T*>(component);
    if (typed && visitor(typed)) return true;
  }
  for (const SceneObject* child : children) {
    if ((includeInactive || child->isActive) && child->VisitBelow<T>(includeInactive, visitor)) {
      return true;
    }
  }
  return false;
}

template <class T>
T* SceneObject::GetComponentInChildren(bool includeInactive) const {
  T* found = nullptr;
  VisitBelow<T>(includeInactive, [&](T* component) { return (found = component) != nullptr; });
  return found;
}

template <class T>
std::vector<T*> SceneObject::GetComponentsInChildren(bool includeInactive) const {
  std::vector<T*> found;
  VisitBelow<T>(includeInactive, [&](T* component) {
    found.push_back(component);
    return false;
  });
  return found;
}

template <class T>
T* Component::GetComponent() const {
  return object->GetComponent<T>();
}
template <class T>
T& Component::Require() const {
  return object->Require<T>();
}
template <class T>
T* Component::GetComponentInParent() const {
  return object->GetComponentInParent<T>();
}
template <class T>
T* Component::GetComponentInChildren() const {
  return object->GetComponentInChildren<T>();
}
template <class T>
std::vector<T*> Component::GetComponentsInChildren(bool includeInactive) const {
  return object->GetComponentsInChildren<T>(includeInactive);
}

}  // namespace racer::engine
