#include "platform/logic/GameIds.h"
#include "platform/ui/GameFacts.h"

// The games whose gates stand on the plaza. They register themselves in the whole program, which these tests are without.
namespace Zuvo::Platform
{

static const bool Shown = []
{
    using namespace Logic::GameIds;
    constexpr std::pair<std::string_view, uint32_t> Gates[] = {{Survival, 0xE8A33D}, {Parkour, 0x8E6CEF},  {Mystery, 0x4FB3C9},
                                                               {Creative, 0x5FBF7F}, {TownLife, 0xE57F9A}, {Vantorbel, 0xE2574C}};
    int place = 0;
    for (const auto& [id, tint] : Gates)
        GameFacts::Register({.GameId = std::string(id), .Gate = PlazaGate{place++, tint, {}}});
    return true;
}();

}
