#pragma once

#include <cstdint>

#include "base/Math.h"

namespace Zuvo
{

inline constexpr int MostLights = 24;            ///< Lamps that a picture takes; the strongest ones near the camera.
inline constexpr int MostSuns = 4;
inline constexpr int MostLightsPerDraw = 8;
inline constexpr int MostBones = 64;
inline constexpr int MostColorsPerDraw = 48;     ///< Sub-meshes that one call draws.
inline constexpr int ShadowCascades = 2;         ///< Near and far: sharp at the player's feet, coarse toward the horizon.

/// What all draws of one picture share: the shaders' block `Frame`, member for member.
struct FrameConstants
{
    Mat4 ViewProjection;
    Vec4 Eye;                             // xyz; w: Camera::Clearing
    Vec4 Depth;                           // dot with (point, 1): metres along the view
    Vec4 Followed;                        // centre and radius of what scenery mustn't hide
    Vec4 FogTint;                         // w: the mode, 0 is none
    Vec4 FogShape;                        // density, end, 1 ÷ (end − start)
    Vec4 Ambient[3];                      // sky, equator, ground
    Vec4 SunWay[MostSuns];                // toward the light; w of the first: how many
    Vec4 SunTint[MostSuns];
    Mat4 ShadowPlace[ShadowCascades];     // from the world to the shadow map's 0..1
    Vec4 Shadow;                          // strength, end of the near cascade, end of all, texel size in the map
    Vec4 ShadowLift;                      // metres along the normal, per cascade
    Vec4 LightPlace[MostLights];          // w: 1 ÷ range²
    Vec4 LightTint[MostLights];           // w: cone scale
    Vec4 LightWay[MostLights];            // w: cone offset
};

/// What each draw sets: the vertex shaders' `Draw` list, in vectors. Pixel shaders get theirs handed on from corner to corner,
/// since software renderers copy all their state for each new constant there.
enum DrawConstant : int
{
    DrawPlace,                      // three rows of the matrix
    DrawMap = DrawPlace + 3,        // picture scale, offset
    DrawLamps,                      // three one-byte indices in each number; the last: how many, + 16 to take shadows
    DrawFirstSlot,
    DrawColors,                     // by slot: rgb, and alpha, smoothness or, for glowing parts of lit things, −1
    DrawConstants = DrawColors + MostColorsPerDraw
};

enum class DrawForm : uint8_t
{
    Single,
    Copies,
    Skinned
};

enum class DrawLook : uint8_t
{
    Lit,
    Plain,
    Shadow,
    Parting    ///< Lit, with holes where it hides whoever the camera follows. Holes cost phones dear: only for what is in the way.
};

enum class DrawPicture : uint8_t
{
    None,
    Whole,
    Tiles    ///< An atlas of hard pixels, whose pictures touch.
};

enum class DrawShadows : uint8_t
{
    None,
    Hard,
    Soft
};

/// Texture units and uniform blocks that the programs read.
enum : uint32_t
{
    UnitMap = 0,
    UnitShadow = 1,
    BlockFrame = 0,
    BlockBones = 1
};

struct ShaderProgram
{
    uint32_t Name = 0;
    int32_t Draw = -1;    // where its constants go
};

/// Built when first asked for, and again in a new context. Throws std::runtime_error with the compiler's words.
const ShaderProgram& GetShader(DrawLook look, DrawForm form, DrawPicture picture, DrawShadows shadows);
/// The same combination as a small number, to sort by.
uint32_t ShaderIndex(DrawLook look, DrawForm form, DrawPicture picture, DrawShadows shadows);

}
