/*
 * Manages the object tree and the life of components. An object is active in the hierarchy if it
 * is in the scene and neither it nor an ancestor is switched off. Attach, SetActive and Retire
 * change these conditions and then call RefreshActivity, which marks the whole subtree before it
 * runs any hook. Component::Create and Start check the state themselves, so they do nothing on
 * dormant objects and can be called repeatedly. Create comes before Start, and Stop undoes Start.
 */
#include "engine/scene/scene_object.h"

#include <algorithm>
#include <unordered_map>

#include "engine/base/failure.h"
#include "engine/base/find_value.h"
#include "engine/scene/rect_transform.h"
#include "engine/scene/scene.h"

namespace racer::engine {
namespace {

// A static inside a function exists as soon as it is first used, so classes can register during
// static initialization in any order of source files.
std::vector<const ComponentType*>& RegisteredTypes() {
  static std::vector<const ComponentType*> types;
  return types;
}

// Breaks ties in FrameHooks: among components of equal order, the one added first runs first.
std::uint64_t NextSequence() {
  static std::uint64_t last = 0;
  return ++last;
}

}  // namespace

bool RegisterComponent(ComponentType& type, TypeGetter description) {
  type.description = &description();
  RegisteredTypes().push_back(&type);
  return true;
}

const ComponentType* ComponentType::Find(std::string_view name) {
  // Built once, at the first call. Classes registered after that are not found, so the first call
  // must wait until static initialization is over.
  static const auto named = [] {
    std::unordered_map<std::string_view, const ComponentType*> types;
    for (const ComponentType* type : RegisteredTypes())
      types.emplace(type->description->name, type);
    return types;
  }();
  return GetValue(named, name);
}

const std::vector<const ComponentType*>& ComponentType::All() { return RegisteredTypes(); }

Transform& Component::GetTransform() const { return *object->transform; }

RectTransform& Component::GetRect() const {
  if (!object->rect) throw MissingObject(object->name + " has no rectangle");
  return *object->rect;
}

const std::string& Component::GetName() const { return object->name; }

void Component::SetEnabled(bool value) {
  if (enabled == value) return;
  enabled = value;
  // Without an active object, only the flag changes; RefreshActivity starts the component later.
  if (!object || !object->isActiveInHierarchy) return;
  if (value) {
    Create();
    Start();
  } else {
    Stop();
  }
}

void Component::Create() {
  // Does not check enabled, so a disabled component on an active object still gets OnCreated.
  // isCreated is set before the hook, so that calls from within OnCreated cannot run it twice.
  if (isCreated || !IsAlive() || !object->isActiveInHierarchy) return;
  isCreated = true;
  Guard(componentType->type->name(), [this] { OnCreated(); });
}

void Component::Start() {
  if (isRunning || !enabled || !IsAlive() || !object->isActiveInHierarchy) return;
  // Set before OnEnabled runs, so that a component which disables itself there is stopped properly
  // and leaves the hook lists.
  isRunning = true;
  Scene::Instance().AddHooks(*this);
  Guard(componentType->type->name(), [this] { OnEnabled(); });
}

void Component::RunFirstFrame() {
  // Must come before hadFirstFrame is set, because RemoveHooks skips this list from then on. As
  // the flag is set before the hook, a hook that throws is not called again.
  Scene::Instance().firstFrame.Remove(*this);
  hadFirstFrame = true;
  OnFirstFrame();
}

void Component::Stop() {
  if (!isRunning) return;
  isRunning = false;
  Scene::Instance().RemoveHooks(*this);
  Guard(componentType->type->name(), [this] { OnDisabled(); });
}

void Component::Retire() {
  Stop();
  if (isCreated) Guard(componentType->type->name(), [this] { OnDestroyed(); });
  // Takes the component off the list, so that the destructor of its object does not delete it a
  // second time.
  std::erase(object->components, this);
  Object::Retire();
}

SceneObject::SceneObject(std::string name, bool isRect) : name(std::move(name)) {
  const ComponentType& type =
      isRect ? ComponentType::Of<RectTransform>() : ComponentType::Of<Transform>();
  // The transform is the first component of each object. SceneCopy relies on this when it copies
  // the other components from index 1.
  transform = static_cast<Transform*>(&AddComponent(type));
  if (isRect) rect = static_cast<RectTransform*>(transform);
}

SceneObject::~SceneObject() {
  for (Component* component : components) delete component;
  for (SceneObject* child : children) delete child;
}

SceneObject& SceneObject::CreateDormant(std::string name, bool isRect) {
  return *new SceneObject(std::move(name), isRect);
}

SceneObject& SceneObject::Create(std::string name, SceneObject* parent) {
  SceneObject& object = CreateDormant(std::move(name), false);
  object.Attach(parent, true);
  return object;
}

SceneObject& SceneObject::CreateRect(std::string name, SceneObject* parent) {
  SceneObject& object = CreateDormant(std::move(name), true);
  object.Attach(parent, true);
  return object;
}

Component& SceneObject::AddComponent(const ComponentType& type) {
  if (!type.make) throw std::logic_error(fmt::format("{} is abstract", type.type->name()));
  Component* component = type.make();
  // Hooks and the sorting in FrameHooks read these fields, so they are set before Create and
  // Start.
  component->object = this;
  component->componentType = &type;
  component->sequence = NextSequence();
  components.push_back(component);
  component->Create();
  component->Start();
  return *component;
}

void SceneObject::SetActive(bool value) {
  if (isActive == value) return;
  isActive = value;
  RefreshActivity();
}

void SceneObject::RefreshActivity() {
  const bool parentActive = isInScene && (!parent || parent->isActiveInHierarchy);
  if (isActiveInHierarchy == (isActive && parentActive)) return;
  // Refs become null when a hook destroys a component, so the loops below can skip it.
  std::vector<Ref<Component>> changed;
  MarkActivity(parentActive, changed);
  // Checks each component again, because the hook of another component may have destroyed or
  // deactivated it.
  if (isActiveInHierarchy) {
    // Creates all components before starting the first, so OnEnabled can use other components of
    // the subtree whose OnCreated has run.
    for (const Ref<Component>& component : changed) {
      if (component) component->Create();
    }
    for (const Ref<Component>& component : changed) {
      if (component) component->Start();
    }
  } else {
    for (const Ref<Component>& component : changed) {
      // An object that a hook has activated again in the meantime keeps its components running.
      if (component && !component->object->isActiveInHierarchy) component->Stop();
    }
  }
}

void SceneObject::MarkActivity(bool parentActive, std::vector<Ref<Component>>& changed) {
  const bool value = isActive && parentActive;
  // Stops at objects whose state stays the same. For example, a child that is itself switched off
  // remains inactive when its parent is activated, and so does all below it.
  if (isActiveInHierarchy == value) return;
  isActiveInHierarchy = value;
  if (!value) ++activity;
  changed.insert(changed.end(), components.begin(), components.end());
  for (SceneObject* child : children) child->MarkActivity(value, changed);
}

// Changes only the flags. RefreshActivity must follow to run the hooks.
void SceneObject::EnterScene(bool value) {
  isInScene = value;
  for (SceneObject* child : children) child->EnterScene(value);
}

// The object must not be in another list of children or roots; SetParent calls Detach first.
void SceneObject::Attach(SceneObject* newParent, bool inScene) {
  parent = newParent;
  if (parent) {
    parent->children.push_back(this);
  } else if (inScene) {
    Scene::Instance().roots.push_back(this);
  }
  // A parent decides alone: a child of a dormant object stays dormant, even if inScene is true.
  const bool entering = parent ? parent->isInScene : inScene;
  if (entering != isInScene) EnterScene(entering);
  if (rect) ++rectOrderVersion;
  transform->Invalidate();
  // Comes last, so that the hooks it runs find the new parent and an invalidated transform.
  RefreshActivity();
}

void SceneObject::Detach() {
  if (parent) {
    std::erase(parent->children, this);
  } else if (isInScene) {
    std::erase(Scene::Instance().roots, this);
  }
  // Leaves isInScene and the activity as they are. Moving between two active parents in the scene
  // therefore runs no hooks.
  parent = nullptr;
}

void SceneObject::SetParent(SceneObject* value, bool keepWorldPose) {
  // A dormant object without a parent passes this check even for null, since it still has to
  // become a root.
  if (value == parent && (value || isInScene)) return;
  if (value && value->IsDescendantOf(*this)) {
    throw std::logic_error(fmt::format("{} cannot be its own parent", name));
  }
  // The world pose depends on the old parent, so it is read before Detach.
  const Vector3 position = transform->GetPosition(), scale = transform->GetWorldScale();
  const Quaternion rotation = transform->GetRotation();
  Detach();
  Attach(value, true);
  if (!keepWorldPose) return;
  transform->SetPosition(position);
  transform->SetRotation(rotation);
  const Vector3 above = parent ? parent->transform->GetWorldScale() : Vector3(1);
  // Divides per axis: world scale 2 below a parent of scale 4 gives 0.5. A parent scale of 0 gives
  // 0 instead of a division by zero.
  transform->SetLocalScale({above.x != 0 ? scale.x / above.x : 0,
                            above.y != 0 ? scale.y / above.y : 0,
                            above.z != 0 ? scale.z / above.z : 0});
}

int SceneObject::GetSiblingIndex() const {
  const auto& siblings = parent ? parent->children : Scene::Instance().roots;
  return static_cast<int>(std::ranges::find(siblings, this) - siblings.begin());
}

void SceneObject::SetSiblingIndex(int index) {
  auto& siblings = parent ? parent->children : Scene::Instance().roots;
  const auto at = std::ranges::find(siblings, this);
  if (at == siblings.end()) return;
  siblings.erase(at);
  if (rect) ++rectOrderVersion;
  // The index counts among the other siblings, as the object has been erased. In A, B, C, moving A
  // to 5 clamps to 2 and gives B, C, A.
  siblings.insert(siblings.begin() + std::clamp(index, 0, static_cast<int>(siblings.size())), this);
}

bool SceneObject::IsDescendantOf(const SceneObject& ancestor) const {
  // Starts with the object itself, so SetParent also rejects an object as its own parent.
  for (const SceneObject* at = this; at; at = at->parent) {
    if (at == &ancestor) return true;
  }
  return false;
}

SceneObject* SceneObject::Find(std::string_view wanted) const {
  // Searches level by level, so the object nearest to this one wins. This object itself is not
  // compared.
  std::vector<const SceneObject*> level{this};
  for (std::size_t i = 0; i < level.size(); ++i) {
    for (SceneObject* child : level[i]->children) {
      if (child->name == wanted) return child;
      level.push_back(child);
    }
  }
  return nullptr;
}

SceneObject& SceneObject::Require(std::string_view wanted) const {
  if (SceneObject* found = Find(wanted)) return *found;
  ThrowMissing(wanted);
}

void SceneObject::ThrowMissing(std::string_view part) const {
  throw MissingObject(fmt::format("{} has no {}", name, part));
}

// Destroys the whole subtree. First removes it from the scene and runs the last hooks, while all
// parts still exist. After that, every Ref to a part is null.
void SceneObject::Retire() {
  if (isDismissed) return;
  // Set before any hook runs, so that destroying the object again from a hook has no effect.
  isDismissed = true;
  Detach();
  EnterScene(false);
  RefreshActivity();
  std::vector<SceneObject*> all{this};
  for (std::size_t i = 0; i < all.size(); ++i) {
    // Iterates over a copy, because OnDestroyed may destroy components and so change the list.
    for (Component* component : std::vector<Component*>(all[i]->components)) {
      // Stops components that are still running: a deactivation hook may have destroyed this object
      // before all its components were stopped.
      component->Stop();
      if (component->isCreated && component->IsAlive()) {
        Guard(component->componentType->type->name(), [component] { component->OnDestroyed(); });
      }
    }
    // Children are added after the hooks of their parent, so OnDestroyed runs from the top down.
    all.insert(all.end(), all[i]->children.begin(), all[i]->children.end());
  }
  // Lives end only after the last hook, so hooks can still reach the other parts through a Ref.
  for (SceneObject* object : all) {
    for (Component* component : object->components) component->EndLife();
    object->EndLife();
  }
  Object::Retire();
}

}  // namespace racer::engine
