#include "base/Random.h"
#include "engine/world/World.h"
#include "games/scp/views/DeviceViews.h"
#include "games/scp/views/LightPool.h"
#include "games/scp/views/PieceModel.h"
#include "platform/audio/AudioDirector.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

Random Chance(79);

/// Local x runs across the passage.
PieceModel FrameOf(float width, float height)
{
    constexpr uint32_t Steel = 0x4A4F57, Stripe = 0xF2C230;
    const float side = width / 2 + 0.18f;
    return {"Frame", std::vector<Piece>{
        {Shape::Cube, Steel, {-side, height / 2, 0}, {0.34f, height, 0.5f}, Zero, 0.5f},
        {Shape::Cube, Steel, {side, height / 2, 0}, {0.34f, height, 0.5f}, Zero, 0.5f},
        {Shape::Cube, Steel, {0, height - 0.18f, 0}, {width + 0.7f, 0.34f, 0.5f}, Zero, 0.5f},
        {Shape::Cube, Stripe, {0, height - 0.18f, 0.26f}, {width + 0.6f, 0.08f, 0.02f}, Zero, Glows},
        {Shape::Cube, Stripe, {0, height - 0.18f, -0.26f}, {width + 0.6f, 0.08f, 0.02f}, Zero, Glows}}};
}

PieceModel CoilsOf(float width)
{
    std::vector<Piece> coils;
    for (const float side : {-1.0f, 1.0f})
        for (int i = 0; i < 4; ++i)
            coils.push_back({Shape::Cube,
                             0x8A5A2B,
                             {(width / 2 - 0.02f) * side, 0.5f + 0.55f * static_cast<float>(i), 0},
                             {0.16f, 0.3f, 0.42f},
                             Zero,
                             0.55f});
    return {"Coils", coils};
}

}

TeslaViews::TeslaViews(SiteShell& shell)
    : _cold(ZuvoMaterials::Lit(Color::Hex(0x8A5A2B), 0.55f)), _hot(ZuvoMaterials::Glow(Color::Hex(0x7FD4FF)))
{
    for (const TeslaGate& place : shell.Map().Teslas)
    {
        Object& root = shell.CellRoot(place.CellA).AddChild("TeslaGate");
        root.SetLocalPose({place.Center.x, 0.0f, place.Center.z}, AngleAxis(place.AcrossX ? 0.0f : 90.0f, Up));
        FrameOf(place.Width, shell.Height()).Show(root);
        MeshRenderer& coils = CoilsOf(place.Width).Show(root);
        Object& arcs = root.AddChild("Arcs");
        for (int i = 0; i < 7; ++i)
            AddCube(arcs, "Arc", ZuvoMaterials::Glow(Color::Hex(0xE6F7FF)), Up * (0.4f * static_cast<float>(i + 1)),
                    {place.Width, 0.05f, 0.05f});
        arcs.SetActive(false);
        _gates.push_back({&place, &coils, &arcs, &AddLight(root, "TeslaLight", Color::Hex(0x8FD8FF), 7.0f, Up * 1.6f)});
    }
}

void TeslaViews::Set(std::span<const TeslaNet> teslas, float elapsed)
{
    const double now = Clock::Time();
    for (size_t i = 0; i < std::min(teslas.size(), _gates.size()); ++i)
    {
        Gate& gate = _gates[i];
        const bool charging = teslas[i].Charging(elapsed), firing = teslas[i].Firing(elapsed);
        const Vec3 at = gate.Place->Center + Up * 1.5f;
        if (charging && !std::exchange(gate.Charging, charging))
        {
            gate.Since = now;
            AudioDirector::Hit("scp079.charge", at);
        }
        gate.Charging = charging;
        if (firing && !gate.Firing)
            AudioDirector::Hit("scp079.zap", at, 1.0f, Chance.Range(0.95f, 1.05f));
        gate.Firing = firing;

        const float since = static_cast<float>(now - gate.Since);
        Wear(*gate.Coils, firing || (charging && Wrap(since * (6.0f * since + 3.0f), 1.0f) < 0.5f) ? _hot : _cold);
        gate.Glow->Intensity = firing ? Chance.Range(4.0f, 6.0f) : charging ? 0.6f + 1.4f * Clamp01(since / 1.6f) : 0.0f;
        gate.Arcs->SetActive(firing);
        for (size_t k = 0; firing && k < gate.Arcs->ChildCount(); ++k)
        {
            Object& arc = gate.Arcs->Child(k);
            arc.SetLocalPose({Chance.Range(-0.15f, 0.15f), arc.LocalPosition().y, Chance.Range(-0.2f, 0.2f)},
                             AngleAxis(Chance.Range(-14.0f, 14.0f), Forward));
        }
    }
}

}
