#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string_view>
#include <type_traits>

namespace racer::engine {

// Thrown when a Ref is used before it is set, or after its object was destroyed.
class MissingObject : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};
// Called when a Ref without an object is used. `function` is the caller's __PRETTY_FUNCTION__,
// which contains the class name. `wasThere` is false if the Ref was never set. Throws
// MissingObject. However, if a text, an image or the like was never set, only reports the failure
// and returns an invisible stand-in, so that the caller can go on.
void* HandleMissing(const char* function, bool wasThere);
// Sets the function that finds the stand-in for a class. It returns null if there is none.
void SetStandInFinder(void* (*find)(std::string_view className));

// Shared by a tracked object and everything that refers to it. Main thread only.
struct ControlBlock {
  class Tracked* target = nullptr;
  std::uint32_t references = 0;
};

// Base of everything that may be destroyed while other code refers to it: scene objects,
// components, textures, managers. Refer to it with a Ref or a Delegate, which notice the
// destruction.
class Tracked {
 public:
  Tracked() : life(new ControlBlock{this, 1}) {}
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;
  virtual ~Tracked() {
    EndLife();
    if (--life->references == 0) delete life;
  }

  bool IsAlive() const { return life->target != nullptr; }
  ControlBlock* GetControlBlock() const { return life; }

 protected:
  // Makes every Ref to this object null, although its memory still exists.
  void EndLife() { life->target = nullptr; }

 private:
  ControlBlock* life;
};

// A weak reference that can be kept across frames. It becomes null as soon as the object is
// destroyed, and throws MissingObject if used after that. T may be an interface that the object
// implements.
template <class T>
class Ref {
 public:
  Ref() = default;
  Ref(std::nullptr_t) {}
  Ref(T* object) { Assign(object); }
  template <class U>
  requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(U* object) {
    Assign(static_cast<T*>(object));
  }
  template <class U>
  requires(std::is_convertible_v<U*, T*> && !std::is_same_v<U, T>) Ref(const Ref<U>& other) {
    if (other) Assign(static_cast<T*>(other.Get()));
  }
  Ref(const Ref& other) : life(other.life), pointer(other.pointer) {
    if (life) ++life->references;
  }
  Ref(Ref&& other) noexcept
      : life(std::exchange(other.life, nullptr)), pointer(std::exchange(other.pointer, nullptr)) {}
  Ref& operator=(const Ref& other) { return *this = Ref(other); }
  Ref& operator=(Ref&& other) noexcept {
    Ref taken(std::move(other));
    std::swap(life, taken.life);
    std::swap(pointer, taken.pointer);
    return *this;
  }
  ~Ref() {
    if (life && --life->references == 0) delete life;
  }

  explicit operator bool() const { return life && life->target; }
  // The object, or nullptr if it is missing.
  T* Get() const { return *this ? pointer : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    return *this ? *pointer : *static_cast<T*>(HandleMissing(__PRETTY_FUNCTION__, life));
  }
  // Equal if both refer to the same object, even after its destruction, or if both are null.
  friend bool operator==(const Ref& a, const Ref& b) { return a.life == b.life || (!a && !b); }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  void Assign(T* object) {
    if (!object) return;
    if constexpr (std::is_base_of_v<Tracked, T>) {
      life = object->GetControlBlock();
    } else {
      life = dynamic_cast<const Tracked&>(*object).GetControlBlock();
    }
    pointer = object;
    ++life->references;
  }

  ControlBlock* life = nullptr;
  T* pointer = nullptr;
};

// Base of scene objects, components and assets. The memory is freed at the end of the frame in
// which the object is destroyed.
class Object : public Tracked {
 public:
  Object();
  // Unique among living objects; never 0.
  int GetInstanceId() const { return instanceId; }

 protected:
  friend void Destroy(Object* object);
  // Detaches the object from everything that shows or finds it, and queues its memory to be freed.
  virtual void Retire();

 private:
  int instanceId;
};

// Destroys an object now: it leaves the scene, its hooks run, and every Ref to it becomes null.
// Does nothing if `object` is null or already destroyed.
void Destroy(Object* object);
template <class T>
void Destroy(const Ref<T>& object) {
  if (object) Destroy(static_cast<Object*>(object.Get()));
}

// Frees the objects that were destroyed in this frame. Called at its end.
void FreeDestroyedObjects();
// Registers an action that runs before destroyed objects are freed. It must stop the tasks that may
// still use them.
bool RunBeforeFreeing(void (*action)());

}  // namespace racer::engine

template <class T>
struct std::hash<racer::engine::Ref<T>> {
  std::size_t operator()(const racer::engine::Ref<T>& ref) const {
    return std::hash<const void*>()(ref.Get());
  }
};
