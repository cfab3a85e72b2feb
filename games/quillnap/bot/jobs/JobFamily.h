#pragma once

#include "games/quillnap/bot/EggBotSelf.h"

namespace Zuvo::Games::Quillnap
{

class EggBotBrain;

/// Jobs that have something in common. Of a job called Frog a family has three members: `FrogNow` takes the job if it is worth it and
/// says whether it did, `FrogStill` lets it go on, `FrogAct` does a frame of it. The brain says when each is asked.
class JobFamily
{
public:
    JobFamily(const JobFamily&) = delete;
    JobFamily& operator=(const JobFamily&) = delete;

    /// "lock: TooFar", as the log shows what came of something.
    static std::string Refusal(std::string_view what, ActionResult result);

protected:
    explicit JobFamily(EggBotBrain& brain);

    EggBotBrain& _brain;    ///< For what other families know.
    EggBotSelf& _self;
    const EggBotView& _view;
};

}
