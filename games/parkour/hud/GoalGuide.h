#pragma once

#include <string>

#include "engine/world/Object.h"
#include "games/parkour/logic/course/Surfaces.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Parkour
{

class RunnerAgent;

/// Checkpoints are decks like all others: a beam of light stands over the next one, and a line says how far it is. Its arrow points at
/// the next deck on the way there, for the way has corners.
class GoalGuide
{
public:
    /// The beam hangs on that object, dark at first.
    explicit GoalGuide(Object& root);

    /// What to tell that runner. The goal is a checkpoint, the finish or where an open bridge leads.
    std::string LeadTo(const Vec3& goal, bool isFinish, const RunnerAgent& runner, const Logic::Surfaces& surfaces, const Platform::App& app);
    void Hide() { _beam->SetActive(false); }

private:
    Ref<Object> _beam;
    Vec3 _ahead{0.0f};    ///< The way on from where the runner stood last: in a jump, they pass over what they headed for.
};

}
