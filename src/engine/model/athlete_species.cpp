/*
 * Loads athlete species and skins from JSON and builds their meshes on demand. A species starts
 * from the shared rig and animation states in Common, puts its own joints and clips over them, and
 * gets its Full meshes at once. The other details are baked later, either immediately through
 * GetMesh or on a worker thread through HasMeshes, which reports false until they are there. A
 * skin refers to its species for the palette and the skeleton, and adds a palette texture,
 * materials and a few extra parts. Species and skins own the meshes and other objects made for
 * them and destroy them in their destructors.
 */
#include "engine/model/athlete_species.h"

#include "engine/base/failure.h"
#include "engine/base/find_value.h"
#include "engine/data/asset_files.h"
#include "engine/data/assets.h"
#include "engine/data/authored.h"
#include "engine/data/read_asset.h"
#include "engine/model/athlete_baker.h"
#include "engine/render/mesh_renderer.h"
#include "engine/task/worker.h"

namespace racer::engine {
namespace {

// `Folder` has to stay first, because the paths after it are built from it.
const std::string Folder = "art/athletes/", RigPath = Folder + "rig.json",
                  ClipsPath = Folder + "animations.json", SkinsPath = "skins.json";

// Throws if a joint comes before its parent.
std::vector<std::string> GetJointNames(const RigFile& rig) {
  std::vector<std::string> names;
  for (const RigFile::Joint& joint : rig.joints) {
    const bool isRoot = joint.parent.empty();
    // The name is added only after this test, so a joint cannot be its own parent either. Code
    // that walks the skeleton relies on this order to find a parent finished before its children.
    if (!isRoot && !std::ranges::count(names, joint.parent)) {
      throw UnknownName("no earlier joint has this name", joint.parent);
    }
    names.push_back(joint.name);
  }
  return names;
}

// Returns how many seconds it takes to blend into a state.
float GetMixTime(std::string_view state) {
  // Names must match exactly. A state in neither list takes 0.2 seconds.
  constexpr std::string_view Hits[] = {"Impact", "KnockOut", "FallA",    "JumpFall",
                                       "PunchB", "PunchC",   "HighFiveD"};
  constexpr std::string_view Runs[] = {"Run",   "Sprint",     "ExhaustedRun",
                                       "Skill", "SkillEnter", "SkillExit"};
  if (std::find(std::begin(Hits), std::end(Hits), state) != std::end(Hits)) return 0.05f;
  return std::find(std::begin(Runs), std::end(Runs), state) != std::end(Runs) ? 0.12f : 0.2f;
}

AnimationState MakeState(const std::string& name, const ClipFile& file,
                         const std::vector<std::string>& joints) {
  const bool keepsProgress = name == "Run" || name == "Sprint" || name == "ExhaustedRun";
  // The values follow the order of the fields in AnimationState. An empty `next` becomes the
  // default key, which CheckNext takes to mean that no state follows.
  return {name,
          name,
          MakeClip(file, joints, ClipStyle::Offsets),
          file.next.empty() ? StateKey() : StateKey(file.next),
          GetMixTime(name),
          keepsProgress};
}

// Needs the complete list, because a state may be followed by one that comes later in it.
void CheckNext(const std::vector<AnimationState>& states) {
  for (const AnimationState& state : states) {
    const auto isNext = [&](const AnimationState& other) { return other.key == state.next; };
    if (state.next != StateKey() && std::ranges::none_of(states, isNext)) {
      throw UnknownName("the next state does not exist", state.name);
    }
  }
}

// The rig and the animation states that all species share.
struct Common {
  RigFile rig;
  std::vector<std::string> joints;
  std::vector<AnimationState> states;

  static const Common& Get() {
    // The unary plus turns the lambda into a plain function pointer.
    static Authored<Common> common(+[] { return Common(); });
    return common.Get();
  }

