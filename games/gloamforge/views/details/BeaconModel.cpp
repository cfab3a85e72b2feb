/*
 * Builds the beacon's crystal, light, beam and halo once, then drives them from a single eased
 * number. The constructor hangs the crystal, light and halo under one object that moves and grows,
 * while the beam hangs under the view's root and stays still. Each Update moves _shown toward the
 * fill in View.Look and derives size, light and halo strength from it.
 */
#include "games/gloamforge/views/details/BeaconModel.h"

#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Platform;

namespace
{

constexpr Color HaloColor = Color::Hex(0x7FF0FF);

}

BeaconModel::BeaconModel(IslandView& view)
    : IslandDetail(view), _place(view.Gen.Beacon.Feet() + Up * 1.6f), _crystal(view.Root.AddChild("BeaconCrystal"))
{
    _crystal.SetLocalPosition(_place);
    const auto part = [](Object& parent, const char* name, PrimitiveType shape, uint32_t color, const Vec3& at, const Vec3& size, const Quat& turn)
    {
        Object& made = Build::Part(parent, name, shape, ZuvoMaterials::Glow(Color::Hex(color)), at, size, turn);
        made.Get<MeshRenderer>()->Casting = ShadowCasting::Off;
        return &made;
    };
    Object& outer = *part(_crystal, "Crystal", PrimitiveType::Cube, 0x7FF0FF, Zero, Vec3(0.5f), Euler(45.0f, 0.0f, 45.0f));
    part(outer, "Heart", PrimitiveType::Cube, 0xE8FDFF, Zero, Vec3(0.5f), NoRotation);
    _light = &_crystal.AddChild("BeaconLight").Add<Light>();
    _light->Tint = Color::Hex(0x9FEFFF);
    _light->Range = 9.0f;
    _beam = part(view.Root, "Beam", PrimitiveType::Cylinder, 0xBFF7FF, view.Gen.Beacon.Feet() + Up * 20.0f, {0.6f, 18.0f, 0.6f}, NoRotation);
    const auto shine = ZuvoMaterials::NewFade(WhiteTexture(), HaloColor.WithAlpha(0.12f));
    // These are children of the beam, so they hide with it and their widths multiply its own: 3.4
    // times 0.6 gives 2.04.
    for (const float wide : {1.6f, 2.4f, 3.4f})
        Build::Part(*_beam, "Shine", PrimitiveType::Cylinder, shine, Zero, {wide, 1.0f, wide});
    _beam->SetActive(false);
    _halo = &Halo::Add(_crystal, std::array{Zero}, 3.4f, HaloColor);
}

void BeaconModel::Update()
{
    constexpr float LitSize = 1.4f, Growth = 0.5f;    // a second
    const float target = View.Look.BeaconLit ? LitSize : Clamp01(View.Look.BeaconFill);
    // The first update starts at the target, so a beacon already filled does not grow from
    // nothing. Later changes take time: from 1 to 1.4 at 0.5 a second lasts 0.8 seconds.
    _shown = MoveTowards(_shown.value_or(target), target, Growth * View.Dt);
    if (View.Look.BeaconLit)
        _beam->SetActive(true);
    // Half filled gives 0.6 + 0.35 = 0.95, and lit gives 0.6 + 0.98 = 1.58.
    _crystal.SetLocalScale(Vec3(0.6f + 0.7f * *_shown));
    _crystal.SetLocalRotation(AngleAxis(Wrap(static_cast<float>(25.0 * View.Now), 360.0f), Up));
    _crystal.SetLocalPosition(_place + Up * (0.08f * View.Wave(1.3f)));
    _light->Intensity = 0.9f + 1.6f * *_shown;
    _halo->Materials[0]->BaseColor = HaloColor.WithAlpha(Lerp(0.12f, 0.3f, View.Look.Darkness) + 0.25f * *_shown);
}

}
