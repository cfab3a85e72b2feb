#include "games/quillnap/bot/TestWishes.h"

#include "games/quillnap/bot/EggBotBrain.h"
#include "games/quillnap/logic/events/PumpkinCollection.h"

namespace Zuvo::Games::Quillnap
{

namespace
{

// All this only notes what a tester wished for. The room never answers.

using Brain = EggBotBrain;
using Qa = EggBotQa;

// Seconds
constexpr double Every = 4.0, AfterEvent = 20.0;
constexpr double Never = std::numeric_limits<double>::infinity();
constexpr double RaidLasts = 110.0, PumpkinsLast = 100.0;    ///< Meanwhile nothing else of the kind may begin.
constexpr float DoorAway = 6.0f;                             ///< Metres to the train: nearer, there is nothing to wish for.

struct Wish
{
    int Number;    ///< Of the request.
    std::string_view Line;
    bool (*IsWished)(const EggBotOptions&);
    // For what can happen more than once
    double Again = 0.0;                ///< Seconds until it may be noted anew.
    bool (*IsTime)(Brain&) = nullptr;
    bool (*IsOn)(Brain&) = nullptr;    ///< It is happening: not now, nor right after it.
};

template <Qa Switch>
bool By(const EggBotOptions& options)
{
    return options.Qa & Switch;
}

bool RaidOn(Brain& b)
{
    return b.Self.View.Room.Raid->Active();
}
bool RiftOn(Brain& b)
{
    return b.Self.View.Room.Rift->Open();
}
bool NoFight(Brain& b)
{
    return !RaidOn(b) && !RiftOn(b);
}

bool IsTimeForRaid(Brain& b)
{
    const EggRunner& room = b.Self.View.Room;
    const bool isQuiet = !room.HasBegun() || (room.SecondsToNextRift() > RaidLasts && room.SecondsToNextBloom() > RaidLasts);
    return isQuiet && !RiftOn(b) && !room.BloomOn();
}

bool IsTimeForTrain(Brain& b)
{
    const EggBotView& view = b.Self.View;
    const TrainStage train = view.Room.TrainStageNow();
    return view.Room.HasBegun() && (train == TrainStage::Idle || train == TrainStage::Boarding) && !view.Carrying() && !view.Held() &&
           !view.Racing() && b.Self.DistanceTo(TrainRules::DimensionDoor) >= DoorAway;
}

bool IsTimeForPumpkins(Brain& b)
{
    const EggRunner& room = b.Self.View.Room;
    return NoFight(b) && (!room.HasBegun() || PumpkinCollection::UntilNext(room.Elapsed()) > PumpkinsLast);
}

bool StarsOut(Brain& b)
{
    const EggBotView& view = b.Self.View;
    return std::any_of(view.Room.Stars.begin(), view.Room.Stars.end(),
                       [&](const StarNet& star) { return star.StateAt(view.Now) <= StarState::Lying; });
}

constexpr std::string_view HillsGate = "asked for the hill's gate (Speed 1e11, money 1e12)";
constexpr std::string_view ForestItems = "asked for the forest's things (24 butterflies, 2 essences, 3 stars, the lute)";

/// The first one whose time has come is noted. Those without a time of their own are a queue: as nothing is ever granted, the first
/// stays in front, and whatever comes after it is never noted.
constexpr Wish Wishes[] = {
    {1, "asked to be rich (money 1e7, Speed 1e6)", [](const EggBotOptions& options) { return options.Rich; }},
    {3, "asked for wave 2's things (30 crystals, 5 parasites, a Monster Chest)", [](const EggBotOptions& options) { return options.Items; }},
    {10, HillsGate, By<Qa::Divines>},
    {9, "asked for both of the hill's Divines", By<Qa::Divines>},
    {4, "asked for 300 rift tokens", By<Qa::Tokens>},
    {6, "asked for the hill's form (op 6)", By<Qa::HillLight>},
    {7, "asked for the hill's form (op 7)", By<Qa::HillShadow>},
    {8, "asked for the hill's form (op 8)", By<Qa::HillMerged>},
    {12, "asked for 10 000 Samples", By<Qa::Samples>},
    {13, "asked for all five of the vault's parts", By<Qa::Vault>},
    {10, HillsGate, By<Qa::Wisp>},
    {15, "asked for the Wisp's flag (the forest open, Speed 1e11)", By<Qa::Forest | Qa::Butterflies>},
    {16, "asked for the Enchanted Tree's bloom (the Butterfly Net)", By<Qa::Butterflies>},
    {17, ForestItems, By<Qa::ForestItems>},
    {10, HillsGate, By<Qa::Dimension>},
    {21, "asked for Candy Corn (2 650) and three tickets", By<Qa::Candy>},
    {25, "asked for Echo's memories (all but his ball)", By<Qa::Echo>},
    {18, "asked for a Butterfly Bloom now", By<Qa::Butterflies>},
    {22, "asked for the Blood Moon now", By<Qa::Dimension>},

    {11, "asked for Dr. Whisk's raid now", By<Qa::Raid>, 10, IsTimeForRaid, RaidOn},
    {14, "asked for the Giant Mech next", By<Qa::Mech>, 10, NoFight, RiftOn},
    // Whoever wishes for the Mech gets a rift with it
    {5, "asked for a rift now", By<Qa::Rift>, 10, [](Brain& b) { return NoFight(b) && !(b.Self.Options.Qa & Qa::Mech); }, RiftOn},
    {17, ForestItems, By<Qa::Race>, Never, [](Brain& b) { return !b.Self.View.Farm.HasMount() && b.Self.View.Farm.Stars == 0; }},
    {20, "asked for a Nitro Race now", By<Qa::Race>, 10, [](Brain& b) { return NoFight(b) && b.Self.View.Riding() && b.Racing.TestDue(); },
     [](Brain& b) { return b.Self.View.Room.Race->Active(); }},
    {19, "asked for four Shooting Stars now", By<Qa::Stars>, 10, [](Brain& b) { return b.Self.View.Farm.Stars == 0; }, StarsOut},
    {23, "asked to be put at the Phantom Express's door", By<Qa::Train>, 10, IsTimeForTrain, [](Brain& b) { return b.Express.OnItsWay(); }},
    {24, "asked for a Pumpkin Collection now", By<Qa::Pumpkins>, 10, IsTimeForPumpkins, [](Brain& b) { return b.Self.View.Room.PumpkinsOn(); }},
};

}

void TestWishes::Note()
{
    EggBotSelf& self = _brain.Self;
    const Wish* next = nullptr;
    for (const Wish& wish : Wishes)
    {
        if (!wish.IsWished(self.Options))
            continue;
        double& notBefore = _notBefore[wish.Number];
        if (wish.IsOn && wish.IsOn(_brain))
            notBefore = std::max(notBefore, self.Clock + AfterEvent);
        else if (!next && self.Clock >= notBefore && (!wish.IsTime || wish.IsTime(_brain)))
            next = &wish;
    }
    if (!next || self.Clock < _nextAt || !self.Ask(EggRequest::Debug, next->Number))
        return;
    _nextAt = self.Clock + Every;
    _notBefore[next->Number] = self.Clock + next->Again;
    self.Say("{}", next->Line);
}

}
