/*
 * Builds the tweens for component properties out of three small helpers that all end in Tween::To.
 * Property goes through a getter and a setter, Field reads and writes a public member directly,
 * and FadeField touches only the alpha of a color. The owner passed to Tween::To is the component
 * itself, so the tween ends with it. That is why the lambdas may hold a plain reference to it.
 */
#include "engine/audio/audio_source.h"
#include "engine/effects/sprite_renderer.h"
#include "engine/effects/trail.h"
#include "engine/render/camera.h"
#include "engine/render/light.h"
#include "engine/tween/tween.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/image.h"
#include "engine/ui/layout_element.h"

// Tweens that change components of the interface, the renderer and the sound.
namespace racer::engine {
namespace {

// The type comes from the member pointer alone, because type_identity_t keeps `to` out of the
// deduction. The owner is told nothing about a write, so a value with a setter belongs in
// Property.
template <class T, class C>
Tween Field(C& owner, T C::*field, const std::type_identity_t<T>& to, float seconds) {
  return Tween::To(
      owner, [&owner, field] { return owner.*field; },
      [&owner, field](const T& value) { owner.*field = value; }, to, seconds);
}

// The accessors are template arguments, so the lambdas need to capture only the owner. The
// getter's return type decides which type is animated, and `to` is converted to it.
template <auto Get, auto Set, class C, class T>
Tween Property(C& owner, const T& to, float seconds) {
  return Tween::To(
      owner, [&owner] { return (owner.*Get)(); }, [&owner](const T& value) { (owner.*Set)(value); },
      to, seconds);
}

// Changes only the alpha, so that other code can change the rest of the color.
template <class C>
Tween FadeField(C& owner, float alpha, float seconds) {
  return Tween::To(
      owner, [&owner] { return owner.color.a; }, [&owner](float value) { owner.color.a = value; },
      alpha, seconds);
}

}  // namespace

Tween Tween::FlexibleWidth(LayoutElement& element, float to, float seconds) {
  return Property<&LayoutElement::GetFlexibleWidth, &LayoutElement::SetFlexibleWidth>(element, to,
                                                                                      seconds);
}
Tween Tween::PreferredHeight(LayoutElement& element, float to, float seconds) {
  return Property<&LayoutElement::GetPreferredHeight, &LayoutElement::SetPreferredHeight>(
      element, to, seconds);
}

Tween Tween::Fade(Graphic& graphic, float alpha, float seconds) {
  return Property<&Graphic::GetAlpha, &Graphic::SetAlpha>(graphic, alpha, seconds);
}
Tween Tween::Fade(CanvasGroup& group, float alpha, float seconds) {
  return Property<&CanvasGroup::GetAlpha, &CanvasGroup::SetAlpha>(group, alpha, seconds);
}
Tween Tween::Fade(SpriteRenderer& sprite, float alpha, float seconds) {
  return FadeField(sprite, alpha, seconds);
}
Tween Tween::Fade(Material& material, float alpha, float seconds) {
  return FadeField(material, alpha, seconds);
}

// Colors are blended channel by channel, alpha included. ValueMotion adds no offset per loop for
// them, so incremental loops repeat the same range, whereas the float of a Fade moves on.
Tween Tween::Tint(Graphic& graphic, const Color& to, float seconds) {
  return Property<&Graphic::GetColor, &Graphic::SetColor>(graphic, to, seconds);
}
Tween Tween::Tint(SpriteRenderer& sprite, const Color& to, float seconds) {
  return Field(sprite, &SpriteRenderer::color, to, seconds);
}
Tween Tween::Tint(Material& material, const Color& to, float seconds) {
  // With both types named, the class is not deduced from the member pointer, which would yield a
  // base class if the color were declared there.
  return Field<Color, Material>(material, &Material::color, to, seconds);
}
// The setter can receive values beyond the end: from 0 to 1, an easing that overshoots by a tenth
// passes about 1.1.
Tween Tween::FillAmount(Image& image, float to, float seconds) {
  return Property<&Image::GetFillAmount, &Image::SetFillAmount>(image, to, seconds);
}

Tween Tween::Intensity(Light& light, float to, float seconds) {
  return Field(light, &Light::intensity, to, seconds);
}
Tween Tween::TrailTime(Trail& trail, float to, float seconds) {
  return Field(trail, &Trail::time, to, seconds);
}
// With the default OutQuad, a fade from 0.8 to 0 is three quarters done at half time, so the
// volume is then 0.2.
Tween Tween::Volume(AudioSource& source, float to, float seconds) {
  return Property<&AudioSource::GetVolume, &AudioSource::SetVolume>(source, to, seconds);
}
Tween Tween::FieldOfView(Camera& camera, float to, float seconds) {
  return Field(camera, &Camera::fieldOfView, to, seconds);
}
// The start size is read when the tween begins, not in this call, so a change made in between is
// taken into account.
Tween Tween::OrthographicSize(Camera& camera, float to, float seconds) {
  return Field(camera, &Camera::orthographicSize, to, seconds);
}

}  // namespace racer::engine
