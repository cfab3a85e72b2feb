/*
 * Brings the sounds to life on the runner's object and drives them. A scene extension adds the
 * component where there is a display and audio; LateUpdate waits for a spawned room that isn't the
 * server, then Begin makes every joined sound and subscribes to the room's events. From then on
 * each frame warms up effects, reads the listener into _now, and calls Listen or, while the
 * speaker is closed, Quiet. Events get that same _now as the last frame left it.
 */
#include "games/quillnap/sounds/EggSounds.h"

#include "engine/graphics/Camera.h"
#include "engine/world/World.h"
#include "games/quillnap/sounds/SoundIds.h"
#include "platform/audio/AudioDirector.h"
#include "platform/audio/bank/SoundBank.h"
#include "platform/scenery/Build.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr float ZoneSlack = 4;                       // metres past a border before a place sounds different
constexpr size_t AskedAhead = 8, MadeAtATime = 3;    // effects in a frame

const bool Joined = Scenes::Extend(std::string(EggRunner::Scene), [](World& world)
{
    if (!Build::Headless() && AudioDirector::Instance())
        world.FindFirst<EggRunner>()->Owner().Add<EggSounds>();
});

/// The whole dimension is haunted, its station too.
int BiomeAt(EggSpace space, float z)
{
    return space == EggSpace::Dimension ? std::max(DimensionLayout::ReachedAt(z), DimensionLayout::FirstBiome) : ValleyLayout::ReachedAt(z);
}

}

std::vector<EggSounds::Maker>& EggSounds::Makers()
{
    // Made at first use, since the Joined constants of other files fill it during static
    // initialisation, whose order between files isn't fixed.
    static std::vector<Maker> makers;
    return makers;
}

void EggSounds::Begin(EggRunner& room)
{
    _room = &room;
    _startedAt = Clock::Time();
    _home = Owner().AddChild("EggSounds");
    for (const Maker& make : Makers())
        _sounds.push_back(make({*_room, _out, *_home}));
    _events = _room->ClientEvent.Subscribe([this](const EggEvent& e)
    {
        for (const auto& sound : _sounds)
            sound->OnEvent(e, _now);
    });
}

void EggSounds::LateUpdate()
{
    const AudioDirector* director = AudioDirector::Instance();
    if (!director)
        return;
    if (!_room)
    {
        EggRunner& room = *Owner().Get<EggRunner>();
        if (!room.IsSpawned() || room.IsServer())
            return;
        Begin(room);
    }
    WarmUp();
    ReadHearing();
    _out.Listen(_now.Ears, _now.Time, _room->IsSpawned() && director->Scene() == _room->GameId());
    for (const auto& sound : _sounds)
        _out.Open() ? sound->Listen(_now) : sound->Quiet();
}

void EggSounds::Destroyed()
{
    // The subscription goes first because its handler walks _sounds, and the sounds go before
    // _home because their loops hang below it.
    _events.Reset();
    _sounds.clear();
    if (_home)
        _home->Destroy();
}

void EggSounds::ReadHearing()
{
    EggAgent* me = EggAgent::Local();
    _now.Me = me;
    _now.Farm = me && me->PlotIndex() >= 0 ? &me->Farm.Value() : nullptr;
    const Camera* camera = Camera::Main();
    _now.Ears = camera ? camera->Owner().Position() : me ? me->Feet() : Zero;
    _now.Feet = me ? me->Feet() : _now.Ears;
    _now.Now = _room->ServerNow();
    _now.Time = static_cast<float>(Clock::Time() - _startedAt);
    _now.Zone = me ? ZoneAt(_now.Feet) : Hearing::Home;
}

int EggSounds::ZoneAt(const Vec3& feet)
{
    const EggSpace space = Spaces::Of(feet);
    if (std::exchange(_now.Space, space) != space)
        _zoneKnown = false;
    if (space == EggSpace::Hollow)
        return Hearing::Hollow;
    if (!std::exchange(_zoneKnown, true))
        return BiomeAt(space, feet.z);
    // Both points, 4 m behind and 4 m ahead, must lie in one biome before the zone changes. With a
    // border at z = 100 the old zone holds from 96 to 104, so pacing there doesn't flip it.
    const int behind = BiomeAt(space, feet.z - ZoneSlack);
    return behind == BiomeAt(space, feet.z + ZoneSlack) ? behind : _now.Zone;
}

/// A few in each frame, so that neither the background nor a frame gets too much to do.
void EggSounds::WarmUp()
{
    // _warm stops at the first effect that isn't ready, while up to eight from there on are asked
    // for. Ready ones further on count towards the three but don't move it.
    for (size_t i = _warm, made = 0; i < std::min(_warm + AskedAhead, std::size(SoundIds)) && made < MadeAtATime; ++i)
        if (SoundBank::Clip(std::string(SoundIds[i])))
        {
            ++made;
            if (i == _warm)
                ++_warm;
        }
}

}
