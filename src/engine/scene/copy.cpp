#include "engine/scene/copy.h"

#include "engine/data/template_event.h"
#include "engine/scene/rect_transform.h"

namespace racer::engine {

namespace {

// Whether values of the type can contain references to objects, which a copy must redirect.
bool MayRefer(const TypeDescription& type, std::vector<const TypeDescription*>& above) {
  if (type.kind == Kind::Reference || type.kind == Kind::Event) return true;
  if (std::ranges::find(above, &type) != above.end()) return false;
  above.push_back(&type);
  bool result = false;
  if (type.kind == Kind::List || type.kind == Kind::Map) result = MayRefer(type.element(), above);
  if (type.kind == Kind::Record) {
    result = std::ranges::any_of(type.fields,
                                 [&](const auto& field) { return MayRefer(field.type(), above); });
  }
  above.pop_back();
  return result;
}

// A field to copy, worked out once for each component class.
struct FieldCopy {
  const FieldDescription* field;
  const TypeDescription* type;
  bool mayRefer;
};

const std::vector<FieldCopy>& GetFieldCopies(const ComponentType& type) {
  static std::unordered_map<const ComponentType*, std::vector<FieldCopy>> plans;
  const auto [found, isNew] = plans.try_emplace(&type);
  if (isNew && type.description) {
    for (const FieldDescription& field : type.description->fields) {
      std::vector<const TypeDescription*> above;
      found->second.push_back({&field, &field.type(), MayRefer(field.type(), above)});
    }
  }
  return found->second;
}

}  // namespace

// Makes a dormant copy in two passes. The first creates all objects and components, and stores each
// copy in the `counterpart` of its original. The second copies the fields and redirects their
// references to the copies.
class SceneCopy {
 public:
  static SceneObject& Make(const SceneObject& source) {
    SceneCopy copy;
    SceneObject& result = copy.MakeObject(source);
    for (Pair& pair : copy.pairs) CopyFields(pair);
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

  static void CopyFields(Pair& pair) {
    // The getters need the address of the whole object. It may differ from the address of the
    // Component, which need not be the first base class.
    void* from = dynamic_cast<void*>(pair.original);
    void* to = dynamic_cast<void*>(pair.copy);
    for (const FieldCopy& copy : GetFieldCopies(*pair.original->componentType)) {
      void* value = copy.field->get(to);
      if (copy.type->copy) copy.type->copy(value, copy.field->get(from));
      if (copy.mayRefer) Redirect(*copy.type, value);
    }
  }

  // Returns null if the object or component was not copied.
  static Object* FindCopy(Tracked* original) {
    if (auto* component = dynamic_cast<Component*>(original)) return component->counterpart;
    auto* object = dynamic_cast<SceneObject*>(original);
    Component* copy = object ? object->transform->counterpart : nullptr;
    return copy ? &copy->GetObject() : nullptr;
  }

  // Redirects references from originals to their copies, including those in lists, records and
  // calls.
  static void Redirect(const TypeDescription& type, void* value) {
    switch (type.kind) {
      case Kind::Reference:
        if (Object* copy = FindCopy(type.referred(value))) type.refer(value, copy);
        break;
      case Kind::Event:
        for (TemplateCall& call : *type.calls(value)) Redirect(call);
        break;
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

  static void Redirect(TemplateCall& call) {
    if (call.target && call.target->counterpart) call.target = call.target->counterpart;
    for (TemplateCall::Argument& argument : call.arguments) {
      if (Object* copy = FindCopy(argument.object.Get())) argument.object = copy;
    }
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
