/*
 * Gathers the meshes of many graphics in one vertex list, to draw them in few calls. Add appends
 * vertices to the last run, or opens a new run when the shader could not hold the textures and
 * masks; Replace overwrites a slice that keeps its size. Both mark the touched pieces of the list
 * as changed, and Draw uploads these before it goes through the runs. Vertices name textures and
 * masks by their place in the run, so a run must contain them before Write is called.
 */
#include "engine/ui/graphic_batch.h"

#include <GLES3/gl3.h>

#include "engine/ui/graphic_shader.h"

namespace racer::engine {
namespace {

// The last two inputs read four bytes each, starting at kind and at greyscale, so the byte fields
// that follow these in GraphicVertex must stay next to them.
const std::array<VertexInput, 6> inputs = {{
    {3, VertexInput::Type::Float, offsetof(GraphicVertex, position)},
    {2, VertexInput::Type::Float, offsetof(GraphicVertex, coordinate)},
    {4, VertexInput::Type::Float, offsetof(GraphicVertex, shape)},
    {4, VertexInput::Type::UnsignedByteNormalized, offsetof(GraphicVertex, color)},
    {4, VertexInput::Type::UnsignedByte, offsetof(GraphicVertex, kind)},
    {4, VertexInput::Type::UnsignedByteNormalized, offsetof(GraphicVertex, greyscale)},
}};

// Must be a multiple of 4, so that no quad is split between two buffers.
constexpr std::size_t PieceSize = 4096;  // vertices

template <class T, class U>
int IndexOf(const std::vector<T>& list, const U& wanted) {
  const auto found = std::ranges::find(list, wanted);
  return found == list.end() ? -1 : static_cast<int>(found - list.begin());
}

std::uint8_t ToByte(float value) {
  // Rounds to the nearest step: 0.5 gives 128.
  return static_cast<std::uint8_t>(std::clamp(value * 255 + 0.5f, 0.0f, 255.0f));
}

// Indices that draw quads as triangles.
std::span<const std::uint32_t> QuadIndices(std::size_t quads) {
  // Shared by all calls and extended when more quads are needed, so a returned span is valid until
  // a call asks for more. Quad 1 adds 4, 5, 6, 4, 6, 7.
  static std::vector<std::uint32_t> indices;
  for (auto quad = static_cast<std::uint32_t>(indices.size() / 6); quad < quads; ++quad) {
    for (const std::uint32_t corner : {0, 1, 2, 0, 2, 3}) indices.push_back(quad * 4 + corner);
  }
  return std::span(indices).first(quads * 6);
}

}  // namespace

GraphicBatch::GraphicBatch() = default;
GraphicBatch::~GraphicBatch() = default;

void GraphicBatch::Clear() {
  vertices.clear();
  for (Run& run : runs) {
    run.textures.clear();
    run.masks.clear();
    // Keeps the emptied lists with their memory for the next assembly.
    spareRuns.push_back(std::move(run));
  }
  runs.clear();
  isUploaded = false;
}

bool GraphicBatch::Fits(const Run& run, const GraphicMesh& mesh, int mask,
                        std::span<const Mask> masks) const {
  std::size_t textureCount = run.textures.size(), maskCount = run.masks.size();
  for (const auto& texture : mesh.GetTextures()) textureCount += IndexOf(run.textures, texture) < 0;
  // AddMask enters parents first, so the ancestors of a mask in the run are there too and the walk
  // can stop at the first known one.
  for (; mask >= 0 && IndexOf(run.masks, mask) < 0; mask = masks[mask].parent) ++maskCount;
  return textureCount <= GraphicShader::MaxTextures && maskCount <= GraphicShader::MaxMasks;
}

void GraphicBatch::AddMask(Run& run, int mask, std::span<const Mask> masks) {
  if (mask < 0 || IndexOf(run.masks, mask) >= 0) return;
  AddMask(run, masks[mask].parent, masks);
  // A chain that is too long for the shader loses its innermost masks.
  if (run.masks.size() < GraphicShader::MaxMasks) run.masks.push_back(mask);
}

GraphicBatch::Slice GraphicBatch::Add(const GraphicMesh& mesh, const Placing& placing,
                                      std::span<const Mask> masks) {
  if (runs.empty() || !Fits(runs.back(), mesh, placing.mask, masks)) {
    if (spareRuns.empty()) spareRuns.emplace_back();
    runs.push_back(std::move(spareRuns.back()));
    spareRuns.pop_back();
    runs.back().firstVertex = vertices.size();
  }
  Run& run = runs.back();
  for (const auto& texture : mesh.GetTextures()) {
    if (IndexOf(run.textures, texture) < 0) run.textures.push_back(texture);
  }
  AddMask(run, placing.mask, masks);
  const Slice slice{vertices.size(), mesh.GetVertices().size(), runs.size() - 1};
  vertices.resize(slice.first + slice.count);
  // The address is taken after the resize, which may move the list.
  Write(vertices.data() + slice.first, mesh, placing, run);
  MarkChanged(slice.first, slice.count);
  return slice;
}

bool GraphicBatch::Replace(const Slice& slice, const GraphicMesh& mesh, const Placing& placing) {
  // The checks come before the write, so a refused mesh leaves the batch as it was.
  if (mesh.GetVertices().size() != slice.count) return false;
  const Run& run = runs[slice.run];
  for (const auto& texture : mesh.GetTextures()) {
    if (IndexOf(run.textures, texture) < 0) return false;
  }
  Write(vertices.data() + slice.first, mesh, placing, run);
  MarkChanged(slice.first, slice.count);
  return true;
}

void GraphicBatch::MarkChanged(std::size_t first, std::size_t count) {
  // Without this, an empty slice at 0 would wrap around below zero in the next line.
  if (count == 0) return;
  // A slice can touch several pieces: 200 vertices from 4000 on end at 4199 and mark pieces 0 and
  // 1.
  const std::size_t last = (first + count - 1) / PieceSize;
  if (last >= pieces.size()) pieces.resize(last + 1);
  for (std::size_t i = first / PieceSize; i <= last; ++i) pieces[i].isUploaded = false;
  isUploaded = false;
}

void GraphicBatch::Write(GraphicVertex* to, const GraphicMesh& mesh, const Placing& placing,
                         const Run& run) {
  // Translates the mesh's own texture numbers into places in the run.
  std::array<std::uint8_t, 256> slots{};
  const auto& textures = mesh.GetTextures();
  for (std::size_t i = 0; i < std::min(textures.size(), slots.size()); ++i) {
    slots[i] = static_cast<std::uint8_t>(IndexOf(run.textures, textures[i]));
  }
  const Vector3 x(placing.matrix[0]), y(placing.matrix[1]), z(placing.matrix[2]),
      origin(placing.matrix[3]);
  // Stores tints above 1 as a color and a `gain`, because a byte holds at most 1.
  const float brightest = std::max({placing.tint.r, placing.tint.g, placing.tint.b, 1.0f});
  // A tint of 2, 1, 0.5 is stored as 255, 128, 64 with a gain of 64. The gain reaches its limit
  // when the brightest channel is about 5.
  const auto gain = static_cast<std::uint8_t>(std::min((brightest - 1) * 64 + 0.5f, 255.0f));
  const std::array<std::uint32_t, 4> tint = {
      ToByte(placing.tint.r / brightest), ToByte(placing.tint.g / brightest),
      ToByte(placing.tint.b / brightest), ToByte(placing.tint.a)};
  const bool isTinted = tint != std::array<std::uint32_t, 4>{255, 255, 255, 255};
  // Zero stands for no mask, so places in the run are counted from 1.
  const auto mask = static_cast<std::uint8_t>(IndexOf(run.masks, placing.mask) + 1);
  const std::uint8_t greyscale = ToByte(placing.greyscale), whiteness = ToByte(placing.whiteness);
  // Works on a copy, because the mesh must stay in local units for the next time the graphic
  // moves.
  for (GraphicVertex vertex : mesh.GetVertices()) {
    vertex.position =
        x * vertex.position.x + y * vertex.position.y + z * vertex.position.z + origin;
    for (std::size_t i = 0; isTinted && i < 4; ++i) {
      // Adding 127 rounds the quotient to the nearest whole number.
      vertex.color[i] = static_cast<std::uint8_t>((vertex.color[i] * tint[i] + 127) / 255);
    }
    if (vertex.kind <= GraphicKind::Glyph) vertex.texture = slots[vertex.texture];
    vertex.mask = mask;
    vertex.gain = gain;
    vertex.greyscale = greyscale;
    vertex.whiteness = whiteness;
    // Vertices that the mesh itself made additive stay so without this flag.
    if (placing.isAdditive) vertex.additive = 255;
    *to++ = vertex;
  }
}

bool GraphicBatch::HasLostTexture() const {
  return std::ranges::any_of(runs, [](const Run& run) {
    return std::ranges::any_of(run.textures, [](const Ref<Texture>& texture) { return !texture; });
  });
}

void GraphicBatch::Upload() {
  if (std::exchange(isUploaded, true)) return;
  for (std::size_t first = 0; first < vertices.size(); first += PieceSize) {
    Piece& piece = pieces[first / PieceSize];
    // Pieces that no slice has touched since the last upload keep the content of their buffer.
    if (std::exchange(piece.isUploaded, true)) continue;
    if (!piece.buffer) piece.buffer = std::make_unique<VertexBuffer>(inputs, sizeof(GraphicVertex));
    const std::size_t count = std::min(PieceSize, vertices.size() - first);
    piece.buffer->Fill(std::as_bytes(std::span(vertices).subspan(first, count)),
                       QuadIndices(count / 4), false);
  }
  if (GraphicShader::DrawsKindsSeparately()) FindKindRuns();
}

// Splits the list where IsAlike sees a difference, looking at the first vertex of each quad. The
// borders of runs are ignored here; DrawKindRuns cuts the stretches there.
void GraphicBatch::FindKindRuns() {
  kindRuns.clear();
  for (std::size_t i = 0; i < vertices.size(); i += 4) {
    const GraphicVertex& vertex = vertices[i];
    const bool hasTexture = vertex.kind <= GraphicKind::Glyph;
    const KindRun stretch{i, vertex.kind, hasTexture ? vertex.texture : std::uint8_t{0},
                          vertex.mask > 0};
    if (kindRuns.empty() || !stretch.IsAlike(kindRuns.back())) kindRuns.push_back(stretch);
  }
}

void GraphicBatch::DrawVertices(std::size_t first, std::size_t end) const {
  while (first < end) {
    const std::size_t piece = first / PieceSize, begin = piece * PieceSize;
    const std::size_t stop = std::min(end, begin + PieceSize);
    // Four vertices take six indices. From 4000 to 4200, piece 0 draws 144 indices from 6000 on,
    // then piece 1 draws 156 from 0 on.
    pieces[piece].buffer->Draw((first - begin) / 4 * 6, (stop - first) / 4 * 6);
    first = stop;
  }
}

void GraphicBatch::DrawKindRuns(std::size_t first, std::size_t end, const Matrix4& canvasToClip,
                                std::span<const Matrix4> masks) const {
  auto stretch =
      std::upper_bound(kindRuns.begin(), kindRuns.end(), first,
                       [](std::size_t vertex, const KindRun& s) { return vertex < s.firstVertex; });
  // The search finds the stretch after the one that contains the first vertex, hence the step
  // back. It is possible because the first stretch starts at vertex 0.
  for (--stretch; stretch != kindRuns.end() && stretch->firstVertex < end; ++stretch) {
    const GraphicShader& shader = GraphicShader::ForOne(stretch->kind, stretch->isMasked);
    shader.Use(canvasToClip, masks);
    shader.UseTexture(stretch->texture);
    const auto next = std::next(stretch);
    DrawVertices(std::max(stretch->firstVertex, first),
                 next == kindRuns.end() ? end : std::min(next->firstVertex, end));
  }
}

void GraphicBatch::Draw(const Matrix4& canvasToClip, std::span<const Mask> masks) {
  if (vertices.empty()) return;
  Upload();
  // Expects colors that are already multiplied by their alpha. A color with alpha 0 is added to
  // the background, and one with alpha 1 replaces it.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  std::array<Matrix4, GraphicShader::MaxMasks> forms;
  for (std::size_t i = 0; i < runs.size(); ++i) {
    const Run& run = runs[i];
    for (std::size_t t = 0; t < run.textures.size(); ++t) {
      glActiveTexture(GL_TEXTURE0 + static_cast<GLenum>(t));
      glBindTexture(GL_TEXTURE_2D, run.textures[t] ? run.textures[t]->GetHandle() : 0);
    }
    for (std::size_t m = 0; m < run.masks.size(); ++m) {
      // The run holds indices into the list that was given to Add, so this list must have the same
      // order.
      const Mask& mask = masks[run.masks[m]];
      // Names the parent by the same count from 1 as the vertices, with 0 for none. Vertices hold
      // no mask geometry, so a moving mask alone needs no new upload.
      forms[m] =
          Matrix4(Vector4(mask.rowX, mask.half.x), Vector4(mask.rowY, mask.half.y),
                  Vector4(mask.radius, IndexOf(run.masks, mask.parent) + 1, 0, 0), Vector4(0));
    }
    const std::span usedForms = std::span(forms).first(run.masks.size());
    // A run ends where the next one starts, and the last one at the end of the list.
    const std::size_t end = i + 1 < runs.size() ? runs[i + 1].firstVertex : vertices.size();
    if (GraphicShader::DrawsKindsSeparately()) {
      DrawKindRuns(run.firstVertex, end, canvasToClip, usedForms);
    } else {
      GraphicShader::ForAll().Use(canvasToClip, usedForms);
      DrawVertices(run.firstVertex, end);
    }
  }
}

}  // namespace racer::engine
