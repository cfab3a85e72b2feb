#pragma once

#include <string>

#include "engine/world/Object.h"

namespace Zuvo::Platform
{
class App;
}

namespace Zuvo::Games::Parkour
{

/// Checkpoints are decks like all others: a beam of light stands over the next one, and a line says which way it is and how far.
class GoalGuide
{
public:
    /// The beam hangs on that object, dark at first.
    explicit GoalGuide(Object& root);

    /// What to tell a runner who stands there. The goal is a checkpoint or the finish.
    std::string LeadTo(const Vec3& goal, bool isFinish, const Vec3& from, const Platform::App& app);
    void Hide() { _beam->SetActive(false); }

private:
    Ref<Object> _beam;
};

}
