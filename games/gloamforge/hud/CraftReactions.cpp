#include "games/gloamforge/hud/CraftReactions.h"

#include "games/gloamforge/hud/effects/Veils.h"

namespace Zuvo::Games::Gloamforge::CraftReactions
{

using enum Logic::CraftEventKind;
using enum Audience;
using Logic::EventDetail;
using Logic::MobKind;

std::span<const Notice> Notices()
{
    constexpr bool Bad = true, Good = false;
    static const Notice Table[] = {
        {Deposited, Mine, "gloamforge.deposited_mine"},
        {Deposited, Others, "gloamforge.deposited"},
        {BeaconWaits, All, "gloamforge.beacon_waits", Good, 4, 8},
        {PlayerDown, Others, "gloamforge.someone_down", Bad},
        {VoidTook, Others, "gloamforge.someone_void", Bad},
        {VoidTook, Mine, "gloamforge.void_took", Bad, 4.5f, 0, {}, &EventDetail::NoCrystals},
        {SilentAppears, Mine, "gloamforge.watched", Good, 4},
        {BedSet, Mine, "gloamforge.bed_set", Good, 4},
        {Starving, Mine, "gloamforge.starving", Bad, 3.5f, 12},
        {WatcherAngry, Mine, "gloamforge.watcher_angry", Bad},
        {SpawnerBroken, Mine, "gloamforge.spawner_broken"},
        {Swoop, Mine, "gloamforge.flyer_dives", Bad, 2.5f, 6},
        {Lightning, Mine, "gloamforge.lightning_hit", Bad, 3},
        {SonicBoom, Mine, "gloamforge.boom_hit", Bad, 3, 0, MobKind::Listener},
        {Withered, Mine, "gloamforge.withered_toast", Bad, 3, 5, MobKind::BlackBone},
        {FireballReturned, Mine, "gloamforge.fireball_returned", Good, 2.5f},
        {OrbBroken, Mine, "gloamforge.orb_broken", Good, 2.5f},
        {GatewayUsed, Mine, "gloamforge.gate_used", Good, 4, 8},
        {EchoBlink, Mine, "gloamforge.echo_blink", Good, 3, 6},
        {EyeLanded, Mine, "gloamforge.eye_landed", Good, 3, 0, {}, &EventDetail::EyeArrived},
        {EyeLanded, Mine, "gloamforge.eye_lost", Bad, 3, 0, {}, &EventDetail::EyeLost},
        {ListenerGone, All, "gloamforge.listener_gone"},
        {ElderGone, All, "gloamforge.elder_gone"},
    };
    return Table;
}

std::span<const Cue> Cues()
{
    static constexpr Cue Table[] = {
        {Broken, Mine, "break", Cue::There, 0.55f, 0.9f, 1.15f},
        {Broken, Others, "break", Cue::There, 0.4f, 0.9f, 1.15f},
        {Placed, All, "place", Cue::There, 0.5f, 0.9f, 1.1f},
        {Deposited, All, "chime", Cue::There, 0.8f},
        {NightFalls, All, "gong", Cue::Stinger, 0.7f},
        {ZombieRises, All, "zombie.groan", Cue::There, 0.75f, 0.8f, 1.0f},
        {DawnBreaks, All, "powerup", Cue::Flat, 0.6f},
        {PlayerHurt, Mine, "zombie.hit", Cue::Flat, 0.6f},
        {PlayerDown, Mine, "down", Cue::Stinger, 1.0f},
        {PlayerTaken, Mine, "silent.strike", Cue::Stinger, 1.0f},
        {SilentAppears, Mine, "whisper", Cue::Flat, 0.5f},
        {TorchSnuffed, All, "snuff", Cue::There, 0.8f},
        {Defeat, All, "lose", Cue::Stinger, 0.8f},
        {Ate, Mine, "craft.eat", Cue::Flat, 0.6f, 0.95f, 1.08f},
        {Ate, Others, "craft.eat", Cue::There, 0.4f, 0.95f, 1.08f},
        {Smelted, Mine, "craft.smelted", Cue::There, 0.6f},
        {Smelted, Others, "craft.smelted", Cue::There, 0.35f},
        {Crafted, Mine, "craft.make", Cue::Flat, 0.5f, 0.95f, 1.05f},
        {BedSet, Mine, "craft.bed", Cue::Flat, 0.6f},
        {GatewayUsed, Mine, "gate.through", Cue::Flat, 0.8f},
        {GatewayUsed, Others, "gate.through", Cue::There, 0.7f, 0.95f, 1.05f},
        {EchoBlink, Mine, "echo.blink", Cue::Flat, 0.75f, 0.96f, 1.04f},
        {EchoBlink, Others, "echo.blink", Cue::There, 0.6f, 0.95f, 1.05f},
    };
    return Table;
}

std::span<const Jolt> Jolts()
{
    static const Jolt Table[] = {
        {.Kind = PlayerHurt, .Pain = 0.45f, .MostPain = 0.8f},
        {.Kind = Starving, .Pain = 0.25f, .MostPain = 0.6f},
        {.Kind = LavaBurn, .Pain = 0.6f, .MostPain = 0.6f},
        {.Kind = PlayerDown, .Buzzes = true},
        {.Kind = PlayerTaken, .Buzzes = true},
        {.Kind = VoidTook, .Buzzes = true},
        {.Kind = WatcherAngry, .Flash = FlashColors::Watcher, .Strength = 0.8f, .ShakeSeconds = 0.6f, .ShakeMeters = 0.14f, .Buzzes = true},
        {.Kind = SonicBoom, .Flash = FlashColors::Boom, .Strength = 0.85f, .ShakeSeconds = 0.7f, .ShakeMeters = 0.3f, .Buzzes = true},
        {.Kind = Lightning, .Flash = FlashColors::Lightning, .Strength = 0.9f, .ShakeSeconds = 0.5f, .ShakeMeters = 0.2f, .Buzzes = true},
        {.Kind = Withered, .Flash = FlashColors::Wither, .Strength = 0.5f, .Every = 5},
        {.Kind = Floated, .Flash = FlashColors::Float, .Strength = 0.35f, .Buzzes = true},
        {.Kind = BoarRush, .Buzzes = true},
    };
    return Table;
}

}
