#pragma once

#include <array>

#include "engine/world/Object.h"

// Anomalies that stand upright. Each builds itself below a parent, faces +z, and hands out what motions move; that lives as
// long as its `Root`. Limbs hang straight down from their joints: a negative pitch swings them forward.
namespace Zuvo::Games::Scp
{

struct Humanoid
{
    Object *Root, *Body, *Head;
    Object *ArmL, *ArmR, *LegL, *LegR;
    Object *ShinL = nullptr, *ShinR = nullptr;    ///< Where there are knees.
};

struct ShyGuyModel
{
    struct Parts : Humanoid
    {
        Object *ForeL, *ForeR, *Jaw;
    };
    static Parts Build(Object& parent);
};

/// Glows: it is only seen by night vision.
struct SleepKillerModel
{
    using Parts = Humanoid;
    static Parts Build(Object& parent);
};

struct StaffModel
{
    using Parts = Humanoid;
    static Parts Build(Object& parent);
};

struct DoctorModel
{
    struct Parts
    {
        Object *Root, *Robe, *Head, *ArmL, *ArmR;
    };
    static Parts Build(Object& parent);
};

struct OldManModel
{
    struct Parts : Humanoid
    {
        Object* Pool;    ///< A metre across: scale it.
    };
    static Parts Build(Object& parent);
};

struct HauntModel
{
    using Parts = Humanoid;
    static Parts Build(Object& parent);
};

/// Its colours have slipped apart.
struct OnlookerModel
{
    using Parts = Humanoid;
    static Parts Build(Object& parent);
};

struct MaskModel
{
    /// The porcelain face, 0.2 m wide.
    struct MaskFace
    {
        Object *Mask, *Smile, *Frown;
    };
    struct Parts
    {
        Object *Root, *Face, *Smile, *Frown;
        Object* Case;    ///< Hidden until somebody seals it in.
    };
    static Parts Build(Object& parent);
    static MaskFace Face(Object& parent);
};

struct MannequinModel
{
    struct Parts : Humanoid
    {
        Object *ForeL, *ForeR;
        MaskModel::MaskFace Worn;      ///< Hidden.
        std::array<Object*, 5> Rot;    ///< Patches that grow from nothing.
    };
    static Parts Build(Object& parent);
};

struct ShadowModel
{
    struct Parts
    {
        Object *Root, *Body, *Head;
    };
    static Parts Build(Object& parent);
};

struct ShroudModel
{
    static constexpr int PuffCount = 9;

    struct Parts
    {
        Object *Root, *Body, *Head, *ArmL, *ArmR;
        std::array<Object*, PuffCount> Puffs;
        std::array<Vec3, PuffCount> PuffHome;
    };
    static Parts Build(Object& parent);
};

/// A shape in a doorway, and a hand around its frame that stands apart.
struct DoormanModel
{
    struct Parts
    {
        Object *Root, *Shape, *Hand;
    };
    static Parts Build(Object& parent);
};

struct MaloModel
{
    struct Parts
    {
        Object *Root, *Body, *Head;
    };
    static Parts Build(Object& parent);
};

struct FaceModel
{
    struct Parts
    {
        Object *Root, *Face;
    };
    static Parts Build(Object& parent);
};

/// Black and smooth, and never seen to move.
struct StatueModel
{
    static constexpr float HipHeight = 0.86f, ShoulderHeight = 1.38f, NeckHeight = 1.47f;

    enum class Stance
    {
        Reaching,
        Looming,
        Sitting,
        Reclining,
        Huddled
    };
    using Parts = Humanoid;

    static Parts Build(Object& parent);
    /// Moves it toward a stance: 1 is all the way.
    static void Pose(const Parts& figure, Stance stance, float blend);
};

}
