#include "engine/scene/copy.h"

#include "engine/base/log.h"
#include "engine/scene/rect_transform.h"

namespace racer::engine {

// Makes a dormant copy in two passes: first all objects and components, each original knowing its
// copy for the moment; then the fields, whose references are led to the copies.
class SceneCopy {
 public:
  static SceneObject& Make(const SceneObject& source) {
    SceneCopy copy;
    SceneObject& result = copy.MakeObject(source);
    for (Pair& pair : copy.pairs) copy.CopyFields(pair);
    for (Pair& pair : copy.pairs) pair.original->counterpart = nullptr;
    return result;
  }
  static void Attach(SceneObject& copy, SceneObject* parent) { copy.Attach(parent, true); }

 private:
  struct Pair {
    Component* original;
    Component* copy;
  };

  SceneObject& MakeObject(const SceneObject& source) {
    SceneObject& result = SceneObject::CreateDormant(source.name, source.rect != nullptr);
    result.tag = source.tag;
    result.layer = source.layer;
    result.isActive = source.isActive;
    Remember(*source.transform, *result.transform);
    for (std::size_t i = 1; i < source.components.size(); ++i) {
      Remember(*source.components[i], result.AddComponent(*source.components[i]->componentType));
    }
    for (const SceneObject* child : source.children) MakeObject(*child).Attach(&result, false);
    return result;
  }

  void Remember(Component& original, Component& copy) {
    original.counterpart = &copy;
    pairs.push_back({&original, &copy});
  }

  void CopyFields(Pair& pair) {
    const TypeDescription* type = pair.original->componentType->description;
    if (!type) return;
    for (const FieldDescription& field : type->fields) {
      CopyValue(field.type(), field.get(pair.copy), field.get(pair.original));
    }
  }

  void CopyValue(const TypeDescription& type, void* to, const void* from) {
    if (type.copy) type.copy(to, from);
    if (MayRefer(type)) Redirect(type, to);
  }

  // Leads references to originals on to their copies, also inside lists and records.
  void Redirect(const TypeDescription& type, void* value) {
    switch (type.kind) {
      case Kind::Reference: {
        Tracked* target = type.referred(value);
        if (auto* component = dynamic_cast<Component*>(target)) {
          if (component->counterpart) type.refer(value, component->counterpart);
        } else if (auto* object = dynamic_cast<SceneObject*>(target)) {
          Component* copy = object->transform->counterpart;
          if (copy) type.refer(value, &copy->GetObject());
        }
        break;
      }
      case Kind::List:
      case Kind::Map:
        type.visit(value, [&](const void*, const void* element) {
          Redirect(type.element(), const_cast<void*>(element));
        });
        break;
      case Kind::Record:
        for (const FieldDescription& field : type.fields) Redirect(field.type(), field.get(value));
        break;
      default:
        break;
    }
  }

  static bool MayRefer(const TypeDescription& type) {
    if (type.kind == Kind::List || type.kind == Kind::Map) return MayRefer(type.element());
    return type.kind == Kind::Reference || type.kind == Kind::Record;
  }

  std::vector<Pair> pairs;
};

SceneObject& InstantiateDormant(const SceneObject& source) { return SceneCopy::Make(source); }

SceneObject& Instantiate(const SceneObject& source, SceneObject* parent) {
  SceneObject& copy = SceneCopy::Make(source);
  copy.SetName(source.GetName() + "(Clone)");
  SceneCopy::Attach(copy, parent);
  return copy;
}

SceneObject& Instantiate(const SceneObject& source, Vector3 position, const Quaternion& rotation,
                         SceneObject* parent) {
  SceneObject& copy = SceneCopy::Make(source);
  copy.SetName(source.GetName() + "(Clone)");
  Transform& transform = copy.GetTransform();
  const Transform* above = parent ? &parent->GetTransform() : nullptr;
  transform.SetLocalPosition(above ? above->ToLocal(position) : position);
  transform.SetLocalRotation(above ? glm::inverse(above->GetRotation()) * rotation : rotation);
  SceneCopy::Attach(copy, parent);
  return copy;
}

}  // namespace racer::engine
