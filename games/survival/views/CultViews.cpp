#include "games/survival/views/CultViews.h"

#include "base/Random.h"
#include "games/survival/views/SurvivalClient.h"
#include "platform/audio/AudioDirector.h"
#include "platform/scenery/Build.h"
#include "platform/scenery/Halo.h"
#include "platform/scenery/ZuvoMaterials.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;

namespace
{

constexpr Color Orb = Color::Hex(0x7CFFB0), OrbBurst = Color::Hex(0xA8FFD0);
constexpr float BurstSeconds = 0.45f;
constexpr float HandHeight = 1.4f, GroundHeight = 0.3f, Arc = 1.2f;    // metres

}

void CultViews::Show(const Moment& now)
{
    for (const CultNetState& state : _runner.Cultists)
        Show(state, now);
    std::erase_if(_keepers, [this](const auto& known)
    {
        if (std::ranges::find(_runner.Cultists, known.first, &CultNetState::Id) != _runner.Cultists.end())
            return false;
        known.second.Figure.Root->Destroy();
        return true;
    });
    FlyOrbs(now.Delta);
}

std::optional<Vec3> CultViews::KeeperAt(int id) const
{
    const auto found = _keepers.find(id);
    return found == _keepers.end() || !found->second.Figure.Root->IsActiveSelf() ? std::nullopt
                                                                                 : std::optional(found->second.Figure.Root->Position());
}

void CultViews::Show(const CultNetState& state, const Moment& now)
{
    const Vec3 place(state.X, 0, state.Z);
    const bool isSeen = !state.Gone && glm::distance(now.Eye, place) < DrawDistance;
    const auto known = _keepers.find(state.Id);
    if (known == _keepers.end() && !isSeen)
        return;
    CultView& keeper = known != _keepers.end() ? known->second : _keepers[state.Id];
    const bool isNew = !keeper.Figure.Root;
    if (isNew)
    {
        keeper.Figure = FigureModels::MakeCultist(state.Kind, _root);
        keeper.Last = state;
    }
    const CultNetState before = std::exchange(keeper.Last, state);
    Object& root = *keeper.Figure.Root;
    keeper.Fall = MoveTowards(keeper.Fall, state.State == CultState::Dead ? 1.0f : 0.0f, 2.5f * now.Delta);
    keeper.Jolt = MoveTowards(keeper.Jolt, 0, 4 * now.Delta);
    const Quat turn = Euler(80 * keeper.Fall - 30 * keeper.Jolt, state.YawDegrees(), 0);
    if (isSeen && (isNew || !root.IsActiveSelf()))
        keeper.Way.Appear(root, place, turn);
    root.SetActive(isSeen);
    if (!isSeen)
        return;
    if (!isNew)
        Sound(keeper, before);
    keeper.Way.Follow(root, place, turn, now.Delta);
    keeper.Figure.Animator->Speed = keeper.Way.Speed;
}

void CultViews::Sound(CultView& keeper, const CultNetState& before)
{
    const CultNetState& state = keeper.Last;
    const Vec3 chest = keeper.Figure.Root->Position() + Up * 1.2f;
    const bool isDead = state.State == CultState::Dead;
    if (state.Swings != before.Swings)
    {
        keeper.Figure.Animator->PlayStrike();
        AudioDirector::Hit(state.Kind == CultKind::Caster ? "cult.orb" : "cult.swing", chest, 0.8f, Random::Shared().Range(0.92f, 1.06f));
    }
    if (state.Health < before.Health)
    {
        keeper.Jolt = 1;
        SurvivalClient::OnBlow(chest);
    }
    if (state.Health < before.Health && !isDead)
        AudioDirector::Hit("animal.yelp", chest, 0.6f, 0.7f);
    if (isDead && before.State != CultState::Dead)
        AudioDirector::Hit("cult.fall", chest, 0.8f);
}

// Orbs

void CultViews::FlyOrbs(float dt)
{
    for (const OrbNetState& state : _runner.Orbs)
    {
        OrbView& orb = _orbs[state.Id];
        orb.IsThere = true;
        if (orb.Shown)
            continue;
        orb.From = {state.FromX, HandHeight, state.FromZ};
        orb.To = {state.ToX, GroundHeight, state.ToZ};
        orb.Flight = std::max(DistanceXZ(orb.From, orb.To) / std::max(state.Speed, 1.0f), 0.15f);
        orb.Shown = Build::Part(_root, "MistOrb", PrimitiveMeshes::LowSphere(), ZuvoMaterials::Glow(Orb), orb.From, Vec3(0.38f));
    }
    for (auto at = _orbs.begin(); at != _orbs.end();)
    {
        OrbView& orb = at->second;
        if (!std::exchange(orb.IsThere, false))
        {
            Land(orb);
            at = _orbs.erase(at);
            continue;
        }
        orb.Flown = std::min(orb.Flown + dt, orb.Flight);
        const float way = orb.Flown / orb.Flight;
        orb.Shown->SetLocalPosition(Lerp(orb.From, orb.To, way) + Up * (std::sin(way * Pi) * Arc));
        ++at;
    }
    std::erase_if(_bursts, [dt](Burst& burst)
    {
        burst.Left -= dt;
        burst.Shown->SetLocalScale(burst.Shown->LocalScale() * (1 + 2.5f * dt));
        burst.Shown->Get<MeshRenderer>()->SetColor(OrbBurst.WithAlpha(0.4f * Clamp01(burst.Left / BurstSeconds)));
        if (burst.Left > 0)
            return false;
        burst.Shown->Destroy();
        return true;
    });
}

void CultViews::Land(const OrbView& orb)
{
    orb.Shown->Destroy();
    _bursts.push_back(
        {Build::Part(_root, "MistBurst", PrimitiveMeshes::LowSphere(), ZuvoMaterials::NewFade(nullptr, OrbBurst), orb.To, Vec3(0.7f)), BurstSeconds});
    AudioDirector::Hit("cult.burst", orb.To, 0.8f, Random::Shared().Range(0.95f, 1.08f));
}

}
