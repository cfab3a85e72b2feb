#include "platform/logic/GameIds.h"
#include "platform/ui/GameFacts.h"

// What the rest of the app shows of the plaza and the houses.
namespace Zuvo::Games::Social
{

using namespace Platform;

namespace
{

const bool HubShown = GameFacts::Register({
    .GameId = std::string(Platform::Logic::GameIds::Hub),
    .Sign = IconId::Wave,
    .Controls = {GuideControls::Interact, GuideControls::Jump, GuideControls::Tap},
});
const bool HouseShown = GameFacts::Register({
    .GameId = std::string(Platform::Logic::GameIds::House),
    .Sign = IconId::Home,
    .Controls = {GuideControls::Interact, GuideControls::Jump, GuideControls::Tap},
});

}

}
