// Storms: lightning on storm nights, zombies on stormy days. Also the heart of the pale garden, which a blast can take.

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

using namespace CraftWeather;

void CraftStage::TickWeather(float dt)
{
    if (!HeartBroken && Gen.HasHeart && World().Get(Gen.Heart) != Block::Heart)
        BreakHeart(BlastedBy(Gen.Heart), Gen.Heart);
    if (Now.Part == DayPart::Day && _stormDay != Now.Night && DayStorm(Spec, Now.Night))
    {
        _spawnIn = FirstRiseSeconds;
        _stormDay = Now.Night;
    }
    if (!LightningNow(Spec, Now))
    {
        _lightningNight = 0;
        return;
    }
    if (_lightningNight != Now.Night)
    {
        _lightningNight = Now.Night;
        _lightningIn = _weatherRng.Range(LightningEveryMin, LightningEveryMax);
    }
    _lightningIn -= dt;
    if (_lightningIn > 0.0f)
        return;
    _lightningIn = _weatherRng.Range(LightningEveryMin, LightningEveryMax);
    StrikeLightning();
}

void CraftStage::StrikeLightning()
{
    constexpr int Tries = 6;
    Anchors();
    const auto underRoof = [&](const CraftPlayer* p) { return !Bodies::OpenSky(World(), p->Position); };
    const bool inTheOpen = !std::all_of(_anchors.begin(), _anchors.end(), underRoof);
    if (inTheOpen)
        std::erase_if(_anchors, underRoof);
    if (_anchors.empty())
        return;
    const CraftPlayer& near = *_anchors[_weatherRng.Range(0, static_cast<int>(_anchors.size()))];
    bool onThem = inTheOpen && _weatherRng.Chance(LightningOnThem);
    for (int i = 0; i < Tries; ++i)
    {
        const Vec3 at =
            std::exchange(onThem, false) ? near.Position : Around(near.Position, _weatherRng, LightningNear, LightningFar);
        const Cell column = Cell::Of(at);
        const int surface = World().Surface(column.X, column.Z);
        if (surface >= 0)
            return LightningAt({at.x, static_cast<float>(surface), at.z});
    }
}

void CraftStage::LightningAt(const Vec3& at)
{
    const CraftPlayer* first = nullptr;
    for (CraftPlayer& p : Players)
    {
        if (!p.Alive() || Flat::DistanceXZ(p.Position, at) > LightningReach || at.y - p.Position.y > 1.8f ||
            !Bodies::OpenSky(World(), p.Position))
            continue;
        HurtPastArmor(p, p.Armor() < 1 ? LightningDamage : LightningDamage / 2.0f);
        if (!first)
            first = &p;
    }
    Emit(CraftEventKind::Lightning, {.Player = first, .Cell = Cell::Of(at), .At = at});
}

void CraftStage::BreakHeart(CraftPlayer* by, const Cell& c)
{
    if (std::exchange(HeartBroken, true))
        return;
    Mob* silent = Silent();
    EmitCell(CraftEventKind::HeartBroken, c, by, 0, silent ? silent->Id : 0);
    if (silent)
        Vanish(*silent);
}

}
