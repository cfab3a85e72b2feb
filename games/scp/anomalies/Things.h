#pragma once

#include <array>

#include "engine/graphics/Light.h"
#include "engine/graphics/Renderer.h"

// Anomalies that are things, or no more than a sight. Each builds itself below a parent, faces +z, and hands out what motions
// move; that lives as long as its `Root`.
namespace Zuvo::Games::Scp
{

/// Never moves while anybody looks, so none of its parts does.
struct SculptureModel
{
    static Object& Build(Object& parent);
};

/// A pair of eyes between the trees.
struct WoodsEyesModel
{
    static Object& Build(Object& parent);
};

struct BurningModel
{
    struct Parts
    {
        Object *Root, *Body;
        std::array<Object*, 6> Tongues;
        Zuvo::Light* Light;
    };
    static Parts Build(Object& parent);
};

struct VaseModel
{
    static constexpr int Peekers = 4;
    static constexpr float PeekDown = 2.26f, PeekUp = 2.42f;    ///< How high a peeker stands, hidden and looking over the rim.

    struct Parts
    {
        Object *Root, *Body;
        std::array<Object*, Peekers> Peek;    ///< Hidden.
    };
    static Parts Build(Object& parent);
};

struct YarnModel
{
    static constexpr float Radius = 0.3f;

    struct Parts
    {
        Object *Root, *Ball, *Head;
        Object *Kitten, *KittenHead, *KittenTail;    ///< What it turns into when it is pleased. Hidden.
        std::array<Object*, 5> Strands;
    };
    static Parts Build(Object& parent);
};

/// An old computer, with a face on its screen while that is on.
struct TerminalModel
{
    static constexpr float DeskTop = 0.78f;

    struct Parts
    {
        Object *Root, *Face, *EyeL, *EyeR, *Mouth;    ///< Features are a metre wide and high: scale them.
        Object *Cross, *Cursor;                       ///< Hidden.
        MeshRenderer* Screen;
    };
    static Parts Build(Object& parent);
    static void Switch(const Parts& terminal, bool on);
};

struct VolgaModel
{
    static constexpr float Length = 4.8f, Width = 1.8f, WheelRadius = 0.34f;

    struct Parts
    {
        Object *Root, *Body, *Door;
        std::array<Object*, 4> Wheels;    ///< Left front, left rear, right front, right rear.
        MeshRenderer *Heads, *Tails;
        Light* Beam;
    };
    static Parts Build(Object& parent);
    static void Lights(const Parts& car, bool on);
};

struct JarModel
{
    static constexpr float Height = 0.52f;
    static constexpr int VaporCount = 6;

    struct Parts
    {
        Object *Root, *Body;
        std::array<Object*, VaporCount> Vapor;    ///< Hidden.
    };
    static Parts Build(Object& parent);
    /// The scale of a puff that is `size` metres wide.
    static Vec3 Puff(float size) { return {size, 0.7f * size, size}; }
};

struct ChillModel
{
    static constexpr int Billows = 16;

    struct Parts
    {
        Object* Root;
        std::array<Object*, Billows> Billow;
        std::array<Vec3, Billows> Home;       ///< Their middles at rest.
        std::array<float, Billows> Scale;     ///< How wide they are.
        std::array<float, Billows> Squash;    ///< How high, as a share of that.
    };
    static Parts Build(Object& parent);
    /// Soft, and as wide as it is high. Stands on its origin and must be turned to the viewer.
    static Object& AddPuff(Object& parent, uint32_t tint);
};

/// A black dot that creeps over glass.
struct DotModel
{
    static Object& Build(Object& parent);
};

}
