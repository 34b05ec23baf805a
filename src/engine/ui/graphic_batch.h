#pragma once

#include <memory>
#include <span>
#include <vector>

#include "engine/ui/graphic_mesh.h"

namespace racer::engine {

class VertexBuffer;

// Many graphics in one vertex buffer. Consecutive graphics share a run, which is one draw call, as
// long as the shader has room for their textures and masks.
class GraphicBatch {
 public:
  // The position of a mesh on the canvas, and the changes to its colors.
  struct Placing {
    Matrix4 matrix{1};
    Color tint;
    float greyscale = 0, whiteness = 0;
    bool isAdditive = false;
    int mask = -1;  // index into `masks`
  };
  // The vertices of a mesh in the batch.
  struct Slice {
    std::size_t first = 0, count = 0, run = 0;
  };
  // Clips to a rounded rectangle. The mask with the index `parent` clips, too; -1 means none.
  struct Mask {
    int parent = -1;
    // The rows of a matrix from the canvas to the mask's own space, whose origin is the middle of
    // the mask.
    Vector3 rowX{1, 0, 0}, rowY{0, 1, 0};
    Vector2 half{0};
    float radius = 0;
  };

  GraphicBatch();
  ~GraphicBatch();

  void Clear();
  Slice Add(const GraphicMesh& mesh, const Placing& placing, std::span<const Mask> masks);
  // Overwrites a mesh after a change. Returns false if its size has changed or it has new textures.
  bool Replace(const Slice& slice, const GraphicMesh& mesh, const Placing& placing);
  // Whether a texture that is in use was destroyed.
  bool HasLostTexture() const;

  void Draw(const Matrix4& canvasToClip, std::span<const Mask> masks);
  std::size_t GetDrawCallCount() const { return runs.size(); }
  std::size_t GetVertexCount() const { return vertices.size(); }

 private:
  struct Run {
    std::size_t firstVertex = 0;
    std::vector<Ref<Texture>> textures;
    std::vector<int> masks;  // indices; parents come before their children
  };

  // Consecutive vertices of one kind, for GraphicShader::DrawsKindsSeparately.
  struct KindRun {
    std::size_t firstVertex;
    GraphicKind kind;
    std::uint8_t texture;
    bool isMasked;
    bool IsAlike(const KindRun& other) const {
      return kind == other.kind && texture == other.texture && isMasked == other.isMasked;
    }
  };

  bool Fits(const Run& run, const GraphicMesh& mesh, int mask, std::span<const Mask> masks) const;
  static void AddMask(Run& run, int mask, std::span<const Mask> masks);
  static void Write(GraphicVertex* to, const GraphicMesh& mesh, const Placing& placing,
                    const Run& run);
  void MarkChanged(std::size_t first, std::size_t count);
  void Upload();
  void FindKindRuns();
  void DrawKindRuns(std::size_t first, std::size_t end, const Matrix4& canvasToClip,
                    std::span<const Matrix4> masks) const;
  void DrawVertices(std::size_t first, std::size_t end) const;

  std::vector<GraphicVertex> vertices;
  std::vector<Run> runs, spareRuns;
  std::vector<KindRun> kindRuns;
  // The vertices are uploaded in pieces, so that a small change does not upload all of them.
  struct Piece {
    std::unique_ptr<VertexBuffer> buffer;
    bool isUploaded = false;
  };
  std::vector<Piece> pieces;
  bool isUploaded = false;
};

}  // namespace racer::engine
