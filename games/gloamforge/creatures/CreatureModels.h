#pragma once

#include "games/gloamforge/creatures/Rig.h"
#include "games/gloamforge/logic/rules/MobKind.h"

/// The creatures of the night and of the deep. All of a kind share one mesh, and all kinds two materials.
namespace Zuvo::Games::Gloamforge::CreatureModels
{

enum class Shape : uint8_t { Hisser, BoneArcher, Weaver, Watcher, NightFlyer, Bat, Listener, Wailer, FlameSpirit, BlackBone, Shell };

bool IsCreature(Logic::MobKind kind);
/// Kinds that aren't creatures look like night flyers. Bats aren't among the stage's kinds.
Shape ShapeOf(Logic::MobKind kind);

/// A creature with its bones to turn. Bones that its shape doesn't have are null; the others live as long as `Root`.
struct Parts : Figure
{
    CreatureModels::Shape Shape{};
    Object *Body = nullptr, *Chest = nullptr, *Head = nullptr, *Jaw = nullptr, *Eyes = nullptr, *Mouth = nullptr, *MouthFire = nullptr;
    Object *ArmL = nullptr, *ForeL = nullptr, *ArmR = nullptr, *ForeR = nullptr;
    Object *LegL = nullptr, *ShinL = nullptr, *LegR = nullptr, *ShinR = nullptr;
    Object *WingL = nullptr, *WingL2 = nullptr, *WingR = nullptr, *WingR2 = nullptr, *Tail = nullptr, *Abdomen = nullptr;
    Object *FeelerL = nullptr, *FeelerL2 = nullptr, *FeelerR = nullptr, *FeelerR2 = nullptr;
    Object *Bow = nullptr, *StringTop = nullptr, *StringBottom = nullptr, *Nock = nullptr, *Blade = nullptr;
    Object *RingA = nullptr, *RingB = nullptr, *Lid = nullptr, *Glint = nullptr;
    std::vector<Object*> Legs;                      ///< A hisser's four: front left, front right, back left, back right.
    std::vector<Object*> Upper, Lower;              ///< A weaver's eight: the left ones first, from the front.
    std::vector<Object*> Tendrils, TendrilTips;     ///< A wailer's nine, in rows from the front left.

    Vec3 BodyRest{0.0f}, HeadRest{0.0f};
    float Unit = 0.0f;      ///< Metres that a sixteenth in its plan is long.
    float Height = 0.0f;    ///< Metres.

    /// What its lit and its shining boxes are multiplied with.
    void Tint(const Color& lit, const Color& glow) const;
    /// The same for its ghostly ones, if it has any.
    void Faint(const Color& faint) const;
};

Parts Build(Object& parent, Shape shape);
inline Parts Build(Object& parent, Logic::MobKind kind) { return Build(parent, ShapeOf(kind)); }

/// For whatever else is painted with a creature's skin.
const std::shared_ptr<Zuvo::Material>& Material();
const std::shared_ptr<Zuvo::Material>& GlowMaterial();

}
