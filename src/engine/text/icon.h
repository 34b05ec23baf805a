#pragma once

#include "engine/text/icons.h"
#include "engine/ui/graphic.h"

namespace racer::engine {

// Shows an icon by its name: <Icon name="coins"/>. The icon is as large as its rectangle allows, up
// to LargestWidth, because larger emoji are blurred. An Image accepts the same name as its sprite.
class Icon : public Graphic {
 public:
  static constexpr float LargestWidth = 176;

  Icon() { catchesTouches = false; }

  const std::string& GetIcon() const { return name; }
  // An unknown name shows nothing.
  void SetIcon(std::string_view value);

  WantedSize GetWantedSize(Axis axis) const override;

 protected:
  void Draw(GraphicMesh& mesh) override;

 private:
  const Ref<Sprite>& FindSprite() const;

  std::string name;
  // Found on first use. A portrait is kept in memory as long as an icon refers to its sprite.
  mutable Ref<Sprite> sprite;

  BOOST_DESCRIBE_CLASS(Icon, (Graphic), (), (), (name))
};

}  // namespace racer::engine
