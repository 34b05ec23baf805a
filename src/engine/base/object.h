#pragma once

#include <cstdint>
#include <functional>
#include <stdexcept>
#include <string_view>
#include <type_traits>

namespace racer::engine {

// Thrown when something destroyed or never set is used through a Ref.
class MissingObject : public std::runtime_error {
 public:
  using runtime_error::runtime_error;
};
// Throws it with the class, which it reads from the __PRETTY_FUNCTION__ of the caller. But where a
// text, a picture or the like was never set, the failure is only reported, and the caller goes on
// with one that nobody sees.
void* UseMissing(const char* function, bool wasThere);
// Who finds such a one by its class; null when there is none.
void SetStandIns(void* (*find)(std::string_view className));

// What remains of a tracked object for those who still remember it. Main thread only.
struct Life {
  class Tracked* target = nullptr;
  std::uint32_t references = 0;
};

// Base of everything whose end others must notice: scene objects, components, textures, managers.
// Remember it with a Ref, or as the receiver of a Delegate.
class Tracked {
 public:
  Tracked() : life(new Life{this, 1}) {}
  Tracked(const Tracked&) = delete;
  Tracked& operator=(const Tracked&) = delete;
  virtual ~Tracked() {
    EndLife();
    if (--life->references == 0) delete life;
  }

  bool IsAlive() const { return life->target != nullptr; }
  Life* GetLife() const { return life; }

 protected:
  // From now on every Ref to this tests false, though the memory is still there.
  void EndLife() { life->target = nullptr; }

 private:
  Life* life;
};

// Remembers a tracked object across frames without owning it: tests false as soon as the object is
// destroyed, and throws MissingObject when used then. T may also be an interface of the object.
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
  // The object, or nullptr when it is missing.
  T* Get() const { return *this ? pointer : nullptr; }
  T* operator->() const { return &**this; }
  T& operator*() const {
    return *this ? *pointer : *static_cast<T*>(UseMissing(__PRETTY_FUNCTION__, life));
  }
  // Equal when both remember the same object, dead or alive; two missing ones are equal too.
  friend bool operator==(const Ref& a, const Ref& b) { return a.life == b.life || (!a && !b); }
  friend bool operator==(const Ref& a, std::nullptr_t) { return !a; }
  friend bool operator==(const Ref& a, const T* b) { return a.Get() == b; }

 private:
  void Assign(T* object) {
    if (!object) return;
    if constexpr (std::is_base_of_v<Tracked, T>) {
      life = object->GetLife();
    } else {
      life = dynamic_cast<const Tracked&>(*object).GetLife();
    }
    pointer = object;
    ++life->references;
  }

  Life* life = nullptr;
  T* pointer = nullptr;
};

// Base of what a scene or a screen shows and holds: scene objects, components and assets. Its
// memory lives until the end of the frame in which it is destroyed.
class Object : public Tracked {
 public:
  Object();
  // Unique among the living, never 0.
  int GetInstanceId() const { return instanceId; }

 protected:
  friend void Destroy(Object* object);
  // Detaches the object from all that shows or finds it and hands its memory to the frame's end.
  virtual void Dismiss();

 private:
  int instanceId;
};

// Ends an object now: it leaves the scene, its hooks run, every Ref to it tests false. Nothing
// happens when it is missing or already destroyed, so a second call is harmless.
void Destroy(Object* object);
template <class T>
void Destroy(const Ref<T>& object) {
  if (object) Destroy(static_cast<Object*>(object.Get()));
}

// Frees what was destroyed in this frame; the loop calls it last.
void FreeDestroyedObjects();
// Registers an action that runs before each such freeing, for those whose code may still touch the
// destroyed.
bool BeforeFreeing(void (*action)());

}  // namespace racer::engine

template <class T>
struct std::hash<racer::engine::Ref<T>> {
  std::size_t operator()(const racer::engine::Ref<T>& ref) const {
    return std::hash<const void*>()(ref.Get());
  }
};
