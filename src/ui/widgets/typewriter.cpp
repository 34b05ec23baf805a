/*
 * Reveals a text over several frames. OutputText resets the progress and runs the first step, then
 * OnUpdate adds up time until one of two reveal methods reports that the text is complete. One
 * raises the number of visible characters, the other the alpha of a moving window of characters.
 * Every ending goes through End, which sets the state and passes it to the callback.
 */
#include "ui/widgets/typewriter.h"

#include "engine/loop/time.h"

namespace racer::ui {

using namespace engine;

RACER_COMPONENT(Typewriter);

void Typewriter::OutputText(std::string_view words,
                            std::function<void(TypewriterState)> onOutputEnd) {
  // Runs before the new callback is stored, so the old one hears Interrupted. The old text is not
  // completed because the next line replaces it.
  if (State == TypewriterState::Outputting) End(TypewriterState::Interrupted, false);
  text->SetText(words);
  outputEndCallback = std::move(onOutputEnd);
  if (!IsActiveAndEnabled()) return End(TypewriterState::Completed, true);

  State = TypewriterState::Outputting;
  timer = 0;
  headCharacterIndex = 0;
  const int count = text->GetCharacterCount();
  text->SetMaxVisibleCharacters(fadeRange > 0 ? count : 1);
  for (int i = 0; i < count; ++i) text->SetCharacterAlpha(i, fadeRange > 0 ? 0.0f : 1.0f);
  OnUpdate();
}

void Typewriter::OnUpdate() {
  if (State != TypewriterState::Outputting) return;
  timer += Time::Delta();
  if (fadeRange > 0 ? RevealFading() : RevealWithoutFading())
    End(TypewriterState::Completed, false);
}

// Reveals at most one character per frame.
bool Typewriter::RevealWithoutFading() {
  const int visible = text->GetMaxVisibleCharacters();
  if (visible >= text->GetCharacterCount()) return true;
  if (timer >= GetInterval()) {
    timer = 0;
    text->SetMaxVisibleCharacters(visible + 1);
  }
  return false;
}

bool Typewriter::RevealFading() {
  const int last = text->GetCharacterCount() - 1;
  if (last < 0) return true;
  const float interval = GetInterval();
  bool isOpaque = true;
  for (int i = headCharacterIndex; i >= std::max(headCharacterIndex - fadeRange + 1, 0); --i) {
    if (text->GetCharacter(i).isBlank) continue;
    // At 20 characters per second the interval is 0.05 s. With a timer of 0.025 s and a fadeRange
    // of 10, the head has 0.5 steps and alpha 0.05, and the character nine places before it has
    // 9.5 steps and alpha 0.95.
    const float steps = timer / interval + static_cast<float>(headCharacterIndex - i);
    const float alpha = std::min(steps / static_cast<float>(fadeRange), 1.0f);
    text->SetCharacterAlpha(i, alpha);
    isOpaque = isOpaque && alpha == 1;
  }
  if (timer < interval) return false;
  // At the last character the timer is no longer reset, so the steps keep growing until the whole
  // window is opaque.
  if (headCharacterIndex == last) return isOpaque;
  timer = 0;
  ++headCharacterIndex;
  return false;
}

void Typewriter::End(TypewriterState state, bool showsAll) {
  State = state;
  if (showsAll) {
    const int count = text->GetCharacterCount();
    text->SetMaxVisibleCharacters(count);
    for (int i = 0; i < count; ++i) text->SetCharacterAlpha(i, 1);
  }
  // The member is emptied before the call, so a callback that starts the next text can store a new
  // one without losing it.
  if (const auto callback = std::exchange(outputEndCallback, nullptr)) callback(state);
}

void Typewriter::CompleteOutput() {
  if (State == TypewriterState::Outputting) End(TypewriterState::Completed, true);
}

void Typewriter::OnDisabled() {
  if (State == TypewriterState::Outputting) End(TypewriterState::Interrupted, true);
}

void Typewriter::SetOutputSpeed(std::uint8_t charactersPerSecond) {
  outputSpeed = charactersPerSecond;
  CompleteOutput();
}

void Typewriter::SetFadeRange(std::uint8_t characters) {
  fadeRange = characters;
  CompleteOutput();
}

}  // namespace racer::ui
