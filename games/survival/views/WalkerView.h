#pragma once

#include "games/survival/session/SurvivalRunner.h"
#include "games/survival/views/ForestView.h"

namespace Zuvo::Games::Survival
{

/// The nightwalker: it stands where the light ends, and then it runs.
class WalkerView final : public ForestView
{
public:
    /// `seen` is raised when it begins to watch near the player, once a night at most.
    WalkerView(const SurvivalRunner& runner, Object& root, const Event<>& seen) : _runner(runner), _root(root), _seen(seen) {}

    void Show(const Moment& now) override;
    /// On the ground; none while it isn't shown.
    std::optional<Vec3> Position() const;

private:
    void Sound(const WalkerNetState& state, const Moment& now);
    void Move(const WalkerNetState& state, const Moment& now);

    const SurvivalRunner& _runner;
    Object& _root;
    const Event<>& _seen;
    Ref<Object> _walker;
    NightwalkerState _state = NightwalkerState::Gone;    ///< As it was shown last.
    int _toldCycle = -1;
};

}
