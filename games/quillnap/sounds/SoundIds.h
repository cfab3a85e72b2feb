#pragma once

#include <string_view>

namespace Zuvo::Games::Quillnap
{

/// The effects of the game, in the order in which they are made when a room begins: what thieves hear first comes first.
inline constexpr std::string_view SoundIds[] = {
    "egg.grab", "egg.snatch", "egg.home", "egg.hatch", "egg.rare", "egg.lost", "guardian.alert.hen", "guardian.alert.boar",
    "guardian.alert.swan", "guardian.alert.scorpion", "guardian.alert.yeti", "guardian.alert.salamander", "guardian.alert.kitsune",
    "guardian.alert.golem", "guardian.idle.hen", "guardian.idle.boar", "guardian.idle.swan", "guardian.idle.scorpion",
    "guardian.idle.yeti", "guardian.idle.salamander", "guardian.idle.kitsune", "guardian.idle.golem", "guardian.catch", "trap.place",
    "trap.snap", "farm.lock", "farm.unlock", "farm.alarm", "coin.tick", "treadmill.run", "buy", "rebirth", "pet.fuse", "gate.pass",
    "gate.closed", "coin", "golem.stomp", "crystal.pickup", "bloom.start", "bloom.end", "frog.croak", "frog.gulp", "frog.burp",
    "chest.catch", "chest.monster", "parasite.found", "hatch.bloom", "hatch.mecha", "rift.open", "rift.hum", "overlord.rise",
    "overlord.roar", "overlord.voice", "rift.windup", "rift.slam", "rift.sweep", "rift.stun", "rift.crystal", "rift.limb", "rift.won",
    "rift.failed", "sling.twang", "sling.splat", "sling.hit", "altar.chime", "shrine.hum", "shrine.fuse", "hill.light", "hill.shadow",
    "guardian.alert.seraph", "guardian.alert.seraph.shadow", "guardian.idle.seraph", "guardian.idle.seraph.shadow", "hatch.fractured",
    "hatch.luminous", "charm.on", "charm.off", "whisk.babble", "whisk.babble.2", "whisk.babble.3", "whisk.cackle", "whisk.huff",
    "whisk.pod", "raid.alarm", "raid.start", "raid.end", "drone.whine", "drone.zap", "drone.zapped", "drone.down", "samples",
    "part.get", "lostpart.twinkle", "mech.warn", "mech.hum", "mech.land", "mech.step", "mech.servo", "mech.launch", "mech.boom",
    "mech.charge", "mech.beam", "mech.phase", "mech.cell", "mech.arm", "mech.won", "mech.failed", "lab.bubble", "lab.offer",
    "shop.chime", "pity.top", "vault.clank", "vault.open", "crate.crunch", "crate.open", "chompy.egg", "hatch.eternal",
    "hatch.scrambled", "hatch.skeletal", "blaster.shot", "blaster.splash", "guardian.alert.treant", "guardian.idle.treant",
    "treant.step", "guardian.snore", "wisp.call", "wisp.away", "wisp.back", "forest.open", "tree.egg", "tree.bloom",
    "butterflies.start", "butterflies.end", "butterfly.flutter", "net.swish", "essence.made", "hatch.enchanted", "mushroom.0",
    "mushroom.1", "mushroom.2", "mushroom.3", "mushroom.4", "mushroom.wake", "mushroom.wrong", "mushroom.round", "mushroom.won",
    "secret.egg", "lute.found", "lute.tune", "star.fall", "star.land", "star.twinkle", "star.take", "mount.made", "mount.up",
    "mount.down", "mount.unseat", "mount.step.light", "mount.step.hoof", "mount.step.heavy", "race.call", "race.join", "race.beep",
    "race.go", "race.ring", "race.nitro", "race.finish", "race.out", "brook.flow", "portal.whoosh", "portal.whoosh.home", "portal.hum",
    "guardian.alert.bonehound", "guardian.idle.bonehound", "guardian.alert.boglurker", "guardian.idle.boglurker",
    "guardian.alert.butler", "guardian.idle.butler", "head.giggle", "head.windup", "head.lunge", "head.down", "head.rise", "candy.get",
    "pumpkins.start", "pumpkins.end", "pumpkin.pick", "bloodmoon.toll", "bloodmoon.set", "train.whistle", "train.bell", "train.chug",
    "train.brakes", "train.board", "ticket.buy", "pumpkin.thud", "pumpkin.egg", "echo.whimper", "echo.howl", "echo.yip",
    "memory.twinkle", "memory.found", "hatch.spectral", "hatch.zombified", "egg.boost", "egg.boost.ready",
};

}
