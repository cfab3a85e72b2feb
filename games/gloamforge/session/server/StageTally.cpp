/*
 * Counts what happens in a stage and puts it into one log line at the end. Events come in through
 * Count, which raises a counter for their kind and for some kinds adds a finer count or remembers
 * the creature's id; Saw remembers watchers and night flyers in the same way. Summary joins these
 * counts with sums over the stage's own players, so it has to wait until the last event is
 * counted. The count of beaten creatures also serves each player's own result.
 */
#include "games/gloamforge/session/server/StageTally.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "games/gloamforge/logic/stage/CraftStage.h"

namespace Zuvo::Games::Gloamforge
{

using namespace Logic;

namespace
{

// Read by the kind's number, so the order has to follow MobKind. A name missing at the end would
// leave an empty one without an error.
constexpr std::array<std::string_view, MobKinds::Count> KindNames{
    "Zombie", "SilentHead", "Pig", "Cow", "Sheep", "Chicken", "Hisser", "BoneArcher", "Weaver", "Watcher",
    "NightFlyer", "Listener", "Wailer", "FlameSpirit", "BlackBone", "EmberBoar", "Shell", "ElderSilent",
};
// Read by the number that SkyOn gives, so this order is fixed too.
constexpr std::array SkyNames{"Clear", "Rain", "Storm"};

std::string Weather(const StageSpec& spec)
{
    std::vector<std::string> nights;
    // Nights count from 1 and the last one is included. Two nights may read "night 1 Clear, night
    // 2 Storm (storm day)".
    for (int night = 1; night <= spec.Nights; ++night)
        nights.push_back(fmt::format("night {} {}{}", night, SkyNames[static_cast<size_t>(CraftWeather::SkyOn(spec, night))],
                                     CraftWeather::DayStorm(spec, night) ? " (storm day)" : ""));
    return fmt::format("{}", fmt::join(nights, ", "));
}

std::string_view Heart(const CraftStage& stage)
{
    // A stage without a heart is told apart from one whose heart was left whole.
    return !stage.Gen.HasHeart ? "no heart" : stage.Storms.HeartBroken ? "heart broken yes" : "heart broken no";
}

}

void StageTally::Count(const CraftEvent& event, std::optional<MobKind> mob)
{
    // Each event counts here by its kind. The switch adds only what the kind alone doesn't tell.
    ++_told[static_cast<size_t>(event.Kind)];
    switch (event.Kind)
    {
    // Despite its name this is where beaten creatures of other kinds are counted as well. Without
    // a player nobody gets the credit.
    case CraftEventKind::ZombieCrumbles:
        if (event.Player)
            CountBeaten(*event.Player, mob);
        break;
    // The comparison adds 1 or 0, and a creature of unknown kind adds 0.
    case CraftEventKind::PlayerTaken: _elderTakes += mob == MobKind::ElderSilent; break;
    case CraftEventKind::ArrowStruck: _arrowsInPlayers += event.Detail().Struck() == ArrowEnd::Player; break;
    case CraftEventKind::Lightning: _lightningHits += event.Player != nullptr; break;
    case CraftEventKind::EyeLanded: _eyesLanded += event.Detail().EyeArrived(); break;
    // The remainder keeps the index inside the array, whatever number the missile has.
    case CraftEventKind::FireballShot: ++_shots[static_cast<size_t>(event.Detail().Missile()) % _shots.size()]; break;
    case CraftEventKind::WailerWails:
    // Ids in a set, so one wailer that wails twice and then aims is still one.
    case CraftEventKind::WailerAims: _wailers.insert(event.Mob); break;
    case CraftEventKind::ShellOpens: _shells.insert(event.Mob); break;
    default: break;
    }
}

void StageTally::CountBeaten(const CraftPlayer& by, std::optional<MobKind> mob)
{
    // A creature known to be harmless doesn't count. One of unknown kind does, but only for the
    // player, so the kinds listed can add up to less than the total: "beaten 5: Zombie 3, Hisser
    // 1".
    if (mob && !MobKinds::IsHostile(*mob))
        return;
    ++_beaten[by.Id];
    if (mob)
        ++_beatenKinds[static_cast<size_t>(*mob)];
}

void StageTally::Saw(const Mob& mob)
{
    // Also by id, so a creature that is listed anew isn't counted twice.
    if (mob.Kind == MobKind::Watcher)
        _watchers.insert(mob.Id);
    else if (mob.Kind == MobKind::NightFlyer)
        _flyers.insert(mob.Id);
}

int StageTally::BeatenBy(const std::string& userId) const
{
    // Looked up without adding an entry, so asking about somebody who beat nothing gives 0 and
    // changes nothing.
    const auto found = _beaten.find(userId);
    return found == _beaten.end() ? 0 : found->second;
}

std::string StageTally::BeatenKinds() const
{
    std::vector<std::string> kinds;
    for (size_t i = 0; i < _beatenKinds.size(); ++i)
        if (_beatenKinds[i] > 0)
            kinds.push_back(fmt::format("{} {}", KindNames[i], _beatenKinds[i]));
    return kinds.empty() ? "none" : fmt::format("{}", fmt::join(kinds, ", "));
}

std::string StageTally::Finale(const CraftStage& stage) const
{
    if (stage.Spec.Kind != StageKind::Finale)
        return "no finale";
    // The stage knows how many hearts are left, the line tells how many are broken: 8 in all with
    // 3 left reads "hearts 5/8".
    const int hearts = static_cast<int>(stage.Gen.FinaleHearts.size());
    return fmt::format("finale: hearts {}/{}, elder out {} night(s), {} roar(s), {} take(s), fell {}", hearts - stage.Finale.HeartsLeft(), hearts,
                       Told(CraftEventKind::ElderRises), Told(CraftEventKind::ElderRoars), _elderTakes,
                       Told(CraftEventKind::ElderFalls) > 0 ? "yes" : "no");
}

std::string StageTally::Summary(const CraftStage& stage, std::string_view outcome, int editedCells) const
{
    using enum CraftEventKind;
    // Takes the field to add up as a pointer to member, so one loop serves all of the players'
    // counters.
    const auto sum = [&](int CraftPlayer::*deed)
    {
        int all = 0;
        for (const CraftPlayer& player : stage.Players)
            all += player.*deed;
        return all;
    };
    int beaten = 0;
    for (const auto& [userId, count] : _beaten)
        beaten += count;
    const auto shots = [this](ProjectileKind kind) { return _shots[static_cast<size_t>(kind)]; };
    // Bolts and orbs are announced as FireballShot too, so the ember part takes them off: 20 shots
    // with 12 bolts and 3 orbs leave 5 fireballs.
    const int bolts = shots(ProjectileKind::FireBolt), orbs = shots(ProjectileKind::Orb);

    std::string line = fmt::format("Gloamforge stage {} over: {} after {:.0f} s, {}/{} crystals, {} edited cells; ", stage.Spec.Stage, outcome,
                                   stage.Elapsed, stage.Delivered, stage.Needed, editedCells);
    line += fmt::format("crafted {}, smelted {}, eaten {}, animals {}; ", sum(&CraftPlayer::Crafted), sum(&CraftPlayer::Smelted),
                        sum(&CraftPlayer::Eaten), sum(&CraftPlayer::AnimalsKilled));
    // The first number of blasts and of arrows counts events from anybody, creatures included. The
    // one "by players" is summed from the players' own counters.
    line += fmt::format("blasts {} ({} by players), chests {}, arrows {} ({} by players, {} struck someone); ", Told(Exploded),
                        sum(&CraftPlayer::Blasts), sum(&CraftPlayer::ChestsOpened), Told(ArrowShot), sum(&CraftPlayer::ArrowsShot), _arrowsInPlayers);
    line += fmt::format("beaten {}: {}; ", beaten, BeatenKinds());
    line += fmt::format("watchers out {} ({} angered, {} blinks), night flyers out {}; ", _watchers.size(), Told(WatcherAngry), Told(WatcherBlink),
                        _flyers.size());
    line += fmt::format("lava burns {}, icicles fallen {}, shrieks {}, listener out {}, {}; ", Told(LavaBurn), Told(IcicleFell), Told(Shriek),
                        Told(ListenerEmerges), Heart(stage));
    line += fmt::format("lightning strikes {} ({} struck someone); weather {}; ", Told(Lightning), _lightningHits, Weather(stage.Spec));
    line += fmt::format("ember: wailers out {}, fireballs {} ({} struck back), bolts {}, bursts {}, withered {}, boar rushes {}; ", _wailers.size(),
                        Told(FireballShot) - bolts - orbs, Told(FireballReturned), bolts, Told(FireballBurst), Told(Withered), Told(BoarRush));
    line += fmt::format("isles: void falls {}, creatures fallen {}, gates {}, echo blinks {}, eyes {} ({} landed), shells opened {}, ",
                        Told(VoidTook), Told(MobFell), Told(GatewayUsed), Told(EchoBlink), Told(EyeThrown), _eyesLanded, _shells.size());
    return line + fmt::format("orbs {} ({} broken, {} floats); {}.", orbs, Told(OrbBroken), Told(Floated), Finale(stage));
}

}
