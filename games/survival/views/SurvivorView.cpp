#include "games/survival/views/SurvivorView.h"

#include "engine/world/World.h"
#include "games/survival/forest/ForestColors.h"
#include "games/survival/logic/forest/PondPlan.h"
#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/SurvivalClient.h"
#include "platform/audio/AudioDirector.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/Scenery.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using namespace ForestColors;
using enum Platform::Shape;

namespace
{

constexpr Color LanternLight = Color::Hex(0xFFC36B);
constexpr uint32_t BowWood = 0x8A5A33, BowString = 0xE6DDC8, Steel = 0x5B616B;
constexpr float SplashSeconds = 0.45f, BlowEvery = 0.75f;
constexpr float CastInward = 2;      // metres from the shore
constexpr Vec3 RodTip{0, 1.7f, 0};

constexpr Piece LanternParts[] = {
    {Cube, 0x3A3A3E, {0, -0.16f, 0}, {0.15f, 0.03f, 0.15f}},
    {Cube, Rgb(ForestColors::Lantern), {0, -0.25f, 0}, {0.11f, 0.15f, 0.11f}, {}, Glows},
    {Cube, 0x3A3A3E, {0, -0.34f, 0}, {0.15f, 0.03f, 0.15f}},
};
constexpr Piece BowParts[] = {
    {Cube, BowWood, {0, 0, 0}, {0.05f, 0.42f, 0.05f}},
    {Cube, BowWood, {0, 0.4f, 0.04f}, {0.04f, 0.42f, 0.04f}, {12, 0, 0}},
    {Cube, BowWood, {0, -0.4f, 0.04f}, {0.04f, 0.42f, 0.04f}, {-12, 0, 0}},
    {Cube, BowString, {0, 0, 0.1f}, {0.008f, 1.18f, 0.008f}},
};
constexpr Piece CrossbowParts[] = {
    {Cube, BowWood, {0, 0, 0}, {0.07f, 0.62f, 0.07f}},
    {Cube, Steel, {0, 0.27f, 0.02f}, {0.66f, 0.045f, 0.045f}, {}, 0.45f},
    {Cube, BowString, {0, 0.18f, 0.02f}, {0.6f, 0.008f, 0.008f}},
};
constexpr Piece RodParts[] = {
    {Cube, 0xB98A5A, {0, 0.12f, 0}, {0.05f, 0.3f, 0.05f}},
    {Cube, Steel, {0, 0.2f, -0.05f}, {0.07f, 0.07f, 0.06f}, {}, 0.45f},
    {Cube, 0x5E4632, {0, 0.95f, 0}, {0.022f, 1.5f, 0.022f}},
};
constexpr Piece FloatParts[] = {
    {Ball, 0xD8402C, {0, 0, 0}, {0.1f, 0.08f, 0.1f}},
    {Ball, 0xF2EDE4, {0, 0.04f, 0}, {0.07f, 0.05f, 0.07f}},
};

Object& Hang(Object& bone, std::string name, std::span<const Piece> pieces, const Vec3& place, const Quat& turn = NoRotation)
{
    Object& hung = bone.AddChild(std::move(name));
    hung.SetLocalPose(place, turn);
    Scenery made;
    made.Add(pieces, Mat4(1.0f));
    made.Finish(hung);
    return hung;
}

}

void SurvivorView::Started()
{
    _agent = Owner().Get<SurvivorAgent>();
    _player = Owner().Get<NetPlayer>();
    Object& lamp = _player->Shown().AddChild("Lantern");
    lamp.SetLocalPosition({0.3f, 1.2f, 0.3f});
    _light = lamp.Add<Light>();
    _light->Tint = LanternLight;
    _light->Range = 9;
    _light->Intensity = 1.8f;
    _gear = InWorld().Create("FishingGear");
    Listen();
}

void SurvivorView::Destroyed()
{
    if (_gear)
        _gear->Destroy();
}

