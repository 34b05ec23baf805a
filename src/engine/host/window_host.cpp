/*
 * Shows the game in an SDL window with an OpenGL ES 3 context and turns SDL's events into calls to
 * Input and Engine. Construction connects to the display, then creates the window, then the
 * context, and throws if one of these steps fails. In each frame, the engine calls PumpEvents,
 * which hands the queued events to Take and its handlers, and later Present. The mouse and the
 * touch fingers share one list that maps SDL's ids to small finger numbers. Positions reach Input
 * in pixels from the lower left, whereas SDL counts from the top.
 */
#include <SDL.h>
#include <dlfcn.h>

#include "engine/base/log.h"
#include "engine/data/asset_files.h"
#include "engine/data/images.h"
#include "engine/host/host.h"
#include "engine/input/input.h"
#include "engine/loop/engine.h"

namespace racer::engine {
namespace {

// The id of the mouse in the list of fingers, so that a drag with the left button takes the same
// path as a touch.
constexpr SDL_FingerID MouseFinger = -1;

// Returns nothing for keys that the interface does not use. Letters count only together with Ctrl,
// because plain letters arrive as text events.
std::optional<Key> ToKey(SDL_Keysym key) {
  const bool isControl = key.mod & KMOD_CTRL;
  switch (key.sym) {
    case SDLK_ESCAPE:
    case SDLK_AC_BACK:
      return Key::Back;
    case SDLK_RETURN:
    case SDLK_KP_ENTER:
      return Key::Enter;
    case SDLK_BACKSPACE:
      return Key::Backspace;
    case SDLK_DELETE:
      return Key::Delete;
    case SDLK_LEFT:
      return Key::Left;
    case SDLK_RIGHT:
      return Key::Right;
    case SDLK_UP:
      return Key::Up;
    case SDLK_DOWN:
      return Key::Down;
    case SDLK_HOME:
      return Key::Home;
    case SDLK_END:
      return Key::End;
    case SDLK_TAB:
      return Key::Tab;
    case SDLK_a:
      return isControl ? std::optional(Key::SelectAll) : std::nullopt;
    case SDLK_c:
      return isControl ? std::optional(Key::Copy) : std::nullopt;
    case SDLK_x:
      return isControl ? std::optional(Key::Cut) : std::nullopt;
    case SDLK_v:
      return isControl ? std::optional(Key::Paste) : std::nullopt;
    default:
      return std::nullopt;
  }
}

// Seconds that the machine has been suspended since it was started.
double SecondsAsleep() {
  const auto read = [](clockid_t clock) {
    timespec time{};
    clock_gettime(clock, &time);
    return static_cast<double>(time.tv_sec) + static_cast<double>(time.tv_nsec) * 1e-9;
  };
  // Only CLOCK_BOOTTIME advances during suspend, so the difference is the time asleep: 5000 s
  // since boot with 4400 s on the monotonic clock gives 600.
  return read(CLOCK_BOOTTIME) - read(CLOCK_MONOTONIC);
}

[[noreturn]] void Fail(const char* what) {
  throw std::runtime_error(fmt::format("{}: {}", what, SDL_GetError()));
}

// Returns only drivers that have a display. Otherwise, SDL might choose a driver that shows
// nothing.
std::string ChooseDrivers() {
  std::string drivers;
  for (const auto& [variable, driver] :
       {std::pair("DISPLAY", "x11"), {"WAYLAND_DISPLAY", "wayland"}}) {
    const char* const display = std::getenv(variable);
    // A variable that is set but empty counts as no display. If both are set, the result is
    // "x11,wayland", and SDL tries them in that order.
    if (display && *display) drivers += (drivers.empty() ? "" : ",") + std::string(driver);
  }
  return drivers;
}

// Xlib passes its own pointer types to these two handlers. They are declared as void*, because
// they are not used and the Xlib headers are not included.
int EndWithoutDisplay(void*) {
  LogError("The display is gone");
  std::_Exit(EXIT_FAILURE);
}
int EndWithoutWindow(void*, void*) {
  LogError("The display reports an error");
  std::_Exit(EXIT_FAILURE);
}

// Ends the process at once when the user logs out or another program destroys the window. Xlib
// would call exit while other threads are still running, and the local server might store
// incomplete data.
void WatchDisplay() {
  // RTLD_NOLOAD finds the library only if SDL has already loaded it. On Wayland without X11 the
  // handle can be null, and then no handler is installed.
  void* const library = dlopen("libX11.so.6", RTLD_LAZY | RTLD_NOLOAD);
  const auto watch = [library](const char* setter, auto* handler) {
    void* const found = library ? dlsym(library, setter) : nullptr;
    // Both setters take a handler and return the previous one of the same type, which is dropped
    // here.
    if (found) reinterpret_cast<decltype(handler) (*)(decltype(handler))>(found)(handler);
  };
  watch("XSetIOErrorHandler", &EndWithoutDisplay);
  watch("XSetErrorHandler", &EndWithoutWindow);
}

// Holds SDL's video subsystem for the lifetime of the host. The hints must come before the
// initialization, which reads the choice of driver.
struct Video {
  explicit Video(const std::string& title) {
    // Stops SDL from converting touches to mouse events and back.
    SDL_SetHint(SDL_HINT_MOUSE_TOUCH_EVENTS, "0");
    SDL_SetHint(SDL_HINT_TOUCH_MOUSE_EVENTS, "0");
    // Also reports the click that gives the window the focus.
    SDL_SetHint(SDL_HINT_MOUSE_FOCUS_CLICKTHROUGH, "1");
    SDL_SetHint(SDL_HINT_IME_SHOW_UI, "1");
    SDL_SetHint(SDL_HINT_APP_NAME, title.c_str());
    SDL_SetHint(SDL_HINT_VIDEODRIVER, ChooseDrivers().c_str());
    if (SDL_InitSubSystem(SDL_INIT_VIDEO) != 0) Fail("The display does not answer");
    // Must follow the initialization, because Xlib is not loaded earlier.
    WatchDisplay();
  }
  ~Video() { SDL_QuitSubSystem(SDL_INIT_VIDEO); }
};

class WindowHost : public Host {
 public:
  // Calls onConnected once the display has answered, but before a window appears. If a later step
  // throws, the members that already exist release what they hold.
  WindowHost(const std::string& title, Vector2 size, const std::function<void()>& onConnected)
      : video(title) {
    onConnected();
    // SDL needs these attributes before it creates the window, because the window's pixel format
    // depends on them.
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_PROFILE_MASK, SDL_GL_CONTEXT_PROFILE_ES);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MAJOR_VERSION, 3);
    SDL_GL_SetAttribute(SDL_GL_CONTEXT_MINOR_VERSION, 0);
    const Vector2 fitting = FitToDesktop(size);
    window.reset(
        SDL_CreateWindow(title.c_str(), SDL_WINDOWPOS_CENTERED, SDL_WINDOWPOS_CENTERED,
                         static_cast<int>(fitting.x), static_cast<int>(fitting.y),
                         SDL_WINDOW_OPENGL | SDL_WINDOW_RESIZABLE | SDL_WINDOW_ALLOW_HIGHDPI));
    if (!window) Fail("There is no window");
    // In window units, which can be larger than pixels on a dense display.
    SDL_SetWindowMinimumSize(window.get(), 180, 320);
    ShowIcon();
    context.reset(SDL_GL_CreateContext(window.get()));
    if (!context) Fail("The display cannot draw with OpenGL ES 3");
    // Present then waits for the screen's refresh where the driver supports it. Engine::Run also
    // sleeps between frames, so the frame rate does not depend on this alone.
    SDL_GL_SetSwapInterval(1);
    // SDL can start with text input switched on. Typed text is wanted only between StartTextInput
    // and StopTextInput.
    SDL_StopTextInput();
    SDL_DisableScreenSaver();  // players watch races for minutes without touching the screen
  }

