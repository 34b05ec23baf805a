/*
 * Draws the scene for the cameras, either into their target textures or on the screen. In the
 * render phase, Gather turns mesh renderers and the meshes of DrawMesh into one list of drawables
 * and uploads the joint matrices. For each camera, Draw then picks the visible drawables, chooses
 * their level of detail and fills a DrawList that all cameras share. 3D content for the screen
 * goes through an intermediate texture, while a camera with a target draws into that texture
 * directly. Painters add their content inside the 3D image or on top of it.
 */
#include <GLES3/gl3.h>

#include <glm/gtx/component_wise.hpp>

#include "engine/loop/engine.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/render/mesh_renderer.h"
#include "engine/render/picture.h"
#include "engine/render/screen_shaders.h"
#include "engine/render/shadow_map.h"
#include "engine/ui/screen_cover.h"

namespace racer::engine {
namespace {

// Size of 3D images on the screen at quality level 0, as a fraction of the screen's size.
constexpr float LowResolution = 0.7f;
// Number of matrices for each mesh in the bone buffer. Larger than MaxJoints, because offsets into
// uniform buffers must be multiples of 256 bytes.
constexpr std::size_t JointRoom = 48;
static_assert(JointRoom >= Mesh::MaxJoints && JointRoom * sizeof(MatrixRows) % 256 == 0);

// The lists are created at the first call, so painters can register before there is a Renderer.
// The value of the stage is the index, so it must be 0 or 1.
std::vector<Painter*>& Painters(PaintStage stage) {
  static std::vector<Painter*> painters[2];
  return painters[static_cast<int>(stage)];
}

// Tests, for each plane, the corner of the box that lies farthest along the normal. If even that
// corner is behind the plane, the whole box is outside. With the normal (1, 0, 0), w = 2, a center
// at x = -3 and an extent of 1.5, the sum is -3 + 1.5 + 2 = 0.5, so the box counts as visible. A
// box near an edge of the view can pass although it is outside, which costs time but loses
// nothing.
bool SeesBox(const std::array<Vector4, 6>& planes, const Bounds& bounds) {
  return std::ranges::all_of(planes, [&](const Vector4& plane) {
    const Vector3 normal(plane);
    return glm::dot(normal, bounds.center) + glm::dot(glm::abs(normal), bounds.extent) + plane.w >=
           0;
  });
}

// In clip space, a visible point has x, y and z between -w and w. Each of these six limits is a
// sum or difference of two rows of the matrix, for example w + x >= 0 for the left side. The
// planes are not normalized, which is enough for SeesBox because it looks only at the sign.
std::array<Vector4, 6> FrustumPlanes(const Matrix4& viewProjection) {
  const Matrix4 rows = glm::transpose(viewProjection);
  return {rows[3] + rows[0], rows[3] - rows[0], rows[3] + rows[1],
          rows[3] - rows[1], rows[3] + rows[2], rows[3] - rows[2]};
}

void BindPicture(std::uint32_t framebuffer, Vector2 size) {
  glBindFramebuffer(GL_FRAMEBUFFER, framebuffer);
  glViewport(0, 0, static_cast<GLsizei>(size.x), static_cast<GLsizei>(size.y));
  // The scissor test and the write masks also affect glClear. Paint leaves depth writing off, so
  // without this reset the next Clear would not clear the depth.
  glDisable(GL_SCISSOR_TEST);
  glDisable(GL_STENCIL_TEST);
  glColorMask(GL_TRUE, GL_TRUE, GL_TRUE, GL_TRUE);
  glDepthMask(GL_TRUE);
}

void Clear(const Camera& camera, bool clearsColor) {
  // The color is premultiplied by alpha, so (1, 0.5, 0, 0.5) becomes (0.5, 0.25, 0, 0.5). A camera
  // that does not clear the color starts from full transparency, so that its picture can be
  // blended over what is already on the screen.
  const Color background = camera.clearsColor ? camera.background : Color{0, 0, 0, 0};
  glClearColor(background.r * background.a, background.g * background.a,
               background.b * background.a, background.a);
  glClear(GL_DEPTH_BUFFER_BIT | GL_STENCIL_BUFFER_BIT | (clearsColor ? GL_COLOR_BUFFER_BIT : 0));
}

void Paint(const Camera& camera, PaintStage stage) {
  // Sets the state again for each painter, because the one before may have changed it.
  for (Painter* painter : Painters(stage)) {
    (stage == PaintStage::World ? glEnable : glDisable)(GL_DEPTH_TEST);
    glDisable(GL_CULL_FACE);
    glDisable(GL_STENCIL_TEST);
    glDisable(GL_SCISSOR_TEST);
    glDepthMask(GL_FALSE);
    glEnable(GL_BLEND);
    // Alpha has factors of its own, to keep the result premultiplied. Painting with alpha 0.5 on a
    // transparent image must give alpha 0.5; with GL_SRC_ALPHA as the factor it would give 0.25.
    glBlendFuncSeparate(GL_SRC_ALPHA, GL_ONE_MINUS_SRC_ALPHA, GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
    Guard("painter", [&] { painter->Paint(camera); });
  }
}

bool HasPaint(const Camera& camera, PaintStage stage) {
  return std::ranges::any_of(Painters(stage),
                             [&](Painter* painter) { return painter->HasContent(camera); });
}

// Draws the scene for each camera, then calls the painters.
class Renderer : public SystemOf<Renderer> {
 public:
  void OnStart() override {
    // Without graphics the pointer stays null, and OnPhase and DrawNow then draw nothing.
    if (!Engine::Instance().GetHost().HasGraphics()) return;
    graphics = std::make_unique<Graphics>();
  }
  void OnStop() override {
    GraphicsObject::DestroyAll();
    graphics.reset();
  }

  void OnPhase(Phase) override {
    if (graphics && isDrawing) {
      Gather();
      DrawAll();
      DrawList::PrepareShader(IsHighQuality());
      PrepareBuffers();
    }
    // Happens even if nothing was drawn. Otherwise the list would grow with each frame while
    // drawing is turned off.
    onceOnly.clear();
  }

  void DrawNow(const Camera& camera) {
    if (!graphics) return;
    // Replaces the shared lists with those for the layers of this camera. OnPhase gathers again
    // before it draws, so nothing is left over for the next frame.
    Gather(camera.layers);
    Draw(camera);
  }

  void SetIsDrawing(bool value) { isDrawing = value; }
  void SetShadowWidth(int most) { maxShadowWidth = most; }

  void DrawOnce(Mesh& mesh, const Matrix4& matrix, Material& material, int layer) {
    // The layer must be from 0 to 31, because it is the number of a bit; layer 3 becomes 8.
    onceOnly.push_back({&mesh, &material, matrix, 1u << layer});
  }

 private:
  struct Graphics {
    Graphics() {
      glGenBuffers(1, &frameBuffer);
      glGenBuffers(1, &bonesBuffer);
    }
    ~Graphics() {
      glDeleteBuffers(1, &frameBuffer);
      glDeleteBuffers(1, &bonesBuffer);
    }

    DrawList surfaces;
    std::array<ShadowMap, 3> shadows;  // for small, medium and large images
    CopyShader copy;
    SkyShader sky;
    GLuint frameBuffer = 0, bonesBuffer = 0;
  };
  struct OnceOnly {
    Ref<Mesh> mesh;
    Ref<Material> material;
    Matrix4 matrix;
    std::uint32_t layerBit;
  };

  // Collects everything on these layers that can be drawn in this frame.
  void Gather(std::uint32_t layers = ~0u) {
    drawables.clear();
    bones.clear();
    for (MeshRenderer* renderer : MeshRenderer::GetAll()) {
      const Mesh* mesh = renderer->mesh.Get();
      // Moves the bit of the object's layer to the lowest place. With the layers 0b1000, an object
      // on layer 3 gives 1 and one on layer 2 gives 0.
      if (!mesh || !(layers >> renderer->GetObject().GetLayer() & 1)) continue;
      const Bounds bounds = renderer->GetBounds();
      // Skips hidden parts, because models hide a part by shrinking it to almost nothing.
      constexpr float Smallest = 0.001f;
      if (glm::compMax(bounds.extent) < Smallest) continue;
      Add(*mesh, renderer->materials, renderer->GetTransform().GetMatrix(), bounds,
          1u << renderer->GetObject().GetLayer());
      // Add has just appended the drawable of this renderer, so it is the last one.
      drawables.back().castsShadow = renderer->castsShadow;
      // CheckIsStill comes first, so that it also counts the frames of skinned meshes. These are
      // never still, because their bones can move while their own object rests.
      drawables.back().isStill = renderer->CheckIsStill() && !mesh->IsSkinned();
      if (mesh->IsSkinned()) drawables.back().bones = AddBones(*renderer);
    }
    for (const OnceOnly& once : onceOnly) {
      if (!once.mesh) continue;
      Add(*once.mesh, std::span(&once.material, 1), once.matrix,
          once.mesh->GetBounds().Transformed(once.matrix), once.layerBit);
    }
    if (bones.empty()) return;
    // One buffer holds the joints of all skinned meshes and serves all cameras of the frame. Each
    // drawable knows the offset at which its own joints begin.
    glBindBuffer(GL_UNIFORM_BUFFER, graphics->bonesBuffer);
    glBufferData(GL_UNIFORM_BUFFER, static_cast<GLsizeiptr>(bones.size() * sizeof(MatrixRows)),
                 bones.data(), GL_STREAM_DRAW);
  }

  // Creates some buffers before the meshes are visible, so that the first image of a scene does not
  // have to create all of them.
  void PrepareBuffers() const {
    // Limits the work in one frame. The mesh that reaches the limit is still completed: with
    // meshes of 5000, 4000 and 3000 vertices, the first two get their buffers now and the third
    // gets its buffer in a later frame.
    constexpr std::size_t MostVertices = 8000;
    std::size_t vertices = 0;
    for (const Drawable& drawable : drawables) {
      for (const Mesh* const mesh :
           {drawable.mesh, static_cast<const Mesh*>(drawable.mesh->coarse.Get())}) {
        if (!mesh || mesh->HasBuffer()) continue;
        mesh->GetBuffer();
        vertices += mesh->GetData().vertices.size();
        if (vertices >= MostVertices) return;
      }
    }
  }

  void Add(const Mesh& mesh, std::span<const Ref<Material>> materials, const Matrix4& matrix,
           const Bounds& bounds, std::uint32_t layerBit) {
    // A negative determinant means that the matrix mirrors the mesh, as a scale of (-1, 1, 1)
    // does. This reverses the winding of the triangles, so front and back faces are swapped.
    const bool isMirrored = glm::determinant(glm::mat3(matrix)) < 0;
    drawables.push_back({&mesh, materials, bounds, layerBit, false, false, isMirrored,
                         Drawable::Rigid, ToRows(matrix)});
  }

  // Reserves the same room for each mesh, whatever its number of joints, so that the next mesh
  // also starts at a permitted offset: the second one at index 48, the third at 96. Returns an
  // offset in bytes and not a pointer, because the vector may move when it grows.
  std::size_t AddBones(const MeshRenderer& renderer) {
    const std::size_t first = bones.size(), count = renderer.mesh->GetData().joints.size();
    bones.resize(first + JointRoom);
    for (std::size_t joint = 0; joint < count; ++joint) {
      bones[first + joint] = ToRows(renderer.GetJointMatrix(joint));
    }
    return first * sizeof(MatrixRows);
  }

  // Draws the images of all cameras, except images that the interface covers completely.
  void DrawAll() {
    const Camera* const cover = ScreenCover::FindCamera();
    bool isHidden = cover;
    // The skipped cameras may include the one that clears the screen, so the first one that does
    // draw has to clear it.
    mustClearScreen = cover;
    for (const Camera* camera : Camera::GetAll()) {
      // Hides the cameras in the list before the covering one. With A, B and C, where B covers the
      // screen, A is skipped while B and C are drawn. Cameras with a target are drawn in any case,
      // because their textures may be shown elsewhere.
      isHidden = isHidden && camera != cover;
      if (camera->target || !isHidden) Draw(*camera);
    }
  }

  void Draw(const Camera& camera) {
    FrameData frame(camera);
    const auto planes = FrustumPlanes(frame.viewProjection);
    graphics->surfaces.Clear();
    for (const Drawable& drawable : drawables) {
      if (!(drawable.layerBit & camera.layers) || !SeesBox(planes, drawable.bounds)) continue;
      const Vector3 way = drawable.bounds.center - Vector3(frame.eye);
      // Measures the distance along the direction of view, so it is negative for a center behind
      // the camera.
      const float distance = glm::dot(way, Vector3(frame.forward));
      graphics->surfaces.AddSurfaces(drawable, ChooseMesh(drawable, camera, distance), distance);
    }
    const Atmosphere* air = FindAtmosphere(camera);
    // The sky fills the whole background, so a camera that keeps the image below it must not draw
    // one.
    const Atmosphere* sky = air && air->showsSky && camera.clearsColor ? air : nullptr;
    if (camera.target) {
      // Leaving here also skips the overlay and Finish, so the texture keeps its finished image.
      if (IsUpToDate(*camera.target, camera, frame, sky)) return;
      DrawInto(*camera.target, camera, frame, sky);
      Paint(camera, PaintStage::Overlay);
      camera.target->Finish();
    } else {
      DrawOnScreen(camera, frame, sky);
      Paint(camera, PaintStage::Overlay);
    }
  }

  // Takes the coarse mesh if its deviation is smaller than a pixel on the screen. A deviation of
  // 0.01 at scale 2 and 40 pixels per meter is 0.8 pixels, so the coarse mesh is used; at 60
  // pixels per meter it is 1.2, so the full mesh is used.
  static const Mesh& ChooseMesh(const Drawable& drawable, const Camera& camera, float distance) {
    constexpr float Visible = 1;  // pixels
    const Mesh& mesh = *drawable.mesh;
    if (!mesh.coarse) return mesh;
    const auto& rows = drawable.rows;
    // The first elements of the three rows form the first column, which is where the matrix takes
    // the x axis. Its length is the scale along x, which stands for all axes here.
    const float scale = glm::length(Vector3(rows[0].x, rows[1].x, rows[2].x));
    const float error = mesh.coarseError * scale * camera.GetPixelsPerMeter(distance);
    return error < Visible ? *mesh.coarse : mesh;
  }

  // Whether the texture already shows this image, so that it need not be drawn again. Small images
  // in the interface often show something at rest.
  bool IsUpToDate(RenderTexture& picture, const Camera& camera, const FrameData& frame,
                  const Atmosphere* sky) const {
    std::optional<Fingerprint> content;
    // The fingerprint does not contain the sky, the shadows or what painters draw. An image with
    // one of these is therefore drawn each time, as is one on top of older content.
    const bool canRest = !sky && camera.clearsColor && !ChooseShadowMap(camera, frame) &&
                         !HasPaint(camera, PaintStage::World) &&
                         !HasPaint(camera, PaintStage::Overlay);
    if (canRest) {
      content.emplace().Add(frame);
      content->Add(camera.background);
      content->Add(IsHighQuality());
      graphics->surfaces.Describe(bones, *content);
    }
    // Two empty optionals compare as equal, so without the first condition an image that cannot
    // rest would count as already shown.
    const bool isSame = content && content == picture.shown;
    // Stored before the image is drawn, so the caller must draw it whenever this returns false.
    picture.shown = content;
    return isSame;
  }

  void DrawOnScreen(const Camera& camera, FrameData& frame, const Atmosphere* sky) {
    const Host& host = Engine::Instance().GetHost();
    const bool is3D = sky || !graphics->surfaces.IsEmpty();
    if (is3D) {
      RenderTexture& picture = PrepareScreenPicture(host.GetScreenSize());
      DrawInto(picture, camera, frame, sky);
      // The samples can be discarded, because DrawInto clears this picture before each use.
      picture.Finish(true);
    }
    BindPicture(host.GetFramebuffer(), host.GetScreenSize());
    // The exchange stands first so that it always runs. If the flag stayed set after a camera that
    // clears by itself, the next camera would erase that camera's image.
    const bool isFirst = std::exchange(mustClearScreen, false) || camera.clearsColor;
    Clear(camera, isFirst);
    if (is3D) {
      glDisable(GL_DEPTH_TEST);
      glDisable(GL_CULL_FACE);
      // Turns blending off for an opaque image, because it hides everything below it.
      (camera.clearsColor && camera.background.a >= 1 ? glDisable : glEnable)(GL_BLEND);
      glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
      graphics->copy.Draw(screenPicture->GetHandle());
    } else {
      // With 3D content, DrawInto has already painted this stage. Here it goes straight to the
      // screen, at full resolution.
      Paint(camera, PaintStage::World);
    }
  }

  // Returns the texture that 3D content is drawn into before it is copied to the screen. Depending
  // on the quality level, it has smooth edges or a low resolution.
  RenderTexture& PrepareScreenPicture(Vector2 screenSize) {
    const bool isHighQuality = IsHighQuality();
    // At quality level 0, a screen of 1920 x 1080 gives a picture of 1344 x 756. The minimum of
    // one pixel keeps the size valid even if the screen has none.
    const Vector2 size =
        glm::max(glm::round(screenSize * (isHighQuality ? 1 : LowResolution)), 1.0f);
    if (!screenPicture || screenPicture->GetSize() != size) {
      Destroy(screenPicture);
      screenPicture =
          &RenderTexture::Create(static_cast<int>(size.x), static_cast<int>(size.y), isHighQuality);
    }
    return *screenPicture;
  }

  void DrawInto(RenderTexture& picture, const Camera& camera, FrameData& frame,
                const Atmosphere* sky) {
    // Must come before BindPicture, because drawing a shadow map needs a framebuffer of its own.
    const ShadowMap* shadow = DrawShadow(camera, frame);
    BindPicture(picture.GetFramebuffer(), picture.GetSize());
    // The intermediate picture for the screen is cleared even if the camera keeps the screen's
    // colors, because Finish has discarded its old samples.
    Clear(camera, camera.clearsColor || !camera.target);
    glEnable(GL_DEPTH_TEST);
    // The sky lies exactly at the far plane, at the depth to which the buffer was cleared. GL_LESS
    // would reject it.
    glDepthFunc(GL_LEQUAL);
    glEnable(GL_CULL_FACE);
    // A w of 0 means no shadows, as in ChooseShadowMap. It has to be set before the upload.
    if (!shadow) frame.lightDirection.w = 0;
    UploadFrame(frame);
    glActiveTexture(GL_TEXTURE1);
    glBindTexture(GL_TEXTURE_2D, shadow ? shadow->GetTexture() : 0);
    graphics->surfaces.DrawSolid(graphics->bonesBuffer, IsHighQuality());
    if (sky) DrawSky(camera, *sky);
    // These surfaces blend with what is behind them, so the solid ones and the sky must be there
    // first.
    graphics->surfaces.DrawSeeThrough(graphics->bonesBuffer, IsHighQuality());
    Paint(camera, PaintStage::World);
  }

  // Called after the solid surfaces have been drawn, so that only visible pixels of the sky are
  // shaded.
  void DrawSky(const Camera& camera, const Atmosphere& air) {
    glDisable(GL_CULL_FACE);
    glDisable(GL_BLEND);
    glDepthMask(GL_FALSE);
    graphics->sky.Draw(camera, air);
    glEnable(GL_CULL_FACE);
  }

  // Returns which shadow map suits the image, or nothing if it shows no shadows.
  std::optional<std::size_t> ChooseShadowMap(const Camera& camera, const FrameData& frame) const {
    if (frame.lightDirection.w <= 0 || graphics->surfaces.IsEmpty()) return {};
    const Vector2 size = camera.GetPixelSize();
    // At quality level 0 a picture counts as half as large. A target 800 pixels wide then has a
    // detail of 400 and gets map 1 instead of map 2, and one of 300 pixels falls to 150 and shows
    // no shadows.
    const float detail = std::max(size.x, size.y) * (IsHighQuality() ? 1 : 0.5f);
    constexpr float Smallest = 200;  // shadows are not visible in smaller images in the interface
    if (camera.target && detail < Smallest) return {};
    return detail > 700 ? 2 : detail > 300 ? 1 : 0;
  }

  // Returns null if nothing casts a shadow into the image.
  const ShadowMap* DrawShadow(const Camera& camera, FrameData& frame) {
    const std::optional<std::size_t> step = ChooseShadowMap(camera, frame);
    if (!step) return nullptr;
    ShadowMap& shadow = graphics->shadows[*step];
    // The three maps are 512, 1024 and 2048 wide, unless the limit is lower.
    const int width = std::min(512 << *step, maxShadowWidth);
    if (!shadow.Fit(camera, Vector3(frame.lightDirection), drawables, width, frame)) {
      return nullptr;
    }
    // DrawInto uploads the frame only after this method, which is too late for drawing the shadow
    // map.
    UploadFrame(frame);
    shadow.Draw(graphics->bonesBuffer);
    return &shadow;
  }

  void UploadFrame(const FrameData& frame) {
    // This call also binds the buffer to the general target, which glBufferData then fills. The
    // new storage leaves draw calls that were already issued with their old values.
    glBindBufferBase(GL_UNIFORM_BUFFER, SurfaceShader::Frame, graphics->frameBuffer);
    glBufferData(GL_UNIFORM_BUFFER, sizeof(frame), &frame, GL_STREAM_DRAW);
  }

  static bool IsHighQuality() { return Engine::Instance().GetQualityLevel() > 0; }

  std::unique_ptr<Graphics> graphics;
  bool isDrawing = true;
  bool mustClearScreen = false;  // the next camera that draws on the screen must clear it
  int maxShadowWidth = MaxShadowWidth;
  std::vector<Drawable> drawables;
  std::vector<MatrixRows> bones;
  std::vector<OnceOnly> onceOnly;
  // Shared by all cameras that draw on the screen and kept between frames.
  Ref<RenderTexture> screenPicture;
};
RACER_SYSTEM(Renderer, Phase::Render);

}  // namespace

// The list does not own the painter, so it must be removed before it is destroyed.
void AddPainter(Painter* painter, PaintStage stage) { Painters(stage).push_back(painter); }

void RemovePainter(Painter* painter) {
  // The stage is not known here, so both lists are searched. A painter that is in neither changes
  // nothing.
  for (const PaintStage stage : {PaintStage::World, PaintStage::Overlay}) {
    std::erase(Painters(stage), painter);
  }
}

void SetShadowWidth(int most) {
  // A value that is set while there is no renderer is lost.
  if (Renderer::Exists()) Renderer::Instance().SetShadowWidth(most);
}

void DrawNow(const Camera& camera) {
  if (Renderer::Exists()) Renderer::Instance().DrawNow(camera);
}

void SetIsDrawing(bool value) { Renderer::Instance().SetIsDrawing(value); }

void DrawMesh(Mesh& mesh, const Matrix4& matrix, Material& material, int layer) {
  if (Renderer::Exists()) Renderer::Instance().DrawOnce(mesh, matrix, material, layer);
}

}  // namespace racer::engine