void SurvivorView::Listen()
{
    _listening.push_back(_agent->Vitals.Changed.Subscribe([this](const SurvivorNetState& before, const SurvivorNetState& now)
    {
        if (now.WasStruckSince(before))
            _flinch = 1;
    }));
    _listening.push_back(_agent->StrikeFxRpc.Heard.Subscribe([this] { PlayStrike(); }));
    _listening.push_back(_agent->ShotFxRpc.Heard.Subscribe([this](const Vec3& from, const Vec3& to, ItemId weapon, bool hit)
    {
        PlayStrike();
        if (SurvivalClient* client = InWorld().FindFirst<SurvivalClient>())
            client->OnShot(from, to, weapon, hit);
    }));
    _listening.push_back(_agent->FishFxRpc.Heard.Subscribe([this](bool caught) { PlayFish(caught); }));
    _listening.push_back(_agent->TendFxRpc.Heard.Subscribe([](TendResult result, uint8_t plot)
    {
        if (plot < Farming::Plots)
            AudioDirector::Hit(result == TendResult::Watered ? "farm.water" : result == TendResult::Harvested ? "farm.harvest" : "farm.plant",
                               Farming::PlotSpots[plot], 0.8f);
    }));
}

void SurvivorView::PlayStrike()
{
    if (_player->Animator())
        _player->Animator()->PlayStrike();
}

void SurvivorView::LateUpdate()
{
    AvatarRig* rig = _player->Rig();
    if (!rig || !_player->Animator())
        return;
    const SurvivorNetState& body = _agent->Vitals;
    _player->Animator()->Downed = body.Life != LifeState::Alive;
    rig->Owner().SetActive(body.Life != LifeState::Out);
    Flinch();
    if (!rig->HasBones())
        return;
    ShowLantern(body.Life == LifeState::Alive && body.LanternLit);
    ShowPack();
    ShowWeapon();
    ShowWork();
    ShowFishing();
}

void SurvivorView::Flinch()
{
    constexpr float Seconds = 0.35f;
    _flinch = MoveTowards(_flinch, 0, static_cast<float>(InWorld().FrameSeconds()) / Seconds);
    const float thrown = std::sin(Pi * _flinch);
    _player->Rig()->Owner().SetLocalPose(Forward * (-0.2f * thrown), Euler(-16 * thrown, 0, 0));
}

void SurvivorView::ShowLantern(bool lit)
{
    _light->SetEnabled(lit);
    if (lit && !_lantern)
    {
        _lantern = Hang(*_player->Rig()->HandL, "Lantern", LanternParts, Zero);
        const Vec3 flame = Up * -0.25f;
        Halo::Add(*_lantern, std::span(&flame, 1), 1, LanternLight.WithAlpha(0.45f));
    }
    if (_lantern)
        _lantern->SetActive(lit);
}

/// A new figure has nothing on its back: everything hangs on its bones and goes with them.
void SurvivorView::ShowPack()
{
    int wood = 0;
    for (const InventorySlotNet& slot : _agent->Inventory)
        wood += slot.Item == ItemId::Wood ? slot.Count : 0;
    wood = std::min(wood, PackMax);
    if (wood == _shownLogs && (_pack || wood == 0))
        return;
    _shownLogs = wood;
    if (_pack)
        _pack->Destroy();
    std::vector<Piece> logs;
    for (int i = 0; i < wood; ++i)
    {
        const Vec3 place(0, 0.15f + 0.155f * static_cast<float>(i / 2), i % 2 ? -0.455f : -0.3f);
        logs.push_back({Cube, Rgb(LogBark), place, {0.72f, 0.15f, 0.15f}});
        logs.push_back({Cube, Rgb(LogEnd), place, {0.74f, 0.11f, 0.11f}});
    }
    _pack = wood > 0 ? Ref<Object>(Hang(*_player->Rig()->Chest, "Logs", logs, Zero)) : Ref<Object>();
}

