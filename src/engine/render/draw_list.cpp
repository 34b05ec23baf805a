/*
 * Collects the parts of drawables, sorts them by a 64-bit key and draws them with few state
 * changes. AddSurfaces and AddShadow fill the list; DrawSolid or DrawShadows then sorts it and
 * uploads the instance matrices. DrawSeeThrough relies on that work, so it must follow DrawSolid
 * with no items added in between. Equal rigid neighbors share one instanced call, while skinned
 * items are drawn singly. Items only point to drawables, meshes and surfaces, which must outlive
 * the drawing. The shaders are shared by all lists and compiled on first use.
 */
#include "engine/render/draw_list.h"

#include <GLES3/gl3.h>

#include <bit>

namespace racer::engine {
namespace {

const Surface& DefaultSurface() {
  static const Surface surface;
  return surface;
}

// The most significant part of the sort key.
enum Stage : std::uint64_t { Solid, SolidOverlay, SeeThrough };

// Whether a solid surface is partly transparent, for example while it fades out. Its front still
// hides the parts behind it.
bool IsFading(const Surface& surface) {
  return surface.blend == Blend::Solid && surface.color.a < 1;
}

// Orders by stage, skinning, surface, mesh, part and mirroring, so costly changes such as the
// shader are rarest and equal items become neighbors. Addresses and ids are shortened; a clash can
// only split batches, because CountInstances compares the real values.
std::uint64_t SolidKey(Stage stage, const Drawable& drawable, const Mesh& mesh,
                       const Surface& surface, std::uint32_t part) {
  const auto surfaceBits = (reinterpret_cast<std::uintptr_t>(&surface) >> 4) & 0x3ffffff;
  const auto meshBits = static_cast<std::uint64_t>(mesh.GetInstanceId()) & 0xffffff;
  return stage << 62 | std::uint64_t{drawable.bones != Drawable::Rigid} << 61 | surfaceBits << 33 |
         meshBits << 9 | (part & 0xff) << 1 | drawable.isMirrored;
}

// Sorts from far to near, then by part.
std::uint64_t SeeThroughKey(float distance, std::uint32_t part) {
  // The bits of non-negative floats grow with their value, so inverting them puts far items first:
  // 2.0 gives 0xbfffffff, less than 0xc07fffff for 1.0. Negative distances would break this order
  // and are raised to 0. `part` must fit into 16 bits.
  const std::uint64_t nearness = ~std::bit_cast<std::uint32_t>(std::max(distance, 0.0f));
  return std::uint64_t{SeeThrough} << 62 | (nearness & 0xffffffff) << 16 | part;
}

void UseBlend(const Surface& surface) {
  const bool isSolid = surface.blend == Blend::Solid;
  // See-through surfaces write no depth, so they do not hide what is drawn after them. Fading
  // solid ones do write it.
  glDepthMask(isSolid);
  if (isSolid && !IsFading(surface)) {
    glDisable(GL_BLEND);
    return;
  }
  glEnable(GL_BLEND);
  if (surface.blend == Blend::Additive) {
    // The alpha factors leave the target's alpha as it is.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE, GL_ZERO, GL_ONE);
  } else {
    // Alpha accumulates as coverage: 0.5 over 0.5 gives 0.5 + 0.5 * 0.5 = 0.75.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  }
}

// The compiled shaders. They are never freed: that would happen at the end of the process, when the
// graphics context is already gone.
const SurfaceShader* surfaceShaders[4] = {};
const Shader* depthShaders[2] = {};
bool hasCompiled = false;  // whether a shader was compiled since the last PrepareShader

const SurfaceShader& GetSurfaceShader(bool isSkinned, bool isHighQuality) {
  const SurfaceShader*& shader = surfaceShaders[isSkinned * 2 + isHighQuality];
  if (!shader) {
    shader = new SurfaceShader(isSkinned, isHighQuality);
    hasCompiled = true;
  }
  return *shader;
}
const Shader& GetDepthShader(bool isSkinned) {
  const Shader*& shader = depthShaders[isSkinned];
  if (!shader) {
    shader = MakeDepthShader(isSkinned).release();
    hasCompiled = true;
  }
  return *shader;
}

}  // namespace

void DrawList::PrepareShader(bool isHighQuality) {
  // Compiles at most one shader per call, and skips a call after any compilation, including one
  // caused by drawing. If nothing is compiled yet, calls 1, 3, 5 and 7 compile the four shaders of
  // one quality.
  if (std::exchange(hasCompiled, false)) return;
  for (const bool isSkinned : {false, true}) {
    if (!hasCompiled) GetSurfaceShader(isSkinned, isHighQuality);
    if (!hasCompiled) GetDepthShader(isSkinned);
  }
}

DrawList::DrawList() { glGenBuffers(1, &instanceBuffer); }
DrawList::~DrawList() { glDeleteBuffers(1, &instanceBuffer); }

void DrawList::AddSurfaces(const Drawable& drawable, const Mesh& mesh, float distance) {
  const std::size_t parts = mesh.GetPartCount();
  const auto& materials = drawable.materials;
  // Surplus materials draw the last part again as overlays: with 2 parts and 3 materials, the
  // third pass draws part 1 with material 2. If materials are fewer, the last one serves the
  // remaining parts. A mesh without parts must not enter the loop, as parts - 1 would wrap around.
  for (std::size_t i = 0; parts && i < std::max(parts, materials.size()); ++i) {
    const auto part = static_cast<std::uint32_t>(std::min(i, parts - 1));
    if (mesh.GetData().parts[part].empty()) continue;
    const Material* material =
        materials.empty() ? nullptr : materials[std::min(i, materials.size() - 1)].Get();
    const Surface& surface = material ? *material : DefaultSurface();
    const bool isSolid = surface.blend == Blend::Solid && surface.color.a >= 1;
    const Stage stage = i < parts ? Solid : SolidOverlay;
    // A fading solid surface is sorted by distance too, because blending needs what lies behind it
    // first. The key takes i rather than part, so that overlays at the same distance follow their
    // base.
    items.push_back({isSolid ? SolidKey(stage, drawable, mesh, surface, part)
                             : SeeThroughKey(distance, static_cast<std::uint32_t>(i)),
                     &drawable, &mesh, &surface, part});
  }
}

void DrawList::AddShadow(const Drawable& drawable) {
  const Mesh& mesh = drawable.mesh->coarse ? *drawable.mesh->coarse : *drawable.mesh;
  const std::size_t parts = mesh.GetPartCount();
  for (std::uint32_t part = 0; part < parts; ++part) {
    const auto& materials = drawable.materials;
    const Material* material =
        materials.empty() ? nullptr
                          : materials[std::min<std::size_t>(part, materials.size() - 1)].Get();
    // A fading object casts a full shadow until its alpha drops below 0.5, then none.
    if (material && (material->blend != Blend::Solid || material->color.a < 0.5f)) continue;
    if (mesh.GetData().parts[part].empty()) continue;
    // All shadow items share one surface, so different materials do not split batches.
    items.push_back({SolidKey(Solid, drawable, mesh, DefaultSurface(), part), &drawable, &mesh,
                     &DefaultSurface(), part});
  }
}

void DrawList::Describe(std::span<const MatrixRows> bones, Fingerprint& to) const {
  for (const Item& item : items) {
    // Uses instance ids, because a new object may have the address of a destroyed one.
    const Texture* const texture = item.surface->texture.Get();
    to.Add(item.mesh->GetInstanceId());
    to.Add(texture ? texture->GetInstanceId() : 0);
    to.Add(item.part);
    to.Add(*item.surface);
    to.Add(item.drawable->rows);
    if (item.drawable->bones == Drawable::Rigid) continue;
    const std::size_t joints = item.mesh->GetData().joints.size();
    // `bones` in a drawable is a byte offset: with matrices of 48 bytes, 768 means index 16. The
    // span must reach to the end of this mesh's joints.
    const auto own = bones.subspan(item.drawable->bones / sizeof(MatrixRows), joints);
    for (const MatrixRows& bone : own) to.Add(bone);
  }
}

void DrawList::Prepare() {
  // Sorting comes before the upload because DrawBatch uses an item's index as its instance index.
  // For the same reason, skinned items get a row as well.
  std::ranges::sort(items, [](const Item& a, const Item& b) { return a.key < b.key; });
  instances.clear();
  for (const Item& item : items) instances.push_back(item.drawable->rows);
  glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
  glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(instances.size() * sizeof(MatrixRows)),
               instances.data(), GL_STREAM_DRAW);
}

std::size_t DrawList::CountInstances(std::size_t first) const {
  const Item& model = items[first];
  // Each skinned item needs its own range of bones bound, so it cannot share a call.
  if (model.drawable->bones != Drawable::Rigid) return 1;
  std::size_t end = first + 1;
  // Only neighbors are merged, so see-through items keep their order from far to near. Mirrored
  // items are kept apart because they need another front face.
  while (end < items.size() && items[end].surface == model.surface &&
         items[end].part == model.part && items[end].mesh == model.mesh &&
         items[end].drawable->isMirrored == model.drawable->isMirrored) {
    ++end;
  }
  return end - first;
}

void DrawList::DrawBatch(std::size_t first, std::size_t count, std::uint32_t bonesBuffer) const {
  const Item& item = items[first];
  const VertexBuffer& buffer = item.mesh->GetBuffer();
  const auto& parts = item.mesh->GetData().parts;
  std::size_t firstIndex = 0;
  // The indices of the parts lie one after another: after parts with 300 and 60 indices, part 2
  // starts at 360.
  for (std::uint32_t part = 0; part < item.part; ++part) firstIndex += parts[part].size();
  // Mirroring reverses the winding of the triangles, so the front face is switched with it.
  glFrontFace(item.drawable->isMirrored ? GL_CCW : GL_CW);

  if (item.drawable->bones != Drawable::Rigid) {
    // Binds room for MaxJoints even if the mesh has fewer, so the buffer must extend that far
    // beyond the last offset. OpenGL also requires the offset to be a multiple of its uniform
    // buffer alignment.
    glBindBufferRange(GL_UNIFORM_BUFFER, SurfaceShader::Bones, bonesBuffer,
                      static_cast<GLintptr>(item.drawable->bones),
                      Mesh::MaxJoints * sizeof(MatrixRows));
    buffer.Draw(firstIndex, parts[item.part].size());
    return;
  }
  glBindVertexArray(buffer.GetArray());
  glBindBuffer(GL_ARRAY_BUFFER, instanceBuffer);
  for (std::uint32_t row = 0; row < 3; ++row) {
    const std::uint32_t input = SurfaceShader::FirstInstanceInput + row;
    // The draw call has no parameter for a first instance, so the pointers are moved to the
    // batch's first matrix instead. With 48-byte matrices, row 1 of item 10 starts at 10 * 48 + 16
    // = 496.
    const std::size_t offset = first * sizeof(MatrixRows) + row * sizeof(Vector4);
    glEnableVertexAttribArray(input);
    glVertexAttribDivisor(input, 1);
    glVertexAttribPointer(input, 4, GL_FLOAT, GL_FALSE, sizeof(MatrixRows),
                          reinterpret_cast<const void*>(offset));
  }
  buffer.DrawInstanced(firstIndex, parts[item.part].size(), static_cast<int>(count));
}

void DrawList::DrawSolid(std::uint32_t bonesBuffer, bool isHighQuality) {
  Prepare();
  const auto isSolid = [](const Item& item) { return item.key >> 62 != SeeThrough; };
  // The stage is in the top two bits, so after sorting all see-through items are at the end, and a
  // binary search finds the border.
  solidCount = std::ranges::partition_point(items, isSolid) - items.begin();
  DrawItems(0, solidCount, bonesBuffer, isHighQuality);
}

void DrawList::DrawSeeThrough(std::uint32_t bonesBuffer, bool isHighQuality) {
  DrawItems(solidCount, items.size(), bonesBuffer, isHighQuality);
}

void DrawList::DrawItems(std::size_t first, std::size_t end, std::uint32_t bonesBuffer,
                         bool isHighQuality) {
  const SurfaceShader* shader = nullptr;
  const Surface* surface = nullptr;
  for (std::size_t count = 0; first < end; first += count) {
    count = CountInstances(first);
    const Item& item = items[first];
    const SurfaceShader& needed =
        GetSurfaceShader(item.drawable->bones != Drawable::Rigid, isHighQuality);
    if (std::exchange(shader, &needed) != &needed) {
      shader->Use();
      // Uniforms belong to a shader program, so a new shader needs the surface set again even if
      // it is the same one.
      surface = nullptr;
    }
    if (std::exchange(surface, item.surface) != item.surface) {
      shader->SetSurface(*surface);
      UseBlend(*surface);
    }
    if (IsFading(*surface)) {
      // Writes the depth first, so that only the nearest surface shows.
      glColorMask(GL_FALSE, GL_FALSE, GL_FALSE, GL_FALSE);
      DrawBatch(first, count, bonesBuffer);
      glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
    }
    DrawBatch(first, count, bonesBuffer);
  }
}

// Sets neither surfaces nor blending or depth writes, so the caller must have prepared that state.
void DrawList::DrawShadows(std::uint32_t bonesBuffer) {
  Prepare();
  const Shader* shader = nullptr;
  for (std::size_t first = 0, count = 0; first < items.size(); first += count) {
    count = CountInstances(first);
    const Shader& needed = GetDepthShader(items[first].drawable->bones != Drawable::Rigid);
    if (std::exchange(shader, &needed) != &needed) shader->Use();
    DrawBatch(first, count, bonesBuffer);
  }
}

}  // namespace racer::engine
