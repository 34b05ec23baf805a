#pragma once

#include "engine/text/text.h"

namespace racer::ui {

enum class TypewriterState {
  Completed = 0,
  Outputting = 1,
  Interrupted = 2  // by the next text, or because the component was switched off
};

// Lets the words of the text on its object appear one character after the other.
class Typewriter : public engine::Component {
 public:
  // The callback hears once how it ended.
  void OutputText(std::string_view text,
                  std::function<void(TypewriterState)> onOutputEnd = nullptr);
  // Shows the rest at once.
  void CompleteOutput();

  TypewriterState GetState() const { return State; }
  // Both complete what is being written.
  void SetOutputSpeed(std::uint8_t charactersPerSecond);
  void SetFadeRange(std::uint8_t characters);

  void OnCreated() override { text = GetComponent<engine::Text>(); }
  void OnDisabled() override;
  void OnUpdate() override;

 private:
  bool RevealPlainly();
  bool RevealFading();
  float GetInterval() const { return 1.0f / static_cast<float>(std::max<int>(outputSpeed, 1)); }
  void End(TypewriterState state, bool showsAll);

  engine::Ref<engine::Text> text;
  std::uint8_t outputSpeed = 20;  // characters a second
  std::uint8_t fadeRange = 10;    // how many fade in at a time; 0: they are there at once
  TypewriterState State = TypewriterState::Completed;
  std::function<void(TypewriterState)> outputEndCallback;
  float timer = 0;
  int headCharacterIndex = 0;  // the newest one that fades in

  BOOST_DESCRIBE_CLASS(Typewriter, (Component), (), (), (outputSpeed, fadeRange))
};

}  // namespace racer::ui
