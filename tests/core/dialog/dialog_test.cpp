/*
 * Checks how dialogs stack, hide, close and report failures, both for small dialogs made here and
 * for the real message box, toast and reconnect box. The fixture builds a PlainDialog from
 * template text and calls Show on it, while other tests go through core::Open or OpenNamed, which
 * load by class or name through the installed pipeline. Both ways feed one static list of open
 * dialogs, which the tests query by name, count or top and which the fixture empties after each
 * test. Tests keep dialogs in Ref, which turns false once the object is destroyed, and use Run to
 * let animations and timers advance.
 */
#include "app/logged_errors.h"
#include "core/audio/audio_controller.h"
#include "core/dialog/common_msg_dialog.h"
#include "core/dialog/dialog_pipeline.h"
#include "core/dialog/reconnect_dialog.h"
#include "core/dialog/tips_dialog.h"
#include "engine/data/localisation.h"
#include "engine/data/type_description.h"
#include "engine/text/text.h"
#include "engine/ui/canvas_group.h"
#include "engine/ui/screen_points.h"
#include "support/temporary_asset.h"
#include "support/widget_test.h"

namespace racer::core {

// Records what happens to it.
class PlainDialog : public Dialog<> {
 public:
  // Counts the ends of the opening animation, so a test can tell "not yet" (0) from "once" (1).
  int completions = 0;
  // Runs inside OnClosed. It may be empty, open or close other dialogs, or throw.
  std::function<void()> onClosed;

  void HideOthers() { InactiveOtherDialog(*this); }
  void ShowOthers() { ActiveOtherDialog(*this); }

 protected:
  void OnShowComplete() override { ++completions; }
  void OnClosed() override {
    if (onClosed) onClosed();
  }

 private:
  BOOST_DESCRIBE_CLASS(PlainDialog, (Dialog<>), (), (), ())
};
RACER_COMPONENT(PlainDialog);

// A dialog whose author has forgotten to call Dialog::Show.
class ForgetfulDialog : public Dialog<> {
  // The empty override means that the base Show never runs, which OpenNamed has to notice and log.
  void Show() override {}
  BOOST_DESCRIBE_CLASS(ForgetfulDialog, (Dialog<>), (), (), ())
};
RACER_COMPONENT(ForgetfulDialog);

namespace {

using engine::Ref;

class DialogTest : public test::WidgetTest {
 protected:
  // The list of open dialogs is static and outlives the fixture, so a dialog left open here would
  // otherwise count in the next test.
  ~DialogTest() override { Dialog<>::ClearAllDialogs(); }

