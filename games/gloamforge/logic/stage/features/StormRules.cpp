#include "games/gloamforge/logic/stage/features/StormRules.h"

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge::Logic
{

using namespace CraftWeather;

void StormRules::Tick(float dt)
{
    if (!HeartBroken && Gen.HasHeart && World().Get(Gen.Heart) != Block::Heart)
        BreakHeart(Stage.Finale.BlastedBy(Gen.Heart), Gen.Heart);
    if (Stage.Now.Part == DayPart::Day && _stormDay != Stage.Now.Night && DayStorm(Spec, Stage.Now.Night))
    {
        Stage.Night.WaitForFirst();
        _stormDay = Stage.Now.Night;
    }
    if (!LightningNow(Spec, Stage.Now))
    {
        _lightningNight = 0;
        return;
    }
    if (_lightningNight != Stage.Now.Night)
    {
        _lightningNight = Stage.Now.Night;
        _lightningIn = _rng.Range(LightningEveryMin, LightningEveryMax);
    }
    _lightningIn -= dt;
    if (_lightningIn > 0.0f)
        return;
    _lightningIn = _rng.Range(LightningEveryMin, LightningEveryMax);
    StrikeLightning();
}

void StormRules::StrikeLightning()
{
    constexpr int Tries = 6;
    std::vector<CraftPlayer*>& anchors = Stage.Anchors();
    const auto underRoof = [&](const CraftPlayer* p) { return !Bodies::OpenSky(World(), p->Position); };
    const bool inTheOpen = !std::all_of(anchors.begin(), anchors.end(), underRoof);
    if (inTheOpen)
        std::erase_if(anchors, underRoof);
    if (anchors.empty())
        return;
    const CraftPlayer& near = *anchors[_rng.Range(0, static_cast<int>(anchors.size()))];
    bool onThem = inTheOpen && _rng.Chance(LightningOnThem);
    for (int i = 0; i < Tries; ++i)
    {
        const Vec3 at = std::exchange(onThem, false) ? near.Position
                                                     : Stage.Walking.Around(near.Position, _rng, LightningNear, LightningFar);
        const Cell column = Cell::Of(at);
        const int surface = World().Surface(column.X, column.Z);
        if (surface >= 0)
            return LightningAt({at.x, static_cast<float>(surface), at.z});
    }
}

void StormRules::LightningAt(const Vec3& at)
{
    const CraftPlayer* first = nullptr;
    for (CraftPlayer& p : Stage.Players)
    {
        if (!p.Alive() || Flat::DistanceXZ(p.Position, at) > LightningReach || at.y - p.Position.y > 1.8f ||
            !Bodies::OpenSky(World(), p.Position))
            continue;
        Stage.Harm.HurtPastArmor(p, p.Armor() < 1 ? LightningDamage : LightningDamage / 2.0f);
        if (!first)
            first = &p;
    }
    Stage.Emit(CraftEventKind::Lightning, {.Player = first, .Cell = Cell::Of(at), .At = at});
}

void StormRules::BreakHeart(CraftPlayer* by, const Cell& c)
{
    if (std::exchange(HeartBroken, true))
        return;
    Mob* silent = Stage.Silent.Out();
    Stage.EmitCell(CraftEventKind::HeartBroken, c, by, 0, silent ? silent->Id : 0);
    if (silent)
        Stage.Silent.Vanish(*silent);
}

bool StormRules::StormyDay() const
{
    return _stormDay == Stage.Now.Night;
}

}