 private:
  Common() : rig(ParseAsset<RigFile>(RigPath)) {
    // The joint names must be ready before the clips are read, since MakeState passes them on to
    // MakeClip.
    RunWithAssetErrors(RigPath, [&] { joints = GetJointNames(rig); });
    const auto clips = ParseAsset<std::map<std::string, ClipFile>>(ClipsPath);
    RunWithAssetErrors(ClipsPath, [&] {
      for (const auto& [name, clip] : clips) states.push_back(MakeState(name, clip, joints));
      CheckNext(states);
    });
  }
};

// The transparent comparison std::less<> allows a search by string_view without building a string.
const std::map<std::string, SkinFile, std::less<>>& GetSkins() {
  static Authored<std::map<std::string, SkinFile, std::less<>>> skins(+[] {
    std::map<std::string, SkinFile, std::less<>> read;
    ReadAsset(SkinsPath, read);
    return read;
  });
  return skins.Get();
}

std::string GetPath(std::string_view species) {
  return fmt::format("{}species/{}.json", Folder, species);
}

}  // namespace

class SpeciesLoader {
 public:
  static AthleteSpecies* Load(std::string_view name) {
    SpeciesFile file;
    // A name without a file gives null before anything is read, so asking for an unknown species
    // is not treated as an error.
    if (!FindAssetFile(GetPath(name)) || !ReadAsset(GetPath(name), file)) return nullptr;
    auto species = std::make_unique<AthleteSpecies>();
    // If filling fails, the unique_ptr deletes the half-filled species. Otherwise `release` hands
    // it to the caller.
    const bool isRead =
        Guard("athlete", [&] { RunWithAssetErrors(GetPath(name), [&] { Fill(file, *species); }); });
    return isRead ? species.release() : nullptr;
  }

  static void MakeMeshes(AthleteSpecies& species, AthleteDetail detail) {
    SetMeshes(species, detail, BakeAthlete(species.skeleton, *species.shapes, detail));
  }

  // Builds the meshes on a worker thread.
  static Task<> MakeMeshesLater(Ref<AthleteSpecies> species, AthleteDetail detail) {
    Task<std::array<MeshData, 3>> baking =
        OnWorker([skeleton = species->skeleton, shapes = species->shapes, detail] {
          return BakeAthlete(skeleton, *shapes, detail);
        });
    std::array<MeshData, 3> meshes = co_await baking;
    if (!species) co_return;
    // Cleared before the meshes are stored, so that HasMeshes can start a new task if they are
    // freed later.
    species->isMaking[static_cast<std::size_t>(detail)] = false;
    // GetMesh may have built the same detail in the meantime. The new data is dropped then,
    // because storing it would lose track of meshes that are in use.
    if (!species->GetMeshes(detail)[0]) SetMeshes(*species, detail, std::move(meshes));
  }

 private:
  // The order matters: dynamic bones and states need the finished skeleton, and PlaceJoints reads
  // the parts before they are moved out of `file`. Palette and parts are kept for the other
  // details and for skins.
  static void Fill(SpeciesFile& file, AthleteSpecies& species) {
    PlaceJoints(file, species);
    for (const auto& [joint, kind] : file.dynamicBones) AddDynamicBone(joint, kind, species);
    CollectStates(file, species);
    species.shapes = std::make_shared<SpeciesFile>(
        SpeciesFile{.palette = std::move(file.palette), .parts = std::move(file.parts)});
    MakeMeshes(species, AthleteDetail::Full);
  }

  static void PlaceJoints(const SpeciesFile& file, AthleteSpecies& species) {
    const Common& common = Common::Get();
    // Holds no values, so a joint that the species does not mention takes everything from the rig.
    // Position, rotation and scale are replaced one by one: a species that gives only a scale
    // keeps the position and rotation of the rig.
    const SpeciesFile::Rest asInRig;
    auto& [joints, bones] = species.skeleton;
    for (const RigFile::Joint& joint : common.rig.joints) {
      const auto* const own = FindValue(file.joints, joint.name);
      const SpeciesFile::Rest& rest = own ? *own : asInRig;
      // A root has an empty parent name, which is not found, and so gets the parent -1.
      const auto parent = std::ranges::find(common.joints, joint.parent);
      const bool isRoot = parent == common.joints.end();
      joints.push_back({joint.name,
                        isRoot ? -1 : static_cast<int>(parent - common.joints.begin()),
                        {rest.pos.value_or(joint.pos), FromEuler(rest.rot.value_or(joint.rot)),
                         rest.scale.value_or(joint.scale)}});
      // Only joints that carry a part of the species become bones, so the meshes do not list
      // joints that move nothing.
      const bool isBone = std::ranges::any_of(
          file.parts, [&](const auto& part) { return part.joint == joint.name; });
      if (isBone) bones.push_back(static_cast<int>(joints.size()) - 1);
    }
  }