  void PumpEvents() override {
    const double asleep = SecondsAsleep();
    // The exchange stores the new total, so one sleep is reported once. The threshold of a second
    // absorbs the tiny gap between the two clock readings.
    if (asleep - std::exchange(lastAsleep, asleep) > 1) {
      // The machine was asleep. The pause can only be reported now.
      Engine::Instance().Pause();
      // A minimized window stays paused after waking, until it is restored.
      if (!isMinimized) Engine::Instance().Resume();
    }
    SDL_Event event;
    while (SDL_PollEvent(&event)) Take(event);
  }
  void Present() override { SDL_GL_SwapWindow(window.get()); }
  bool HasGraphics() const override { return true; }
  Vector2 GetScreenSize() const override {
    int width = 0, height = 0;
    SDL_GetWindowSizeInPixels(window.get(), &width, &height);
    // At least 1, so that other code can divide by the size.
    return {std::max(width, 1), std::max(height, 1)};
  }

  std::string GetClipboard() const override {
    // SDL allocates the text, and it must be freed with SDL_free.
    const std::unique_ptr<char, void (*)(void*)> text(SDL_GetClipboardText(), SDL_free);
    return text ? text.get() : "";
  }
  void SetClipboard(const std::string& text) override { SDL_SetClipboardText(text.c_str()); }

