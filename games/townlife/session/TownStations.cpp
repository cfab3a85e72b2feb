/*
 * Builds the list of stations that a client offers its player, with prompt, availability and
 * action for each number of TownLayout. The texts and checks read the local agent and the town
 * when they are called, so they follow the job and the festival without the list being rebuilt.
 * Using a station sends its number to the server, except for the homes, which open on the device.
 */
#include "games/townlife/session/TownStations.h"

#include "engine/world/World.h"
#include "games/social/hud/SocialHud.h"
#include "games/townlife/hud/TownHud.h"
#include "games/townlife/logic/TownLayout.h"
#include "games/townlife/session/TownAgent.h"
#include "games/townlife/session/TownRunner.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/logic/TextKey.h"

namespace Zuvo::Games::TownLife
{

using namespace Platform;

namespace
{

using namespace TownLayout;

std::string Say(std::string_view key, std::string_view value = {})
{
    const App* app = App::Instance();
    // Without an app the key itself is shown and the value is dropped.
    return app ? app->Loc.T(key, {value}) : std::string(key);
}

std::string Number(int n)
{
    const App* app = App::Instance();
    return app ? app->Loc.Number(n) : std::to_string(n);
}

bool MyJobIs(JobKind job)
{
    const TownAgent* me = TownAgent::Local();
    return me && me->Job == job;
}

bool HoldLantern()
{
    const TownAgent* me = TownAgent::Local();
    return me && me->CarryingLantern;
}

std::string PromptAt(int id)
{
    using Social::SocialHud;
    if (id == PostCounter)
        return MyJobIs(JobKind::Delivery) ? Say("town.prompt.parcel_carrying") : SocialHud::HowTo(Say("town.prompt.parcel_take"));
    // The tests run in the order of the numbers, and each relies on lower ones having returned: 0
    // is gone by now, so this means doors 1 to 6. The door's number is also the house number
    // shown.
    if (id < FirstDoor + Doors)
        return SocialHud::HowTo(Say("town.prompt.deliver", Number(id)));
    if (id == CafeCounter)
        return SocialHud::HowTo(Say(MyJobIs(JobKind::Cafe) ? "town.prompt.serve" : "town.prompt.order"));
    if (id < FirstCafeStation + CafeStations)
        return SocialHud::HowTo(Say("town.prompt.station", Say(Platform::Logic::TextKey("town.station.", CafeStationOf(id)))));
    return SocialHud::HowTo(Say(id == LanternCrateStation ? "town.prompt.lantern_take"
                                : id == HomesDoor         ? "town.prompt.homes"
                                                          : "town.prompt.hang"));
}

bool IsOffered(const TownRunner& town, int id)
{
    if (id == PostCounter || id == CafeCounter || id == HomesDoor)
        return true;
    if (id < FirstDoor + Doors)
        return MyJobIs(JobKind::Delivery);
    if (id < FirstCafeStation + CafeStations)
        return MyJobIs(JobKind::Cafe);
    // From here on only the crate and the hooks are left, and both need a running festival.
    if (town.FestivalNow != FestivalPhase::Active)
        return false;
    // The crate is offered to empty hands, a hook to someone with a lantern while its bit is
    // clear. Station 17 tests bit 17 − 15 = 2.
    return id == LanternCrateStation ? !HoldLantern() : HoldLantern() && !town.IsHung(id - FirstHook);
}

void UseStation(TownRunner& town, int id)
{
    // Handled before the agent is looked up, so it works without one.
    if (id == HomesDoor)
    {
        if (TownHud* hud = town.InWorld().FindFirst<TownHud>())
            hud->OpenHomes();
    }
    else if (TownAgent* me = TownAgent::Local())
        me->UseRpc(id);
}

}

// The actions keep a reference to the town, so it must outlive the list; TownRunner stores the
// list as its own member.
std::vector<Social::SpaceInteraction> TownStations(TownRunner& town)
{
    std::vector<Social::SpaceInteraction> stations;
    for (int id = 0; id < StationCount; ++id)
    {
        const Target target = Thing(id);
        stations.push_back({.Position = Station(id),
                            .Reach = Reach,
                            .Prompt = [id] { return PromptAt(id); },
                            .Available = [&town, id] { return IsOffered(town, id); },
                            .Use = [&town, id] { UseStation(town, id); },
                            .TapAt = target.Foot,
                            .TapHeight = target.Height,
                            .TapHalfWidth = target.HalfWidth});
    }
    return stations;
}

}