  // Adds a dynamic bone: the joint `first` and the chain of joints below it that carry parts. If
  // the last joint has no child to measure its length, it is as long as the joint before it.
  static void AddDynamicBone(const std::string& first, const std::string& kind,
                             AthleteSpecies& species) {
    const auto& kinds = Common::Get().rig.dynamicBones;
    const auto* const look = FindValue(kinds, kind);
    if (!look) throw UnknownName("the rig has no dynamic bone", kind);
    AthleteSpecies::Swinging bone{{}, {}, look->outside, look->inside};
    const auto& [all, bones] = species.skeleton;
    auto joint = std::ranges::find_if(all, [&](const auto& j) { return j.name == first; });
    if (joint == all.end()) throw UnknownName("there is no joint", first);
    for (bool isSeen = true; isSeen;) {
      const int index = static_cast<int>(joint - all.begin());
      // The search can start at the joint itself, because children come after their parents. If
      // there are several children, the chain follows the first.
      const auto next =
          std::find_if(joint, all.end(), [&](const auto& j) { return j.parent == index; });
      bone.joints.push_back(index);
      // The position of the child relative to this joint is where the joint ends.
      bone.ends.push_back((next == all.end() ? joint : next)->pose.position);
      joint = next;
      // If Tail1 and Tail2 carry parts and their child Tail3 does not, the chain is Tail1 and
      // Tail2, and Tail3 only marks the end of Tail2.
      isSeen = next != all.end() && std::ranges::find(bones, next - all.begin()) != bones.end();
    }
    species.dynamicBones.push_back(std::move(bone));
  }

  static void CollectStates(const SpeciesFile& file, AthleteSpecies& species) {
    const Common& common = Common::Get();
    // Works on a copy, since the shared states serve the other species too. A clip of the species
    // replaces the shared state with the same key, and a new one is appended.
    std::vector<AnimationState> states = common.states;
    for (const auto& [name, clip] : file.animations) {
      AnimationState own = MakeState(name, clip, common.joints);
      const auto replaced =
          std::ranges::find_if(states, [&](const auto& state) { return state.key == own.key; });
      if (replaced == states.end()) {
        states.push_back(std::move(own));
      } else {
        *replaced = std::move(own);
      }
    }
    // Checked again, because the species may have brought in states with a `next` of their own.
    CheckNext(states);
    std::vector<AnimationSet::Joint> joints;
    for (const AthleteSpecies::Joint& joint : species.skeleton.joints) {
      joints.push_back({joint.name, joint.pose});
    }
    species.animations = new AnimationSet(std::move(joints), std::move(states));
  }

  static void SetMeshes(AthleteSpecies& species, AthleteDetail detail,
                        std::array<MeshData, 3> data) {
    // Makes room before the new meshes are created.
    if (detail == AthleteDetail::Fine) FreeUnusedFineMeshes(species);
    AthleteSpecies::Meshes& meshes = species.GetMeshes(detail);
    for (std::size_t i = 0; i < meshes.size(); ++i) meshes[i] = &Mesh::Create(std::move(data[i]));
  }

  // If too many species have fine meshes, frees those that are not shown. They take 1.2 MB for each
  // species.
  static void FreeUnusedFineMeshes(AthleteSpecies& next) {
    // A target, not a hard limit. If eight species are all shown, none is freed and the ninth is
    // added anyway. If one of them is not shown, it is freed and the count stays at eight.
    constexpr std::size_t Most = 8;
    static std::vector<Ref<AthleteSpecies>> owners;  // the oldest first
    // Drops species that have been destroyed since the last call.
    std::erase(owners, nullptr);
    for (std::size_t i = 0; owners.size() >= Most && i < owners.size();) {
      AthleteSpecies::Meshes& meshes = owners[i]->GetMeshes(AthleteDetail::Fine);
      if (IsShown(meshes[0])) {
        ++i;
        continue;
      }
      // The emptied entries tell GetMesh and HasMeshes to build the meshes again when they are
      // next wanted.
      for (Ref<Mesh>& mesh : meshes) Destroy(std::exchange(mesh, nullptr));
      // `i` stays the same, because the next owner has moved into this place.
      owners.erase(owners.begin() + static_cast<std::ptrdiff_t>(i));
    }
    owners.push_back(&next);
  }