void SurvivorView::ShowWeapon()
{
    const ItemId weapon = _agent->BeltWeapon();
    if (weapon == _shownWeapon && (_weapon || weapon == ItemId::None))
        return;
    _shownWeapon = weapon;
    if (_weapon)
        _weapon->Destroy();
    const std::span<const Piece> parts = weapon == ItemId::Crossbow ? std::span<const Piece>(CrossbowParts) : BowParts;
    _weapon =
        weapon != ItemId::None ? Ref<Object>(Hang(*_player->Rig()->Chest, "Weapon", parts, {0, 0.32f, -0.56f}, Euler(0, 0, -38))) : Ref<Object>();
}

/// Shows that a survivor chops, opens or hammers.
void SurvivorView::ShowWork()
{
    const InteractKind work = _agent->Holding->Kind;
    if ((work != InteractKind::Node && work != InteractKind::Barricade) || InWorld().Time() < _nextBlow)
        return;
    _nextBlow = InWorld().Time() + BlowEvery;
    PlayStrike();
}

// Fishing

const PondSpec* SurvivorView::Pond()
{
    const SurvivorNetState& body = _agent->Vitals;
    const SurvivalRunner* session = SurvivalRunner::In(InWorld());
    if (body.FishingPond() < 0 || body.Life != LifeState::Alive || !session)
        return nullptr;
    if (_ponds.empty())
        _ponds = PondPlan::For(session->Seed);
    const auto pond = std::ranges::find(_ponds, body.FishingPond(), &PondSpec::Id);
    return pond == _ponds.end() ? nullptr : &*pond;
}

void SurvivorView::MakeRod()
{
    _rod = Hang(*_player->Rig()->HandR, "Rod", RodParts, {0, -0.08f, 0.02f}, FromToRotation(Up, Normalize(Vec3(0, 0.55f, 0.84f))));
    if (_float)
        return;
    _float = Hang(*_gear, "Float", FloatParts, Zero);
    _hole = Build::Part(*_gear, "IceHole", PrimitiveType::Cylinder, ZuvoMaterials::Lit(Color::Hex(0x16222C), 0.9f), Zero, {0.75f, 0.01f, 0.75f});
    _splash = Build::Part(*_gear, "Splash", PrimitiveMeshes::LowSphere(), ZuvoMaterials::NewFade(nullptr, Color::Hex(0xD9EDFF, 0.7f)), Zero);
    _line = _gear->AddChild("Line").Add<LineRenderer>();
    _line->Materials = {ZuvoMaterials::Glow(Color::Hex(0xA8A89C))};
    _line->Width = 0.012f;
    _line->Casting = ShadowCasting::Off;
}

void SurvivorView::ShowFishing()
{
    const PondSpec* pond = Pond();
    _gear->SetActive(pond != nullptr);
    if (_rod)
        _rod->SetActive(pond != nullptr);
    if (!pond)
        return;
    if (!_rod)
        MakeRod();
    const auto time = static_cast<float>(InWorld().Time());
    const Vec3 cast = pond->CastPoint(Owner().Position(), CastInward);
    const float bob = _agent->Vitals->Biting ? std::sin(26 * time) * 0.05f - 0.08f : std::sin(2.2f * time) * 0.015f;
    _float->SetLocalPosition(cast + Up * (0.07f + bob));
    _hole->SetActive(pond->Kind == PondKind::Ice);
    _hole->SetLocalPosition(cast + Up * 0.055f);
    _line->Points = {TransformPoint(_rod->LocalToWorld(), RodTip), _float->LocalPosition() + Up * 0.05f};

    _splashLeft = std::max(0.0f, _splashLeft - static_cast<float>(InWorld().FrameSeconds()));
    _splash->SetActive(_splashLeft > 0);
    const float spread = 1 - _splashLeft / SplashSeconds, size = 0.15f + 0.55f * spread;
    _splash->SetLocalPosition(cast + Up * 0.07f);
    _splash->SetLocalScale({size, size - 0.1f - 0.5f * spread, size});
}

void SurvivorView::PlayFish(bool caught)
{
    AudioDirector::Hit(caught ? "fish.catch" : "fish.cast", Owner().Position(), 0.85f);    // Its float may still lie elsewhere.
    if (caught)
        _splashLeft = SplashSeconds;
}

}