  // Builds a dialog around `content`, which becomes the children of its root. The canvas starts at
  // order 10, so the first dialog opened keeps 10 and later ones are raised above it. The result
  // is a plain reference, so callers that go on after a close store it in a Ref.
  PlainDialog& Open(const std::string& name, const std::string& content = {}) {
    std::vector<std::string> problems;
    engine::SceneObject* source = engine::ReadTemplate(
        "<Object rect='stretch'><Canvas order='10'/><PlainDialog/>" + content + "</Object>", name,
        problems);
    EXPECT_EQ(problems, std::vector<std::string>());
    auto* dialog = engine::Instantiate(*source).GetComponent<PlainDialog>();
    // The source was needed for the copy alone. Left in the scene, it would be a second
    // PlainDialog that was never shown.
    engine::Destroy(source);
    // All these dialogs share one class, so the name is what lets lookups such as
    // CheckDialogShowing("MailDialog") tell them apart. It is set before Show puts the dialog
    // among the open ones.
    dialog->GetObject().SetName(name);
    dialog->Show();
    return *dialog;
  }
  // Taps the centre of the named child, which must exist and have a rect. The half second that
  // follows gives the tap's effects, such as a closing dialog, time to finish.
  void TapOn(Dialog<>& dialog, const std::string& name) {
    const engine::RectTransform& rect = *dialog.GetObject().Find(name)->GetRect();
    Tap(engine::LocalToScreen(rect, nullptr, rect.GetLocalRect().Center()));
    Run(0.5);
  }
  // Reads a text in the topmost open dialog. "Dialog" is only part of a name and so matches
  // TipsDialog, MailDialog and others. The result is empty when nothing is open, but an open
  // dialog must have the named child with a Text.
  static std::string ReadTop(const std::string& name) {
    Dialog<>* dialog = Dialog<>::GetShowingDialog("Dialog");
    return dialog ? dialog->GetObject().Find(name)->GetComponent<engine::Text>()->GetText() : "";
  }
};

TEST_F(DialogTest, OpensOnTopAndKeepsOrderOfOthers) {
  // Each dialog goes one above the highest so far: 10, 11 and 12.
  Ref<PlainDialog> first = &Open("ShopDialog"), second = &Open("MailDialog"),
                   third = &Open("MailDetailDialog");
  EXPECT_EQ(first->GetCanvas().GetOrder(), 10);
  EXPECT_EQ(third->GetCanvas().GetOrder(), 12);

  third->HideOthers();
  EXPECT_FALSE(first->GetObject().IsActive());
  third->ShowOthers();
  EXPECT_TRUE(first->GetObject().IsActive());

  bool wasThere = false;
  // The callback must run between two steps: the dialog has already left the list, but its object
  // still exists. wasThere becomes true only if both hold, and the object is gone when CloseWith
  // returns.
  second->CloseWith([&] { wasThere = second && !Dialog<>::CheckDialogShowing("MailDialog"); });
  EXPECT_TRUE(wasThere);
  EXPECT_FALSE(second);
  EXPECT_EQ(Dialog<>::GetShowingDialog("Dialog"), third.Get());
  EXPECT_EQ(Dialog<>::CheckDialogShowingCount(), 2);

  // A change of scene destroys dialogs without closing them.
  engine::Destroy(&third->GetObject());
  // The destroyed dialog still counts here, first and third making 2, whereas the lookup by name
  // on the next line passes over it and finds first.
  EXPECT_EQ(Dialog<>::CheckDialogShowingCount(), 2);
  EXPECT_EQ(Dialog<>::GetShowingDialog("Dialog"), first.Get());
  // The order follows from the highest living dialog: first has 10, so the new one gets 11 and not
  // 13.
  EXPECT_EQ(Open("NewsDialog").GetCanvas().GetOrder(), 11);
}

TEST_F(DialogTest, ShowingOthersLeavesCoveredDialogHidden) {
  const Ref<PlainDialog> covered = &Open("HostDialog");
  // kStack hides the dialog beneath, so HostDialog is covered from here on.
  const Ref<Dialog<>> machine =
      core::Open<CommonMsgDialog>(CommonMsgDialogCtx(), DialogShowOption::kStack);
  const Ref<PlainDialog> prize = &Open("PrizeDialog");
  prize->HideOthers();
  EXPECT_FALSE(machine->GetObject().IsActive());
  // Undoing HideOthers must not simply activate everything: the machine comes back, but the host
  // stays hidden because the machine still covers it.
  prize->ShowOthers();
  EXPECT_TRUE(machine->GetObject().IsActive());
  EXPECT_FALSE(covered->GetObject().IsActive());
  // The covering dialog closes while another lies above it. The host must still be visible once
  // both are gone, whichever closes first.
  machine->Close();
  prize->Close();
  EXPECT_TRUE(covered->GetObject().IsActive());
}

TEST_F(DialogTest, FailureToOpenLeavesOthersUnchanged) {
  // This root has neither the Canvas nor the rect that Open gives its dialogs, so opening fails
  // after the template has been found.
  const test::TemporaryAsset spoilt("templates/Dialogs/PlainDialog.xml",
                                    "<Object name='PlainDialog'><PlainDialog/></Object>");
  const Ref<PlainDialog> below = &Open("ShopDialog");
  // kStack would normally hide the dialog below. The failure must come before that, or be undone,
  // or the player would face an empty screen.
  EXPECT_THROW(core::OpenNamed("PlainDialog", DialogShowOption::kStack), engine::MissingObject);
  // The toast that reports the failure is open by now, yet GetTop still returns the shop, because
  // toasts stay outside the order of dialogs.
  EXPECT_EQ(Dialog<>::GetTop(), below.Get());
  EXPECT_TRUE(below->GetObject().IsActive());
  EXPECT_TRUE(IsOpen<TipsDialog>()) << "must tell the player that the dialog failed";
}

TEST_F(DialogTest, LogsMissingCallOfShow) {
  // Apart from the missing call the template is complete, so the single expected log entry can
  // have no other cause.
  const test::TemporaryAsset forgetful(
      "templates/Dialogs/ForgetfulDialog.xml",
      "<Object name='F' rect='stretch'><Canvas/><ForgetfulDialog/></Object>");
  app::LoggedErrors errors;
  core::OpenNamed("ForgetfulDialog");
  EXPECT_THAT(errors.Take(),
              testing::ElementsAre(testing::HasSubstr("does not call Dialog::Show")));
}

// The two callbacks interfere with closing on purpose: one throws, the other opens a message box
// and closes a dialog that CloseAllDialogs handles too. Each dialog must still report its closing
// once, hence 2 closings, and nothing may be open at the end.
TEST_F(DialogTest, CloseAllClosesEachOnceAndOpensNone) {
  const Ref<PlainDialog> below = &Open("ShopDialog", "<Object name='view'/>"), top = &Open("Mail");
  int closings = 0;
  below->onClosed = [&closings, below] {
    ++closings;
    // OnClosed may still use the children, so the dialog has to be active in the scene when it
    // runs, even with another dialog above it.
    EXPECT_TRUE(below->GetObject().Find("view")->IsActiveInHierarchy());
    throw std::runtime_error("must not stop the others");
  };
  top->onClosed = [&closings, below] {
    ++closings;
    // Opening is refused while all dialogs are being closed, otherwise the count below would be 1.
    core::Open<CommonMsgDialog>(CommonMsgDialogCtx());
    below->Close();
  };
  Dialog<>::CloseAllDialogs();
  EXPECT_FALSE(below);
  EXPECT_FALSE(top);
  EXPECT_EQ(closings, 2);
  // The exception is recorded as one failure and does not leave CloseAllDialogs.
  EXPECT_EQ(TakeFailures().size(), 1u);
  EXPECT_EQ(Dialog<>::CheckDialogShowingCount(), 0);
  // The refusal ends with CloseAllDialogs, so a normal open works again.
  EXPECT_TRUE(core::Open<CommonMsgDialog>(CommonMsgDialogCtx()));
}

TEST_F(DialogTest, UrgentMessageBoxStaysOnTop) {
  CommonMsgDialogCtx trouble;
  // A box with this order is exempt from the usual stacking: later dialogs open beneath it, and
  // neither HideOthers nor kStack hides it.
  trouble.SortingOrder = CommonMsgDialogCtx::OrderAboveAll;
  const Ref<Dialog<>> box = core::Open<CommonMsgDialog>(trouble);
  const Ref<PlainDialog> later = &Open("ShopDialog");
  EXPECT_LT(later->GetCanvas().GetOrder(), box->GetCanvas().GetOrder());
  later->HideOthers();
  EXPECT_TRUE(box->GetObject().IsActive());
  const Ref<Dialog<>> last =
      core::Open<CommonMsgDialog>(CommonMsgDialogCtx(), DialogShowOption::kStack);
  EXPECT_TRUE(box->GetObject().IsActive());
  EXPECT_FALSE(later->GetObject().IsActive());
  last->Close();
  EXPECT_TRUE(later->GetObject().IsActive());
  // The box on top uses up the back key, so the request counts as handled while the shop beneath
  // stays open.
  EXPECT_TRUE(Dialog<>::ProcessEscapeRequest());
  EXPECT_TRUE(later);
}

TEST_F(DialogTest, OpeningAnimationRunsWhileTimeIsStopped) {
  // Opening animates a child called frameImage, growing it from scale 0. The second dialog has no
  // such child and therefore completes without waiting.
  Ref<PlainDialog> popup = &Open("A",
                                 "<Object name='background' active='false'/>"
                                 "<Object name='frameImage'><CanvasGroup/></Object>");
  Ref<PlainDialog> view = &Open("B");
  const engine::SceneObject& frame = *popup->GetObject().Find("frameImage");
  // The template has the background inactive, so opening the dialog must have switched it on.
  EXPECT_TRUE(popup->GetObject().Find("background")->IsActive());
  EXPECT_EQ(frame.GetTransform().GetLocalScale(), engine::Vector3(0, 0, 1));
  // Dialogs also open while the game is paused, so the animation has to advance although scaled
  // time stands still.
  engine::Time::SetScale(0);
  Run(0.1);
  EXPECT_EQ(popup->completions, 0);
  EXPECT_EQ(view->completions, 1);
  // 0.25 s have now passed. At 0.1 s the animation was still running, so its end lies between the
  // two.
  Run(0.15);
  EXPECT_EQ(frame.GetTransform().GetLocalScale(), engine::Vector3(1));
  EXPECT_EQ(frame.GetComponent<engine::CanvasGroup>()->GetAlpha(), 1);
  EXPECT_EQ(popup->completions, 1);
  // The scale is global and would otherwise stay at 0 after this test.
  engine::Time::SetScale(1);
}

TEST_F(DialogTest, TemplateBindsCloseButton) {
  Ref<PlainDialog> popup =
      &Open("A", "<Use template='kit/popup' name='frameImage' close='Close'/>");
  // Lets the opening animation end first, since a button inside a frame that is still growing may
  // not be where the tap lands.
  Run(0.5);
  TapOn(*popup, "closeBtn");
  EXPECT_FALSE(popup);
}

// Loads only PlainDialog, and records which dialogs open and close.
struct NotingPipeline : IDialogPipeline {
  engine::Camera* GetRenderCamera() const override { return nullptr; }
  // Returning null for other names makes core::Open return an empty result, which shows that the
  // installed pipeline is the one asked.
  Dialog<>* LoadDialog(std::string_view name) override {
    if (name != "PlainDialog") return nullptr;
    engine::SceneObject& made = engine::SceneObject::CreateRect("PlainDialog");
    made.AddComponent<engine::Canvas>();
    return &made.AddComponent<PlainDialog>();
  }
  void OpenDialog(Dialog<>& dialog) override { notes += "+" + dialog.GetName(); }
  // A pipeline has to destroy the dialog itself. The name is noted first because it cannot be read
  // afterwards.
  void CloseDialog(Dialog<>& dialog) override {
    notes += "-" + dialog.GetName();
    engine::Destroy(&dialog.GetObject());
  }
  std::string notes;
};

TEST_F(DialogTest, UsesInstalledPipeline) {
  const auto pipeline = std::make_shared<NotingPipeline>();
  // Startup returns the pipeline that it replaces, which is put back below so that later dialogs
  // load from templates again. The shared pointer kept here lets the notes be read after the swap.
  const auto usual = DialogUtil::Startup(pipeline);
  EXPECT_FALSE(core::Open<CommonMsgDialog>(CommonMsgDialogCtx()));
  ASSERT_TRUE(OpenNamed("PlainDialog"));
  CloseNamed("PlainDialog");
  DialogUtil::Startup(usual);
  EXPECT_EQ(pipeline->notes, "+PlainDialog-PlainDialog");
  EXPECT_TRUE(core::Open<CommonMsgDialog>(CommonMsgDialogCtx()));
}

TEST_F(DialogTest, FailureToOpenLeavesNoObjects) {
  // Counting root objects before and after shows that a refused dialog leaves no half-made object
  // behind.
  const std::size_t roots = engine::Scene::Instance().GetRoots().size();
  EXPECT_EQ(OpenNamed(""), nullptr);
  EXPECT_EQ(OpenNamed("../NoSuchDialog"), nullptr);
  // TipsDialog needs a context of its own type, so both a context of another type and none at all
  // are refused.
  EXPECT_EQ(OpenNamed("TipsDialog", CommonMsgDialogCtx()), nullptr);
  EXPECT_EQ(OpenNamed("TipsDialog"), nullptr);
  EXPECT_EQ(engine::Scene::Instance().GetRoots().size(), roots);
}

TEST_F(DialogTest, BackKeyClosesTopDialogAndRevealsOthers) {
  // With nothing open the key is not handled, and the caller may use it for something else.
  EXPECT_FALSE(Dialog<>::ProcessEscapeRequest());
  std::string answer;
  CommonMsgDialogCtx first, second;
  first.BtnTxtPositive = "Go on";
  second.BtnTxtNegative = "No";
  second.NegativeAction = [&] { answer = "no"; };
  // The expected answer is just "no": the back key acts like the negative button and does not run
  // this action as well.
  second.onCloseAction = [&] { answer += ", closed"; };
  const Ref<Dialog<>> below = core::Open<CommonMsgDialog>(first);
  const Ref<Dialog<>> top = core::Open<CommonMsgDialog>(second, DialogShowOption::kStack);
  EXPECT_FALSE(below->GetObject().IsActive());
  const int soundsBefore = AudioController::GetShotCount();
  EXPECT_TRUE(Dialog<>::ProcessEscapeRequest());
  EXPECT_FALSE(top);
  // Closing by key makes exactly one sound.
  EXPECT_EQ(AudioController::GetShotCount(), soundsBefore + 1);
  EXPECT_EQ(answer, "no");
  EXPECT_TRUE(below->GetObject().IsActive());
  EXPECT_TRUE(Dialog<>::ProcessEscapeRequest());
  EXPECT_FALSE(below) << "the back key must close a notice with one button";
  first.SortingOrder = CommonMsgDialogCtx::OrderAboveAll;
  const Ref<Dialog<>> trouble = core::Open<CommonMsgDialog>(first);
  EXPECT_TRUE(Dialog<>::ProcessEscapeRequest());
  EXPECT_TRUE(trouble) << "the back key must not close the connection error";
}

// Each place that opens a dialog must find its template and pass the right context.
TEST_F(DialogTest, EveryOpenerMatchesItsTemplate) {
  // Goes through the list of places that open dialogs, so a renamed template or a changed context
  // shows up here and not when a player first opens the dialog.
  for (const DialogOpener& opener : GetDialogOpeners()) {
    SCOPED_TRACE(opener.dialog);
    const auto* dialog = engine::FindTemplate<Dialog<>>(fmt::format("Dialogs/{}", opener.dialog));
    if (!dialog) {
      ADD_FAILURE() << "no template with this name contains a dialog";
      continue;
    }
    // typeid of the dereferenced pointer gives the actual class and not Dialog<>.
    EXPECT_EQ(engine::detail::TypeName(typeid(*dialog)), opener.dialog)
        << "the class and its template must have the same name";
    const std::type_info* wanted = dialog->GetContextType();
    // Either the dialog wants a context and the opener passes that very type, or it wants none and
    // the opener passes none.
    EXPECT_TRUE(wanted ? opener.context && *opener.context == *wanted : !opener.context)
        << "the dialog expects " << (wanted ? engine::detail::TypeName(*wanted) : "no context");
  }
}

TEST_F(DialogTest, OneToastAtATimeForFourSeconds) {
  TipsDialog::ShowDialog("sent");
  Ref<Dialog<>> first = Dialog<>::GetShowingDialog("TipsDialog");
  Run(3);
  // Repeating the same text neither opens a second toast nor restarts the time: the first one
  // still ends 4 s after it appeared, before 3 + 1.1 = 4.1 s.
  TipsDialog::ShowDialog("sent");
  EXPECT_TRUE(first);
  Run(1.1);
  EXPECT_FALSE(first);

  TipsDialog::ShowDialog("sent");
  Run(3);
  // A different text takes over the place of the old one and gets its full 4 s: it is still there
  // after 3.9 s and gone after 4.1 s.
  TipsDialog::ShowDialog("sent", "mail");
  EXPECT_EQ(Dialog<>::CheckDialogShowingCount(), 1);
  Run(3.9);
  EXPECT_EQ(ReadTop("tipsTitle"), "mail");
  Run(0.2);
  EXPECT_EQ(Dialog<>::CheckDialogShowingCount(), 0);
}

TEST_F(DialogTest, ToastDoesNotAffectDialogOrder) {
  PlainDialog& below = Open("ShopDialog");
  TipsDialog::ShowDialog("sent");
  const Ref<Dialog<>> toast = Dialog<>::GetShowingDialog("TipsDialog");
  const Ref<PlainDialog> above = &Open("MailDialog");
  // The toast opened in between, but the new dialog still gets 10 + 1 = 11, while the toast
  // remains above it.
  EXPECT_EQ(above->GetCanvas().GetOrder(), below.GetCanvas().GetOrder() + 1);
  EXPECT_GT(toast->GetCanvas().GetOrder(), above->GetCanvas().GetOrder());
  above->HideOthers();
  EXPECT_FALSE(below.GetObject().IsActive());
  EXPECT_TRUE(toast->GetObject().IsActive());
  TipsDialog::ShowDialog("sent again");
  // The back key skips the toast, although it lies on top, and closes the mail dialog.
  EXPECT_TRUE(Dialog<>::ProcessEscapeRequest());
  EXPECT_FALSE(above);
  Run(TipsDialog::DefaultShowTime + 0.1);
  EXPECT_EQ(Dialog<>::CheckDialogShowingCount(), 1);
}

TEST_F(DialogTest, DialogsDarkenTheSceneOnce) {
  const std::string dim = "<Object name='background' rect='stretch'/>";
  const Ref<PlainDialog> dialogs[] = {&Open("ShopDialog", dim), &Open("MailDialog", dim),
                                      &Open("NewsDialog"), &Open("ChatDialog", dim)};
  // Draws one sign per dialog in the order of opening: '#' for an active background, '.' for one
  // that is hidden, missing or closed.
  const auto read = [&] {
    std::string text;
    for (const Ref<PlainDialog>& dialog : dialogs) {
      const auto* background = dialog ? dialog->GetObject().Find("background") : nullptr;
      text += background && background->IsActive() ? '#' : '.';
    }
    return text;
  };
  // Only the highest dialog with a background shows it. Several at once would darken the scene
  // again and again.
  EXPECT_EQ(read(), "...#");
  dialogs[1]->Close();
  EXPECT_EQ(read(), "...#");
  dialogs[3]->Close();
  // The news dialog is now on top but has no background, and the mail dialog is closed, so the
  // shop takes over the darkening.
  EXPECT_EQ(read(), "#...");
}

TEST_F(DialogTest, MessageBoxClosesBeforeItsActionRuns) {
  std::vector<std::string> events;
  CommonMsgDialogCtx ctx;
  ctx.Msg = "Leave?";
  ctx.BtnTxtPositive = "Leave";
  ctx.PositiveAction = [&] {
    // Looks at the list when the action runs. "leave" proves that the box had gone by then, so the
    // action could open dialogs of its own.
    events.push_back(Dialog<>::CheckDialogShowing("CommonMsgDialog") ? "open" : "leave");
  };
  ctx.OnCloseEvent = [&] { events.push_back("closed"); };
  ctx.SortingOrder = 0;
  core::Open<core::CommonMsgDialog>(ctx);
  Run(0.5);
  Ref<Dialog<>> box = Dialog<>::GetShowingDialog("CommonMsgDialog");
  EXPECT_EQ(box->GetCanvas().GetOrder(), 0);
  EXPECT_EQ(ReadTop("message"), "Leave?");
  EXPECT_EQ(box->GetObject().Find("ribbon")->Find("label")->GetComponent<engine::Text>()->GetText(),
            engine::Localise("label_confirm"));
  // No negative text was given, so that button is hidden. Without ShowCloseBtn there is no close
  // button either, and a tap outside has no effect.
  EXPECT_FALSE(box->GetObject().Find("negativeBtn")->IsActive());
  EXPECT_FALSE(box->GetObject().Find("closeBtn")->IsActive());
  Tap({5, 5});  // outside the box
  EXPECT_TRUE(box);
  TapOn(*box, "positiveBtn");
  EXPECT_EQ(events, (std::vector<std::string>{"closed", "leave"}));

  // The same flag also allows closing with a tap outside the box. The last event is then "closed",
  // so the positive action did not run.
  ctx.ShowCloseBtn = true;
  core::Open<core::CommonMsgDialog>(ctx);
  Run(0.5);
  Tap({5, 5});
  EXPECT_FALSE(Dialog<>::CheckDialogShowing("CommonMsgDialog"));
  EXPECT_EQ(events.back(), "closed");
}

TEST_F(DialogTest, ReconnectDialogKeepsItsFirstAction) {
  std::string tried;
  ReconnectDialog::ShowDialog([&] { tried += "first"; });
  // The box is already open, so this call neither opens another nor replaces the action. One tap
  // runs "first" and leaves no dialog.
  ReconnectDialog::ShowDialog([&] { tried += "second"; });
  Run(0.5);
  EXPECT_EQ(ReadTop("message"), engine::Localise("info_connect_error"));
  TapOn(*Dialog<>::GetShowingDialog("ReconnectDialog"), "refreshBtn");
  EXPECT_EQ(tried, "first");
  EXPECT_EQ(Dialog<>::CheckDialogShowingCount(), 0);
}

}  // namespace
}  // namespace racer::core
