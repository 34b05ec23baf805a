#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/ui/graphic_mesh.h"

namespace racer::engine {

class VertexBuffer;

// Many graphics in one buffer on the card. As long as the textures and masks of neighbours fit
// together they share a run, which is one draw call.
class GraphicBatch {
 public:
  // How a mesh is put in: where it stands on the canvas and what is laid over its own colours.
  struct Placing {
    Matrix4 matrix{1};
    Color tint;
    float greyscale = 0, whiteness = 0;
    bool isAdditive = false;
    int mask = -1;  // index into `masks`
  };
  // Where a mesh stands in the buffer.
  struct Slice {
    std::size_t first = 0, count = 0, run = 0;
  };
  // Cuts off what lies outside a rounded rectangle; `parent` cuts too, -1 ends the chain.
  struct Mask {
    int parent = -1;
    Vector3 rowX{1, 0, 0}, rowY{0, 1, 0};  // from the canvas to the middle of the rectangle
    Vector2 half{0};
    float radius = 0;
  };

  GraphicBatch();
  ~GraphicBatch();

  void Clear();
  Slice Add(const GraphicMesh& mesh, const Placing& placing, std::span<const Mask> masks);
  // Writes a changed mesh over its earlier self; false when it does not fit there.
  bool Replace(const Slice& slice, const GraphicMesh& mesh, const Placing& placing);
  // A texture that is in use was destroyed.
  bool HasLostTexture() const;

  void Draw(const Matrix4& canvasToClip, std::span<const Mask> masks);
  std::size_t GetDrawCallCount() const { return runs.size(); }
  std::size_t GetVertexCount() const { return vertices.size(); }

 private:
  struct Run {
    std::size_t firstVertex = 0;
    std::vector<Ref<Texture>> textures;
    std::vector<int> masks;  // indices; parents stand before their children
  };

  // Neighbours of one kind, for renderers that draw the kinds apart.
  struct Stretch {
    std::size_t firstVertex;
    GraphicKind kind;
    std::uint8_t texture;
    bool isMasked;
    bool IsAlike(const Stretch& other) const {
      return kind == other.kind && texture == other.texture && isMasked == other.isMasked;
    }
  };

  bool Fits(const Run& run, const GraphicMesh& mesh, int mask, std::span<const Mask> masks) const;
  static void AddMask(Run& run, int mask, std::span<const Mask> masks);
  static void Write(GraphicVertex* to, const GraphicMesh& mesh, const Placing& placing,
                    const Run& run);
  void NoteChange(std::size_t first, std::size_t count);
  void Upload();
  void FindStretches();
  void DrawStretches(std::size_t first, std::size_t end, const Matrix4& canvasToClip,
                     std::span<const Matrix4> masks) const;
  void DrawVertices(std::size_t first, std::size_t end) const;

  std::vector<GraphicVertex> vertices;
  std::vector<Run> runs, spareRuns;
  std::vector<Stretch> stretches;
  // The card has the vertices in pieces, so that where one thing moves not all are sent again.
  struct Piece {
    std::unique_ptr<VertexBuffer> buffer;
    bool isUploaded = false;
  };
  std::vector<Piece> pieces;
  bool isUploaded = false;
};

}  // namespace racer::engine
