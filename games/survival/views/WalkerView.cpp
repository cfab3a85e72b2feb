#include "games/survival/views/WalkerView.h"

#include "platform/audio/AudioDirector.h"
#include "platform/scenery/Scenery.h"

namespace Zuvo::Games::Survival
{

using namespace Platform;
using enum Platform::Shape;

namespace
{

constexpr float ToldWithin = 45;    // metres
constexpr uint32_t Bone = 0xD8D2C4, Dark = 0x3A3632, Twig = 0x4A3F36, Eyes = 0xFFA040;

/// Over three metres of it. Faces +z.
Object& MakeNightwalker(Object& root)
{
    Scenery pieces;
    const auto add = [&](Platform::Shape shape, uint32_t tint, const Vec3& place, const Vec3& size, const Vec3& turn = Zero)
    { pieces.Add(Piece{shape, tint, place, size, turn, tint == Eyes ? Glows : 0.05f}); };
    for (const float side : {-1.0f, 1.0f})
    {
        add(Cylinder, Bone, {0.16f * side, 0.9f, 0}, {0.14f, 0.9f, 0.14f});
        for (int ring = 0; ring < 3; ++ring)
            add(Cylinder, Dark, {0.16f * side, 0.35f + 0.55f * static_cast<float>(ring), 0}, {0.15f, 0.02f, 0.15f});
        add(Cylinder, Bone, {0.27f * side, 1.9f, 0.08f}, {0.09f, 0.85f, 0.09f}, {4, 0, 4 * side});
        for (const float finger : {-0.05f, 0.0f, 0.05f})
            add(Cone, Dark, {0.33f * side + finger, 1.08f, 0.02f}, {0.04f, 0.34f, 0.04f}, {180, 0, 0});
        add(Ball, Eyes, {0.075f * side, 3.24f, 0.2f}, {0.1f, 0.06f, 0.05f});
    }
    add(Cylinder, Bone, {0, 2.35f, 0.04f}, {0.36f, 0.62f, 0.3f}, {6, 0, 0});
    for (int rib = 0; rib < 4; ++rib)
        add(Cylinder, Dark, {0, 1.95f + 0.28f * static_cast<float>(rib), 0.04f + 0.02f * static_cast<float>(rib)}, {0.37f, 0.015f, 0.31f}, {6, 0, 0});
    add(Cube, Bone, {0, 3.18f, 0.06f}, {0.3f, 0.42f, 0.28f});
    for (int twig = 0; twig < 9; ++twig)
    {
        const float turn = 40.0f * static_cast<float>(twig);
        add(Cylinder, Twig, Vec3(0.12f, 0, 0.1f) * HeadingVector(turn) + Up * 3.5f, {0.025f, 0.16f + 0.04f * static_cast<float>(twig % 3), 0.025f},
            {twig % 2 ? 42.0f : 28.0f, turn, 0});
    }
    Object& walker = root.AddChild("Nightwalker");
    pieces.Finish(walker, false);
    walker.SetActive(false);
    return walker;
}

}

std::optional<Vec3> WalkerView::Position() const
{
    if (!_walker || !_walker->IsActiveSelf())
        return std::nullopt;
    const Vec3 place = _walker->Position();
    return Vec3(place.x, 0, place.z);
}

void WalkerView::Show(const Moment& now)
{
    const WalkerNetState state = _runner.Walker;
    const bool isThere = state.State != NightwalkerState::Gone;
    if (isThere && !_walker)
        _walker = MakeNightwalker(_root);
    if (isThere)
    {
        if (!_walker->IsActiveSelf())
            _walker->SetLocalPose({state.X, 0, state.Z}, AngleAxis(state.YawDegrees(), Up));
        Move(state, now);
        Sound(state, now);
    }
    if (_walker)
        _walker->SetActive(isThere);
    _state = state.State;
}

/// It hops when it runs, and shivers when light holds it.
void WalkerView::Move(const WalkerNetState& state, const Moment& now)
{
    const bool isHunting = state.State == NightwalkerState::Hunting;
    Vec3 place = Approach(_walker->LocalPosition(), {state.X, 0, state.Z}, isHunting ? 9 : 6, now.Delta);
    place.y = isHunting ? std::abs(std::sin(6.5f * now.Time)) * 0.1f : 0;
    if (state.State == NightwalkerState::Frozen)
        place += _walker->LocalRotation() * Right * (std::sin(55 * now.Time) * 0.035f);
    const Quat turn = Euler(isHunting ? 8.0f : 0.0f, state.YawDegrees(), 0);
    _walker->SetLocalPose(place, Slerp(_walker->LocalRotation(), turn, 1 - std::exp(-4 * now.Delta)));
}

void WalkerView::Sound(const WalkerNetState& state, const Moment& now)
{
    if (state.State == _state)
        return;
    const Vec3 mouth(state.X, 3, state.Z);
    if (state.State == NightwalkerState::Hunting && _state == NightwalkerState::Watching)
        AudioDirector::Hit("walker.hunt", mouth);
    if (state.State == NightwalkerState::Frozen)
        AudioDirector::Hit("walker.held", mouth, 0.9f);
    if (state.State == NightwalkerState::Leaving && _state == NightwalkerState::Frozen)
        AudioDirector::Hit("walker.flee", mouth);
    if (state.State != NightwalkerState::Watching || !now.Me || _toldCycle == now.Clock.Cycle ||
        glm::distance(*now.Me, {state.X, 0, state.Z}) >= ToldWithin)
        return;
    _toldCycle = now.Clock.Cycle;
    _seen.Raise();
    AudioDirector::Play("nightwalker", 0.9f);    // A warning: as loud wherever it stands.
}

}
