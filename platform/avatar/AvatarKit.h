#pragma once

#include <optional>
#include <string_view>

#include "platform/avatar/AvatarCatalog.h"
#include "platform/avatar/AvatarMeshBuilder.h"

// What figures are dressed with. Everything is measured in skin units, of which a figure is 32 high: its head is a cube of 8,
// its body 8 × 12 × 4, each arm and leg 4 × 12 × 4. +z is the way it faces, −x its left.
namespace Zuvo::Platform
{

inline constexpr float Unit = 0.05625f;    ///< Metres.

/// Bones that shapes can hang on, in the order of the skeleton.
enum AvatarBone : int
{
    BHips,
    BSpine,
    BChest,
    BNeck,
    BHead,
    BArmL,
    BForearmL,
    BHandL,
    BArmR,
    BForearmR,
    BHandR,
    BLegL,
    BShinL,
    BFootL,
    BLegR,
    BShinR,
    BFootR,
    BEyeL,
    BEyeR,
    BCape,
    BBuddy,
    BoneCount
};

/// The colours of one figure.
struct Look
{
    Color Skin, SkinDark;
    Color Top, TopDark, TopLight;
    Color Bottom, BottomDark, BottomLight;
    Color Hair, HairDark;
    Color Scarf;    ///< Goes with the top.
    Color Tear;     ///< What shows through torn cloth.
    Color Shoe = Color::Hex(0x33364E);
    Color Sole = Color::Hex(0xE9E3D6);

    static constexpr Color Eye = Color::Hex(0x1C1A22);
    static constexpr Color White = Color::Hex(0xF7F7F2);
    static constexpr Color Mouth = Color::Hex(0x5E2E33);
    static constexpr Color Sock = Color::Hex(0xECE8DF);
    static constexpr Color String = Color::Hex(0xEFE8D8);
    static constexpr Color Iron = Color::Hex(0x2A2633);
    static constexpr Color Gold = Color::Hex(0xD7A24C);
    static constexpr Color Flame = Color::Hex(0xFFD36B);

    Look(const AvatarConfig& cfg, bool zombie);
};

/// One figure while it is being dressed: its colours, and the six boxes of its body to paint on. Boxes are added with their
/// centre relative to the bone and turned in degrees about their own centre.
class Kit
{
public:
    Kit(AvatarMeshBuilder& builder, PixelSkin& skin, const Look& look, std::string_view eyes);

    const Look& L;
    const std::string_view Eyes;
    const BoxUv Head, Body, ArmL, ArmR, LegL, LegR;

    std::optional<Color> Lids;    ///< The lids of painted eyes that are open: with them they blink.
    bool HasPatch = false;        ///< Over the left eye, which then doesn't.

    std::array<BoxUv, 2> Arms() const { return {ArmL, ArmR}; }
    std::array<BoxUv, 2> Legs() const { return {LegL, LegR}; }

    /// A box of one colour.
    void Box(int bone, const Vec3& center, const Vec3& size, const Color& color, const Vec3& turn = Zero);
    /// One that shines by itself: lamps, flames, glowing eyes.
    void Lamp(int bone, const Vec3& center, const Vec3& size, const Color& color, const Vec3& turn = Zero);
    /// The same with skin of their own, to paint on.
    BoxUv PaintedBox(int bone, const Vec3& center, const Vec3& size, const Color& color, const Vec3& turn = Zero);
    BoxUv PaintedLamp(int bone, const Vec3& center, const Vec3& size, const Color& color, const Vec3& turn = Zero);

    /// The last touch on the body, once it is painted.
    void ShadeFigure() const;
    /// Takes the painted eyes off the head and onto the bones that close them. Last of all.
    void LiftEyes();

private:
    void Add(int bone, int slot, const Vec3& center, const Vec3& size, const BoxUv& uv, const Vec3& turn);

    AvatarMeshBuilder& _builder;
    PixelSkin& _skin;
};

// Skin of the body
void PaintHead(Kit& k, std::string_view hair);
void PaintFace(Kit& k);
void PaintEyes(Kit& k, const Color& white, const Color& lid, const Color& brow);
void PaintBody(const Kit& k, std::string_view top, bool straps);
void PaintArm(const BoxUv& arm, const Look& look, std::string_view top, bool left);
void PaintLeg(const BoxUv& leg, const Look& look, std::string_view bottom, bool left);

// What stands out from the body; nothing for an unknown id.
void HairBoxes(Kit& k, std::string_view hair);
void TopBoxes(Kit& k, std::string_view top);
void BottomBoxes(Kit& k, std::string_view bottom);
void HatBoxes(Kit& k, std::string_view hat);
void AccessoryBoxes(Kit& k, std::string_view accessory);
void ZombieEyes(Kit& k);

/// How a costume is put on; none for an unknown id.
using Dresser = void (*)(Kit&);
Dresser FindDresser(std::string_view costume);

}