  // Tells the input method where the text field is, in window units from the top. With a screen
  // 1280 pixels high and a scale of 2, a field at y 200 with height 80 has its top at (1280 - 200
  // - 80) / 2 = 500.
  void StartTextInput(const Rect& place) override {
    const float scale = PixelsPerPoint();
    const float top = GetScreenSize().y - place.y - place.height;
    const SDL_Rect rect{static_cast<int>(place.x / scale), static_cast<int>(top / scale),
                        static_cast<int>(place.width / scale),
                        static_cast<int>(place.height / scale)};
    SDL_SetTextInputRect(&rect);
    SDL_StartTextInput();
  }
  void StopTextInput() override { SDL_StopTextInput(); }

 private:
  void ShowIcon() {
    std::optional<Picture> icon = ReadPicture(ReadAssetFile("look/icon.png").value_or(""));
    // Without a readable icon, the window simply keeps the default one.
    if (!icon) return;
    const auto row = static_cast<std::ptrdiff_t>(icon->width) * 4;
    // Reverses the rows, because the image starts at the bottom and a surface at the top.
    std::vector<std::uint8_t> pixels;
    // Expects whole rows, so that end meets begin exactly. For 2 x 3 pixels, a row has 8 bytes,
    // and the loop copies bytes 16 to 23, then 8 to 15, then 0 to 7.
    for (auto end = icon->pixels.end(); end != icon->pixels.begin(); end -= row) {
      pixels.insert(pixels.end(), end - row, end);
    }
    // The surface points into pixels instead of copying them, so pixels must outlive it.
    // SDL_SetWindowIcon makes its own copy.
    const std::unique_ptr<SDL_Surface, void (*)(SDL_Surface*)> surface(
        SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), icon->width, icon->height, 32,
                                           static_cast<int>(row), SDL_PIXELFORMAT_RGBA32),
        SDL_FreeSurface);
    SDL_SetWindowIcon(window.get(), surface.get());
  }
  // Shrinks the size to fit the first display and keeps its proportions, but never enlarges it.
  // For 720 x 1280 on a usable area of 1920 x 1080, the room is 993.6 high, which gives a height
  // of 993 and a width of 558.
  static Vector2 FitToDesktop(Vector2 size) {
    SDL_Rect desktop;
    if (SDL_GetDisplayUsableBounds(0, &desktop) != 0) return size;
    // Leaves room for the window's frame.
    const Vector2 room(static_cast<float>(desktop.w), static_cast<float>(desktop.h) * 0.92f);
    // Rounds the width down from the whole height. A window that is wider than its design by a
    // fraction of a pixel would get the views that are meant for tablets.
    const float height = std::floor(size.y * std::min({1.0f, room.x / size.x, room.y / size.y}));
    return {std::floor(height * size.x / size.y), height};
  }

  // Window units differ from pixels on dense displays: 640 units across 1280 pixels give 2. The
  // factor serves both axes.
  float PixelsPerPoint() const {
    int width = 1;
    SDL_GetWindowSize(window.get(), &width, nullptr);
    return GetScreenSize().x / static_cast<float>(std::max(width, 1));
  }
  Vector2 FromMouse(int x, int y) const {
    return {static_cast<float>(x) * PixelsPerPoint(),
            GetScreenSize().y - static_cast<float>(y) * PixelsPerPoint()};
  }

  void Take(const SDL_Event& event) {
    switch (event.type) {
      case SDL_QUIT:
        // Only sets a flag, so the remaining events and this frame are still processed.
        return Engine::Instance().Quit();
      case SDL_WINDOWEVENT:
        return TakeWindowEvent(event.window.event);
      case SDL_KEYDOWN:
        // SDL repeats this event while a key is held, and the repeats are passed on, too.
        if (const auto key = ToKey(event.key.keysym)) {
          Input::FeedKey({*key, (event.key.keysym.mod & KMOD_SHIFT) != 0});
        }
        return;
      case SDL_TEXTINPUT:
        // The finished text replaces the composition, which would otherwise still be shown beside
        // it.
        Input::FeedComposition("");
        return Input::FeedText(event.text.text);
      case SDL_TEXTEDITING:
        return Input::FeedComposition(event.edit.text);
      default:
        TakePointer(event);
    }
  }

  void TakeWindowEvent(int kind) {
    if (kind == SDL_WINDOWEVENT_MINIMIZED) {
      isMinimized = true;
      Engine::Instance().Pause();
    } else if (kind == SDL_WINDOWEVENT_RESTORED || kind == SDL_WINDOWEVENT_MAXIMIZED) {
      isMinimized = false;
      Engine::Instance().Resume();
    } else if (kind == SDL_WINDOWEVENT_FOCUS_LOST) {
      // Cancels the touches before their ids are forgotten. Feed then ignores later moves and
      // releases of these fingers, because it no longer knows them.
      Input::CancelTouches();
      fingers.clear();
    }
  }

  void TakePointer(const SDL_Event& event) {
    switch (event.type) {
      case SDL_MOUSEBUTTONDOWN:
      case SDL_MOUSEBUTTONUP: {
        if (event.button.button != SDL_BUTTON_LEFT) return;
        const bool isDown = event.type == SDL_MOUSEBUTTONDOWN;
        // Captures the mouse, so that a drag continues outside the window.
        SDL_CaptureMouse(isDown ? SDL_TRUE : SDL_FALSE);
        return Feed(MouseFinger, isDown ? TouchPhase::Began : TouchPhase::Ended,
                    FromMouse(event.button.x, event.button.y));
      }
      case SDL_MOUSEMOTION: {
        const Vector2 position = FromMouse(event.motion.x, event.motion.y);
        // With the left button up, motion only moves the pointer and belongs to no touch.
        if (event.motion.state & SDL_BUTTON_LMASK) {
          return Feed(MouseFinger, TouchPhase::Moved, position);
        }
        return Input::FeedHover(position);
      }
      case SDL_MOUSEWHEEL:
        // The precise values keep fractions of a line, which touchpads report.
        return Input::FeedScroll({event.wheel.preciseX, event.wheel.preciseY});
      case SDL_FINGERDOWN:
      case SDL_FINGERUP:
      case SDL_FINGERMOTION: {
        const TouchPhase phase = event.type == SDL_FINGERDOWN ? TouchPhase::Began
                                 : event.type == SDL_FINGERUP ? TouchPhase::Ended
                                                              : TouchPhase::Moved;
        // SDL gives touch positions as fractions of the window. On 720 x 1280 pixels, (0.25, 0.1)
        // becomes (180, 1152).
        return Feed(event.tfinger.fingerId, phase,
                    Vector2(event.tfinger.x, 1 - event.tfinger.y) * GetScreenSize());
      }
      default:
        return;
    }
  }

  // Fingers get the lowest free numbers, so that the first one down is always finger 0.
  void Feed(SDL_FingerID id, TouchPhase phase, Vector2 position) {
    auto finger = std::find(fingers.begin(), fingers.end(), std::optional(id));
    if (finger == fingers.end()) {
      // A finger that is not in the list can only enter it with a press.
      if (phase != TouchPhase::Began) return;
      // Reuses a free slot before adding one. If ids 7 and 9 hold numbers 0 and 1 and 7 is lifted,
      // the next finger gets 0, and 9 keeps 1.
      finger = std::find(fingers.begin(), fingers.end(), std::nullopt);
      if (finger == fingers.end()) finger = fingers.insert(finger, std::nullopt);
      *finger = id;
    }
    Input::FeedTouch(static_cast<int>(finger - fingers.begin()), phase, position);
    // Empties the slot but does not erase it, because that would renumber the fingers behind it.
    if (phase == TouchPhase::Ended) finger->reset();
  }

  // Must stay before window and context. Members are destroyed in reverse order, so the context
  // goes first, then the window, then SDL's video.
  Video video;
  std::unique_ptr<SDL_Window, void (*)(SDL_Window*)> window{nullptr, SDL_DestroyWindow};
  std::unique_ptr<void, void (*)(SDL_GLContext)> context{nullptr, SDL_GL_DeleteContext};
  std::vector<std::optional<SDL_FingerID>> fingers;  // by finger number; empty when lifted
  // Starts with the current total, so that sleep before the program started is not reported.
  double lastAsleep = SecondsAsleep();
  bool isMinimized = false;
};

}  // namespace

std::unique_ptr<Host> MakeWindowHost(const std::string& title, Vector2 size,
                                     const std::function<void()>& onConnected) {
  return std::make_unique<WindowHost>(title, size, onConnected);
}

}  // namespace racer::engine
