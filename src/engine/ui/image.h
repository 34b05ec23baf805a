#pragma once

#include "engine/ui/graphic.h"

namespace racer::engine {

enum class ImageKind {
  Simple,
  Sliced,  // the sprite's border keeps its size, the middle stretches
  Tiled,   // repeated from the lower left
  Filled   // only a part is shown, see SetFillAmount
};
BOOST_DESCRIBE_ENUM(ImageKind, Simple, Sliced, Tiled, Filled)
enum class FillDirection { Horizontal, Vertical, Radial };
BOOST_DESCRIBE_ENUM(FillDirection, Horizontal, Vertical, Radial)

// Shows a sprite in the interface or, without one, a rectangle in the graphic's color.
class Image : public Graphic {
 public:
  const Ref<Sprite>& GetSprite() const { return sprite; }
  void SetSprite(Ref<Sprite> value);
  ImageKind GetKind() const { return kind; }
  void SetKind(ImageKind value) { Change(kind, value); }
  void SetKeepsAspect(bool value) { Change(keepsAspect, value); }

  // The part of a Filled image that is shown, from 0 to 1. Depending on the direction, it starts at
  // the left, at the bottom, or clockwise from the top.
  float GetFillAmount() const { return fillAmount; }
  void SetFillAmount(float value) { Change(fillAmount, value); }
  void SetFillDirection(FillDirection value) { Change(fillWay, value); }
  void SetFillsBackward(bool value) { Change(fillsBackward, value); }

  // Makes the rectangle as large as the sprite.
  void SetNativeSize();
  // Touches pass through pixels with less alpha than this.
  void SetHitThreshold(float value) { hitThreshold = value; }

  bool IsHit(Vector2 localPoint) const override;
  WantedSize GetWantedSize(Axis axis) const override;

 protected:
  void Draw(GraphicMesh& mesh) override;

 private:
  template <class T>
  void Change(T& setting, T value) {
    if (setting == value) return;
    setting = value;
    Redraw();
  }
  Rect GetPictureArea() const;

  Ref<Sprite> sprite;
  ImageKind kind = ImageKind::Simple;
  bool keepsAspect = false;
  float fillAmount = 1;
  FillDirection fillWay = FillDirection::Horizontal;
  bool fillsBackward = false;
  float hitThreshold = 0;
  mutable std::vector<std::uint8_t> opacity;  // of the sprite's pixels; read on first use

  BOOST_DESCRIBE_CLASS(Image, (Graphic), (), (),
                       (sprite, kind, keepsAspect, fillAmount, fillWay, fillsBackward,
                        hitThreshold))
};

// A texture in the interface, or a part of it. Also for RenderTextures.
class RawImage : public Graphic {
 public:
  const Ref<Texture>& GetTexture() const { return texture; }
  void SetTexture(Ref<Texture> value);
  void SetNativeSize();

 protected:
  void Draw(GraphicMesh& mesh) override;

 private:
  Ref<Texture> texture;
  Rect part{0, 0, 1, 1};

  BOOST_DESCRIBE_CLASS(RawImage, (Graphic), (), (), (texture, part))
};

}  // namespace racer::engine
