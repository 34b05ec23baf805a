#pragma once

#include "engine/text/text.h"

namespace racer::ui {

enum class TypewriterState {
  Completed = 0,
  Outputting = 1,
  Interrupted = 2  // by the next text, or because the component was disabled
};

// Reveals the text on its object character by character.
class Typewriter : public engine::Component {
 public:
  // The callback is called once, with the final state.
  void OutputText(std::string_view text,
                  std::function<void(TypewriterState)> onOutputEnd = nullptr);
  // Shows the rest of the text at once.
  void CompleteOutput();

  TypewriterState GetState() const { return State; }
  // The setters show the rest of the current text at once.
  void SetOutputSpeed(std::uint8_t charactersPerSecond);
  void SetFadeRange(std::uint8_t characters);

  void OnCreated() override { text = GetComponent<engine::Text>(); }
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  bool RevealWithoutFading();
  bool RevealFading();
  float GetInterval() const { return 1.0f / static_cast<float>(std::max<int>(outputSpeed, 1)); }
  void End(TypewriterState state, bool showsAll);

  engine::Ref<engine::Text> text;
  std::uint8_t outputSpeed = 20;  // characters per second
  std::uint8_t fadeRange = 10;    // how many characters fade in at a time; 0: no fading
  TypewriterState State = TypewriterState::Completed;
  std::function<void(TypewriterState)> outputEndCallback;
  float timer = 0;
  int headCharacterIndex = 0;  // the character that began to fade in last

  BOOST_DESCRIBE_CLASS(Typewriter, (Component), (), (), (outputSpeed, fadeRange))
};

}  // namespace racer::ui