  // Ignores inactive athletes, because pools keep many of them.
  static bool IsShown(const Ref<Mesh>& mesh) {
    return std::ranges::any_of(MeshRenderer::GetAll(), [&](const MeshRenderer* renderer) {
      return renderer->mesh == mesh;
    });
  }
};
RACER_ASSET(AthleteSpecies, &SpeciesLoader::Load);

AthleteSpecies::~AthleteSpecies() {
  Destroy(animations);
  for (const Meshes& form : meshes) {
    for (const auto& mesh : form) Destroy(mesh);
  }
}

bool AthleteSpecies::Exists(std::string_view name) {
  return FindAssetFile(GetPath(name)).has_value();
}

const std::map<std::string, Color>& AthleteSpecies::GetPalette() const { return shapes->palette; }

const Ref<Mesh>& AthleteSpecies::GetMesh(AthletePart part, AthleteDetail detail) {
  // A reference, so it shows the meshes that MakeMeshes stores in the next line. As the three are
  // made together, testing the first is enough.
  const Meshes& wanted = GetMeshes(detail);
  if (!wanted[0]) SpeciesLoader::MakeMeshes(*this, detail);
  return wanted[static_cast<std::size_t>(part)];
}

bool AthleteSpecies::HasMeshes(AthleteDetail detail) {
  if (GetMeshes(detail)[0]) return true;
  // Athletes ask in every frame, and several may share a species. The flag lets only the first
  // request start a task, until MakeMeshesLater clears it.
  if (!std::exchange(isMaking[static_cast<std::size_t>(detail)], true)) {
    StartTask(SpeciesLoader::MakeMeshesLater(this, detail));
  }
  return false;
}

class SkinLoader {
 public:
  static AthleteSkin* Load(std::string_view name) {
    const auto& skins = GetSkins();
    const auto* const found = FindValue(skins, name);
    // A name that is not in the skin file is taken as the name of a species, with nothing changed
    // or added. This is how an athlete gets its default look.
    const SkinFile file = found ? *found : SkinFile{std::string(name), {}, {}, {}, {}};
    const auto* species = FindAsset<AthleteSpecies>(file.Class);
    // A listed skin with an unknown species is an error in the file and is reported. For an
    // unlisted name the result is simply null.
    if (!species && found) {
      Guard("skin", [&] {
        RunWithAssetErrors(SkinsPath,
                           [&] { throw UnknownName("there is no athlete", file.Class); });
      });
    }
    if (!species) return nullptr;
    auto* skin = new AthleteSkin();
    skin->species = file.Class;
    skin->accessories = file.SkinFashionDict;
    // The palette comes before the materials, which use it as their texture.
    skin->palette = &MakePalette(*species, file);
    for (std::size_t i = 0; i < skin->materials.size(); ++i) {
      const bool isEye = static_cast<AthletePart>(i) == AthletePart::Eye;
      skin->materials[i] = &Material::Create(
          {.softness = 0.3f, .rim = 1, .highlight = isEye ? 0.5f : 0, .texture = skin->palette});
    }
    skin->mesh = MakeMesh(*species, file.parts);
    skin->back = MakeMesh(*species, file.back);
    return skin;
  }

 private:
  // Builds the parts that a skin adds. They are few, so they always have the highest detail.
  static Mesh* MakeMesh(const AthleteSpecies& species,
                        const std::vector<SpeciesFile::Part>& parts) {
    if (parts.empty()) return nullptr;
    SpeciesFile added{.palette = species.GetPalette(), .parts = parts};
    // Puts all added parts into the first mesh, so the other two stay empty and can be dropped.
    for (SpeciesFile::Part& part : added.parts) part.mesh = AthletePartNames[0];
    auto meshes = BakeAthlete(species.GetSkeleton(), added, AthleteDetail::Fine);
    return &Mesh::Create(std::move(meshes[0]));
  }

  static Texture& MakePalette(const AthleteSpecies& species, const SkinFile& file) {
    std::vector<std::byte> pixels;
    // Goes through the colors of the species, not those of the skin, so that the texels match the
    // coordinates in the shared meshes. A skin can recolor a name but not add one.
    for (const auto& [name, plain] : species.GetPalette()) {
      const auto* const own = FindValue(file.palette, name);
      const Color& color = own ? *own : plain;
      for (const float value : {color.r, color.g, color.b, 1.0f}) {
        // Expects values from 0 to 1, since larger ones do not fit into a byte. 0.5 becomes 128.
        pixels.push_back(static_cast<std::byte>(std::lround(value * 255)));
      }
    }
    return Texture::Create(static_cast<int>(species.GetPalette().size()), 1, PixelFormat::Rgba8,
                           pixels, TextureFilter::Nearest);
  }
};
RACER_ASSET(AthleteSkin, &SkinLoader::Load);

// A skin owns its materials, texture and extra meshes, but not the part meshes, which belong to
// the species.
AthleteSkin::~AthleteSkin() {
  for (const auto& material : materials) Destroy(material);
  Destroy(palette);
  Destroy(mesh);
  Destroy(back);
}

void ReadSharedAnimations() {
  // Asking for the shared data is enough to have it read now instead of with the first species.
  Guard("animations", [] { Common::Get(); });
}

}  // namespace racer::engine
