#pragma once

#include <array>

#include "engine/world/Object.h"

// Anomalies that creep, stalk and fly. Each builds itself below a parent, faces +z, and hands out what motions move; that
// lives as long as its `Root`.
namespace Zuvo::Games::Scp
{

/// A big biped that leans forward, with knees that bend backward.
struct BirdLegs
{
    Object *ThighL, *ThighR, *ShinL, *ShinR;
};

/// The skeleton of a large dinosaur, mended with plaster.
struct AllosaurModel
{
    struct Parts : BirdLegs
    {
        Object *Root, *Hips, *Body, *Neck, *Head, *Jaw, *ArmL, *ArmR;
        std::array<Object*, 3> Tail;    ///< From the base.
    };
    static Parts Build(Object& parent);
};

struct BreederModel
{
    struct Parts : BirdLegs
    {
        Object *Root, *Hips, *Body, *Neck, *Head, *Jaw, *WingL, *WingR;
    };
    static Parts Build(Object& parent);
};

struct EggModel
{
    struct Parts
    {
        Object *Root, *Shell;
        Object* Frost;    ///< Hidden.
    };
    static Parts Build(Object& parent);
};

struct JumperModel
{
    struct Parts
    {
        Object *Root, *Body, *Head;
        std::array<Object*, 16> Legs;    ///< Left and right in turn, from the front.
    };
    static Parts Build(Object& parent);
};

/// Legs: front left, front right, hind left, hind right.
struct ReptileModel
{
    struct Parts
    {
        Object *Root, *Body, *Head, *Jaw;
        std::array<Object*, 4> Legs;
        std::array<Object*, 3> Tail;     ///< From the base.
        std::array<Object*, 3> Scars;    ///< Hidden.
    };
    static Parts Build(Object& parent);
    /// A scar for each dose of acid.
    static void ShowDoses(const Parts& reptile, int doses);
};

struct ProwlerModel
{
    struct Parts
    {
        Object *Root, *Body, *Head, *Jaw;
        std::array<Object*, 4> Legs;    ///< As the reptile's.
    };
    static Parts Build(Object& parent);
};

struct VoicesModel
{
    struct Parts
    {
        Object *Root, *Body, *Head, *Jaw, *Tail;
        std::array<Object*, 4> Legs;    ///< As the reptile's.
    };
    static Parts Build(Object& parent);
};

struct PotlingModel
{
    struct Parts
    {
        Object *Root, *Body, *Head, *ArmL, *ArmR;
    };
    static Parts Build(Object& parent);
};

struct BeeModel
{
    struct Parts
    {
        Object *Root, *Body, *WingL, *WingR;
    };
    static Parts Build(Object& parent);
};

}
