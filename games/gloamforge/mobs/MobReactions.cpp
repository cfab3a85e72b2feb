// What happens on the stage reaches the creatures' views here.

#include "games/gloamforge/logic/stage/shared/Bodies.h"
#include "games/gloamforge/mobs/CraftMobViews.h"
#include "games/gloamforge/session/CraftAgent.h"
#include "games/gloamforge/session/CraftRunner.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

/// What is heard of a creature that has no view here.
struct Unseen
{
    CraftEventKind Kind;
    const char* Sound;
    float Height;        ///< Metres above the event.
};
// Read only when the event's mob has no view, since a view that exists answers for itself in
// Happens.
constexpr Unseen Sounds[] = {
    {CraftEventKind::Fuse, "hisser.hiss", 1.1f},
    {CraftEventKind::WatcherAngry, "watcher.scream", 2.75f},
    {CraftEventKind::WatcherBlink, "watcher.blink", 1.5f},
    {CraftEventKind::Swoop, "flyer.swoop", 0.0f},
    {CraftEventKind::SonicBoom, "listener.boom", 0.0f},
    {CraftEventKind::WailerWails, "wailer.wail", 2.0f},
};

/// What carries through the ground, but for steps.
bool Vibrates(const StageEventNet& event)
{
    switch (event.Kind)
    {
    case CraftEventKind::Broken:
    case CraftEventKind::Placed:
    case CraftEventKind::ZombieHit:
    case CraftEventKind::PlayerHurt:
    case CraftEventKind::Ate:
    case CraftEventKind::AnimalHurt:
    case CraftEventKind::AnimalDies:
    case CraftEventKind::Exploded:
    case CraftEventKind::ChestOpened:
    case CraftEventKind::IcicleFell:
    case CraftEventKind::EarHeard:
    case CraftEventKind::Shriek:
        return true;
    // A crumbling listener does not set off the others, and an arrow that struck nothing makes no
    // vibration.
    case CraftEventKind::ZombieCrumbles:
        return event.Detail().Creature() != MobKind::Listener;
    case CraftEventKind::ArrowStruck:
        return event.Detail().Struck() != ArrowEnd::Nothing;
    default:
        return false;
    }
}

}

Vec3 CraftMobViews::AgentAt(uint64_t who, const Vec3& otherwise) const
{
    const auto& agents = _runner->Agents();
    // An id of 0 means nobody, so it matches no agent and the caller's fallback position is used.
    const auto found = std::ranges::find_if(agents, [who](const CraftAgent* agent) { return who != 0 && agent->ObjectId() == who; });
    return found == agents.end() ? otherwise : (*found)->Owner().Position();
}

/// Under the open sky no listener hears anything.
void CraftMobViews::TellListeners(const StageEventNet& event)
{
    // The test is made where the event happened, not where a listener stands. Without a world the
    // sky cannot be tested, and the sound is passed on.
    if (_around->Gen && Bodies::OpenSky(_around->Gen->World, event.At))
        return;
    for (const auto& [id, view] : _views)
        view->HearsSound(event.At);
}

void CraftMobViews::OnEvent(const StageEventNet& event)
{
    constexpr double Awe = 3.0;    // seconds
    // Comes first because the PlayerHurt branch below returns early, and that blow must still
    // reach the listeners.
    if (Vibrates(event))
        TellListeners(event);
    // The mob is told through SeesHurt alone; Happens and the fallback sounds are skipped.
    if (event.Kind == CraftEventKind::PlayerHurt)
    {
        if (const auto found = _views.find(event.Mob); found != _views.end())
            found->second->SeesHurt(event.At);
        return;
    }
    if (event.Kind == CraftEventKind::Withered)
    {
        const Vec3 at = AgentAt(event.Who, event.At) + Up * 1.1f;
        _around->SoundWithin(44.0f, "wither.hit", at, 0.85f, {0.94f, 1.06f});
        CraftParticles::Emit(CraftFx::Smoke, MobColors::WitherSmoke, at, 8);
    }
    else if (event.Kind == CraftEventKind::Floated)
        _around->SoundWithin(30.0f, "float.lift", AgentAt(event.Who, event.At) + Up, 0.8f, {0.95f, 1.05f});
    else if (event.Kind == CraftEventKind::ElderRises)
        _around->AweUntil = _around->Now + Awe;

    // The effects above don't return, so a view with that mob id still gets Withered, Floated and
    // ElderRises.
    if (const auto found = _views.find(event.Mob); found != _views.end())
        found->second->Happens(event);
    else if (const auto sound = std::ranges::find(Sounds, event.Kind, &Unseen::Kind); sound != std::end(Sounds))
        _around->Sound(sound->Sound, event.At + Up * sound->Height, 1.0f, {0.95f, 1.05f});
}

MobView* CraftMobViews::NearestOf(MobKind kind, const Vec3& muzzle, float within) const
{
    MobView* nearest = nullptr;
    for (const auto& [id, view] : _views)
        if (const std::optional<Vec3> at = view->Kind == kind ? view->Muzzle() : std::nullopt; at && glm::distance(*at, muzzle) < within)
        {
            // `within` shrinks to each find, so a later one must be strictly nearer: from 2.5,
            // views at 2.0 and 1.2 leave the second. With nobody in range the answer is null.
            within = glm::distance(*at, muzzle);
            nearest = view.get();
        }
    return nearest;
}

/// The server doesn't say who shot: it is whoever stands where the thing comes from.
void CraftMobViews::OnLaunch(const LaunchNet& launch)
{
    constexpr double SameOrb = 12.0;    // seconds
    struct Shooter
    {
        MobKind Kind;
        float Within;    ///< Metres
    };
    // Indexed by the projectile kind's number, so the order must match ProjectileKind and a new
    // kind needs a row. The distances bound how far a muzzle may be from the launch point.
    constexpr Shooter Shooters[] = {{MobKind::BoneArcher, 2.5f}, {MobKind::Wailer, 4.5f}, {MobKind::FlameSpirit, 2.0f}, {MobKind::Shell, 1.8f},
                                    {MobKind::BoneArcher, 2.5f}};
    if (launch.ByPlayer)
        return;
    if (launch.Kind == ProjectileKind::Orb)
    {
        // A repeated id within 12 s counts as the same orb, so its shooter doesn't go through the
        // motion again.
        if (std::ranges::any_of(_orbs, [&](const Launch& orb) { return orb.Id == launch.Id && _around->Now - orb.When < SameOrb; }))
            return;
        // A ring: the oldest entry makes way, so memory stays fixed and a repeat is missed once
        // that many newer orbs have come.
        _orbs[_nextOrb] = {launch.Id, _around->Now};
        _nextOrb = (_nextOrb + 1) % _orbs.size();
    }
    const Shooter& shooter = Shooters[static_cast<size_t>(launch.Kind)];
    if (MobView* const view = NearestOf(shooter.Kind, launch.From, shooter.Within))
        view->Shoots();
}

}
