#include "games/gloamforge/mobs/Enclosure.h"

namespace Zuvo::Games::Gloamforge::Testing
{

class Poses : public Enclosure
{
protected:
    Picture Show(const Moment& moment)
    {
        SCOPED_TRACE(testing::Message() << "kind " << static_cast<int>(moment.Kind) << ", state " << static_cast<int>(moment.State));
        Live(moment);
        const float height = std::max(Logic::MobKinds::BodyHeight(moment.Kind), 1.4f), far = height * 3.4f + 0.8f;
        LookFrom({0, height * 0.5f + far * 0.16f, -far}, {0, height * 0.5f, 0});
        return Portray(View->Place(), 400);
    }
};

/// Everybody in all poses that matter.
TEST_F(Poses, Sheet)
{
    using enum MobKind;
    using enum MobState;
    using Event = CraftEventKind;
    const std::vector<Moment> moments{
        {Zombie, Chase, 1.1f, 2.0f}, {Zombie, Burn, 0.9f}, {Hisser, Chase, 1.0f, 2.4f}, {Hisser, Fuse, 1.5f}, {Hisser, Crumble, 0.5f},
        {BoneArcher, Chase, 1.0f, 1.8f}, {BoneArcher, Aim, 1.2f}, {BoneArcher, Aim, 1.6f, 0, Event::ArrowShot, 0.05f}, {Weaver, Wander}, {Weaver, Chase, 1.05f, 3.2f},
        {Weaver, Leap, 0.22f}, {Watcher, Wander, 1.0f, 2.0f}, {Watcher, Angry, 1.0f}, {Watcher, Carry, 1.0f}, {Watcher, Attack, 1.0f, 0, Event::ZombieAttacks, 0.18f},
        {NightFlyer, Circle, 1.0f, 6.0f}, {NightFlyer, Swoop, 1.0f, 9.0f}, {Listener, Emerge, 1.6f}, {Listener, Sniff, 1.2f}, {Listener, Chase, 1.1f, 3.4f},
        {Listener, Chase, 1.1f, 3.4f, Event::Broken, 0.2f, true},
        {Listener, Charge, 1.8f}, {Listener, Attack, 1.0f, 0, Event::ZombieAttacks, 0.25f}, {Listener, Attack, 1.0f, 0, Event::SonicBoom, 0.12f},
        {Wailer, Wander}, {Wailer, Aim, 1.2f}, {Wailer, Wander, 2.0f, 0, Event::WailerWails, 1.0f}, {Wailer, Rise, 1.0f},
        {FlameSpirit, Wander}, {FlameSpirit, Aim, 1.0f}, {BlackBone, Chase, 1.0f, 3.0f}, {BlackBone, Attack, 1.0f, 0, Event::ZombieAttacks, 0.3f},
        {BlackBone, Attack, 1.0f, 0, Event::ZombieAttacks, 0.2f}, {Shell, Shut}, {Shell, Peek}, {Shell, Aim, 1.2f},
        {Pig, Wander, 1.0f, 1.2f}, {Pig, Stare, 1.5f}, {Cow, Panic, 1.0f, 3.0f}, {Sheep, Crumble, 0.6f}, {Chicken, Panic, 1.0f, 2.6f},
        {EmberBoar, Rush, 1.0f, 4.0f}, {SilentHead, Lurk}, {SilentHead, Take, 1.0f}, {ElderSilent, Wander}, {ElderSilent, Wander, 2.0f, 0, Event::ElderRoars, 1.0f},
    };
    constexpr size_t PerSheet = 15;
    for (const bool night : {false, true})
        for (size_t first = 0; first < moments.size(); first += PerSheet)
        {
            SetTime(night);
            ContactSheet sheet(5);
            for (size_t i = first; i < std::min(first + PerSheet, moments.size()); ++i)
                sheet.Add(Show(moments[i]));
            Keep((night ? "poses-night-" : "poses-day-") + std::to_string(first / PerSheet + 1), sheet.Joined());
        }
}

}
