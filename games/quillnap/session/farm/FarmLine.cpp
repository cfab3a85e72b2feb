#include "games/quillnap/session/farm/FarmLine.h"

#include <fmt/format.h>
#include <fmt/ranges.h>

#include "games/quillnap/logic/events/EchoRules.h"
#include "games/quillnap/logic/farm/FarmState.h"
#include "platform/core/Log.h"

namespace Zuvo::Games::Quillnap
{

std::string FarmLine(const std::string& userId, const Logic::FarmState& farm, bool kept)
{
    using Logic::EchoRules::EggGiven, Logic::EchoRules::MemoryCount;
    const Logic::FarmItems& has = farm.Items;
    const auto also = [](bool owned, const char* what) { return owned ? what : ""; };
    return fmt::format("[quillnap] farm of {} {}: {} pet(s), {} egg(s), speed {:.0f}, money {:.0f}, rebirths {}, best biome {}; ",
                       Platform::Log::Short(userId), kept ? "loaded" : "temporary", farm.Pets.size(), farm.Eggs.size(), farm.Speed, farm.Money,
                       farm.Rebirths, farm.BestBiome) +
           fmt::format("crystals {}, parasites {}, chests {}{}; ", has.Crystals, has.Parasites, has.Chests, also(farm.Sakura, ", Sakura Incubator")) +
           fmt::format("tokens {}, mastery {}, potions {}, charms {}, luminous {}, rift egg tickets {}; ", has.Tokens, farm.Mastery, has.Potions,
                       has.Charms, has.Luminous, has.RiftEggs) +
           fmt::format("samples {}, drone parts {}, lost parts {}{}, chompy {}, ", has.Samples, has.DroneParts, farm.LostParts,
                       also(farm.Blaster, ", Whisk Blaster"), farm.Chompy) +
           fmt::format("boosters {}+{}, serums {}, lab tickets {}, pity {}, mech points {}{}{}; ", has.SpeedBoosts, has.LuckBoosts, has.Serums,
                       has.LabTickets, farm.LabPity, farm.MechPoints, also(!farm.Owed.empty(), ", gifts owed "), fmt::join(farm.Owed, "+")) +
           fmt::format("forest {}, tree {}{}{}{}, ", farm.Forest ? "open" : "shut", farm.Tree, also(farm.Net, ", the net"),
                       also(farm.Lute, ", the lute"), also(farm.Mushrooms, ", the secret egg given")) +
           fmt::format("butterflies {}, essences {}, stars {}, mounts {}; ", has.Butterflies, has.Essences, has.Stars, farm.Mounts.size()) +
           fmt::format("candy corn {}, tickets {}, echo's memories {}/{}{}.", has.Candy, has.Tickets, farm.Memories(), MemoryCount,
                       also(EggGiven(farm.Echo), ", his egg given"));
}

}
