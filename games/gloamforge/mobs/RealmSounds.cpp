/*
 * Walks through the list of sounds that belongs to the stage and asks the sound bank for one clip
 * at a time. Prepare is made to be called again and again: its fields carry the progress from call
 * to call, and it does nothing once the list is through or while there is no stage.
 */
#include "games/gloamforge/mobs/RealmSounds.h"

#include "games/gloamforge/mobs/Surroundings.h"
#include "platform/audio/bank/SoundBank.h"

namespace Zuvo::Games::Gloamforge
{

namespace
{

constexpr const char* Ember[] = {"wailer.wail", "wailer.aim", "fireball.shoot", "fireball.fly", "fireball.burst", "fireball.return", "spirit.breath",
                                 "spirit.flare", "spirit.bolt", "blackbone.rattle", "blackbone.strike", "wither.hit", "boar.grunt", "boar.rush",
                                 "soulflame.crackle", "glow.hum", "soulsand.step"};
constexpr const char* Isles[] = {"shell.open", "shell.shut", "shell.clunk", "orb.fly", "orb.hit", "orb.break", "float.lift", "eye.throw", "eye.land",
                                 "watcher.hum", "watcher.blink"};
constexpr const char* Finale[] = {"elder.rise", "elder.step", "elder.roar", "elder.fall", "eye.throw", "eye.land", "watcher.hum", "watcher.blink"};

std::span<const char* const> SoundsOf(const Logic::StageSpec& spec)
{
    // The order decides: Ember Deep wins over the kind of stage, and a finale in the Far Isles
    // gets the finale's list.
    if (spec.Realm == Logic::Realm::EmberDeep)
        return Ember;
    if (spec.Kind == Logic::StageKind::Finale)
        return Finale;
    if (spec.Realm == Logic::Realm::FarIsles)
        return Isles;
    return {};
}

}

void RealmSounds::Prepare(const Surroundings& around)
{
    constexpr double Every = 0.2;
    constexpr int MostTries = 25;
    const std::span<const char* const> sounds = around.Spec ? SoundsOf(*around.Spec) : std::span<const char* const>();
    if (_next >= sounds.size() || around.Now < _askAt)
        return;
    _askAt = around.Now + Every;
    // A clip that doesn't come is given up after 25 tries, 0.2 s or more apart, so it holds up the
    // others for about 5 s and not for ever.
    if (!Platform::SoundBank::Clip(sounds[_next]) && ++_tries < MostTries)
        return;
    _tries = 0;
    ++_next;
}

}
