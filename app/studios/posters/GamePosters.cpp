/*
 * Pairs game ids with the stage functions that build their posters.
 */
#include "app/studios/posters/Stages.h"
#include "platform/logic/GameIds.h"

namespace Zuvo::Shell
{

std::span<const Poster> GamePosters()
{
    namespace Ids = Logic::GameIds;
    // Static because the returned span only points to the array; a local one would be gone once
    // the function returns.
    static const Poster posters[] = {
        {Ids::Survival, Stages::Survival},
        {Ids::Quillnap, Stages::Quillnap},
        {Ids::Parkour, Stages::Parkour},
        {Ids::Mystery, Stages::Mystery},
        {Ids::Creative, Stages::Creative},
        {Ids::TownLife, Stages::Town},
        {Ids::Vantorbel, Stages::Clash},
        {Ids::Gloamforge, Stages::Gloamforge},
        {Ids::Hub, Stages::Hub},
    };
    return posters;
}

}
