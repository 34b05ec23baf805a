/*
 * Declares the result screen and the row it uses to compare a value before and after. The dialog
 * copies a row prefab for each compared value, keeps the old and new numbers as two Values arrays,
 * and redraws the rows from them as the animation proceeds. Whether the attempt succeeded is read
 * from the response each time and is not stored separately.
 */
#pragma once

#include <array>
#include <vector>

#include "athletes/training/training_screens.h"
#include "core/dialog/dialog.h"

namespace racer::engine {
class CanvasGroup;
class Icon;
class ParticleSystem;
class Text;
}  // namespace racer::engine

namespace racer::athletes {

class UpgradeResScene;

// A value before and after a new star.
class AttrUpgradeItem : public engine::Component {
 public:
  // Negative grades are hidden.
  void Setup(const std::string& name, const std::string& oldText, const std::string& newText,
             int oldLevel, int newLevel);

 private:
  engine::Ref<engine::Text> fieldName, fieldOld, fieldNew;
  engine::Ref<engine::Icon> oldPowerLv, newPowerLv;

  BOOST_DESCRIBE_CLASS(AttrUpgradeItem, (Component), (), (),
                       (fieldName, fieldOld, fieldNew, oldPowerLv, newPowerLv))
};

class AthleteUpgradeResDialog : public core::Dialog<AthleteUpgradeResCtx> {
 public:
  void Show() override;
  // Does nothing until everything has been shown.
  void OnContinue();
  bool HandleBackEvent() override;
  void OnDestroyed() override;

 private:
  using Values = std::array<int, 4>;  // power, stat gain, skill level, grade of the power
  // Turns one side of the server's change into numbers for display, in the order given above.
  static Values GetValues(const pb::UpgradeStarChange& info);

  // Picks the title, the model's reaction and whether rows and stars are shown at all.
  bool IsSuccess() const { return dialogContext.Resp.upgradestarres(); }
  void InitData();
  void TitleAnim();
  void SetSuccessAttr();
  void SetAttr(int row, float proportion);
  void SuccessAnim();
  void ShowStar();
  void AllowToContinue();
  void AfterCreate();

  std::vector<engine::Ref<engine::RectTransform>> titles;  // [0] success, [1] failure
  engine::Ref<UpgradeResScene> scenePreb;
  engine::Ref<AttrUpgradeItem> attrPreb;
  engine::Ref<engine::SceneObject> attrContent;
  engine::Ref<engine::RectTransform> attrPanel;
  engine::Ref<engine::CanvasGroup> attrCanvas, bgCanvas;             // of the rows; of "Continue"
  std::vector<engine::Ref<engine::SceneObject>> startList;           // stars
  std::vector<engine::Ref<engine::RectTransform>> startContentList;  // slots of the stars
  engine::Ref<engine::ParticleSystem> starParticle;

  // The dialog's own copy of scenePreb, null until InitData and destroyed with the dialog.
  engine::Ref<UpgradeResScene> scene;
  // Two sequences, because the model may arrive at any point of the main one, or not at all. Both
  // are killed in OnDestroyed.
  engine::Tween anim, animalAnim;
  // One item for each row, in row order; empty after a failure.
  std::vector<engine::Ref<AttrUpgradeItem>> attrItems;
  Values oldAttrValue{}, newAttrValue{};
  // Set by the last step of anim, and checked by OnContinue.
  bool toContinue = false;

  BOOST_DESCRIBE_CLASS(AthleteUpgradeResDialog, (Dialog<AthleteUpgradeResCtx>), (OnContinue), (),
                       (titles, scenePreb, attrPreb, attrContent, attrPanel, attrCanvas, bgCanvas,
                        startList, startContentList, starParticle))
};

}  // namespace racer::athletes
