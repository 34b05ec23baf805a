/*
 * Checks how SDL events turn into touches, text, keys, pausing and quitting. Each test puts events
 * into SDL's queue, lets the host read them with Run and then looks at Input or at the running
 * engine.
 */
#include <SDL.h>

#include "engine/input/input.h"
#include "engine/render/picture.h"
#include "support/engine_test.h"

namespace racer::engine {
namespace {

// Creates a window without a display.
std::unique_ptr<Host> MakeHiddenWindow() {
  // SDL reads this variable when its video part starts, so it has to be set before.
  // SDL_InitSubSystem returns 0 on success, and only then does the || below go on to load the
  // library.
  setenv("SDL_VIDEODRIVER", "offscreen", 1);
  // Keeps the graphics driver loaded. Otherwise the sanitizer reports its memory as leaked.
  [[maybe_unused]] static const int kept =
      SDL_InitSubSystem(SDL_INIT_VIDEO) || SDL_GL_LoadLibrary(nullptr);
  return MakeWindowHost("test", {180, 320});
}

class WindowHostTest : public test::EngineTest {
 protected:
  // Turns off drawing. The engine keeps its shaders for the whole process, but shaders that were
  // created for this window would end with it.
  WindowHostTest() : EngineTest(MakeHiddenWindow()) { SetIsDrawing(false); }
  ~WindowHostTest() override { SetIsDrawing(true); }

  void Push(SDL_Event event) { SDL_PushEvent(&event); }
  void PushButton(std::uint32_t type, int x, int y) {
    SDL_Event event{.type = type};
    event.button.button = SDL_BUTTON_LEFT;
    event.button.x = x;
    event.button.y = y;
    Push(event);
  }
  void PushFinger(std::uint32_t type, SDL_FingerID id, float x, float y) {
    SDL_Event event{.type = type};
    event.tfinger.fingerId = id;
    event.tfinger.x = x;
    event.tfinger.y = y;
    Push(event);
  }
  void PushWindow(std::uint8_t kind) {
    SDL_Event event{.type = SDL_WINDOWEVENT};
    event.window.event = kind;
    Push(event);
  }
};

TEST_F(WindowHostTest, MouseAndFingersBecomeTouches) {
  PushButton(SDL_MOUSEBUTTONDOWN, 30, 20);
  PushFinger(SDL_FINGERDOWN, 77, 0.5f, 0.25f);
  Run(0);
  ASSERT_EQ(Input::GetTouches().size(), 2u);
  // The mouse becomes finger 0, and SDL's finger 77 gets the next small number. SDL counts y from
  // the top and the engine from the bottom, so 20 becomes 320 - 20 = 300. Fingers come as
  // fractions of the window: 0.5 * 180 = 90 and 320 - 0.25 * 320 = 240.
  EXPECT_EQ(Input::GetTouches()[0].finger, 0);
  EXPECT_EQ(Input::GetTouches()[0].position, Vector2(30, 300));
  EXPECT_EQ(Input::GetTouches()[1].finger, 1);
  EXPECT_EQ(Input::GetTouches()[1].position, Vector2(90, 240));

  // Neither touch gets an event for its release, so the loss of focus must end them. It does not
  // pause the engine, unlike minimizing.
  PushWindow(SDL_WINDOWEVENT_FOCUS_LOST);
  Run(0.05);
  EXPECT_TRUE(Input::GetTouches().empty());
  EXPECT_FALSE(running->IsPaused());
}

TEST_F(WindowHostTest, MinimizingPausesAndClosingQuits) {
  PushWindow(SDL_WINDOWEVENT_MINIMIZED);
  Run(0);
  EXPECT_TRUE(running->IsPaused());
  PushWindow(SDL_WINDOWEVENT_RESTORED);
  Run(0);
  EXPECT_FALSE(running->IsPaused());
  Push({.type = SDL_QUIT});
  Run(0);
  EXPECT_TRUE(running->IsQuitting());
}

TEST_F(WindowHostTest, TypingArrivesAsTextAndKeys) {
  SDL_Event text{.type = SDL_TEXTEDITING};
  std::strcpy(text.edit.text, "ni");
  Push(text);
  Run(0);
  EXPECT_EQ(Input::GetComposition(), "ni");
  // Finished text takes the place of the composition, which must be empty afterwards.
  text = {.type = SDL_TEXTINPUT};
  std::strcpy(text.text.text, "你");
  Push(text);
  // The first press of v has no modifier and must not appear among the keys. Only the second, with
  // Ctrl, counts, as Paste.
  SDL_Event key{.type = SDL_KEYDOWN};
  key.key.keysym.sym = SDLK_v;
  Push(key);
  key.key.keysym.mod = KMOD_LCTRL;
  Push(key);
  Run(0);
  EXPECT_EQ(Input::GetTypedText(), "你");
  EXPECT_EQ(Input::GetComposition(), "");
  ASSERT_EQ(Input::GetKeys().size(), 1u);
  EXPECT_EQ(Input::GetKeys()[0].key, Key::Paste);
}

}  // namespace
}  // namespace racer::engine
