/*
 * Queues edits until they are stored: TakeBatch moves the oldest into `_inFlight`, and Failed or
 * Saved ends that batch before the next can leave.
 */
#include "games/creative/logic/PlotSync.h"

#include <algorithm>
#include <iterator>

namespace Zuvo::Games::Creative::Logic
{

const std::vector<PlotOp>* PlotSync::TakeBatch()
{
    if (_inFlight || _pending.empty())
        return nullptr;
    // 450 waiting edits leave as 200, 200 and 50.
    const auto end = _pending.begin() + static_cast<ptrdiff_t>(std::min(MaxBatch, _pending.size()));
    _inFlight.emplace(std::make_move_iterator(_pending.begin()), std::make_move_iterator(end));
    _pending.erase(_pending.begin(), end);
    return &*_inFlight;
}

void PlotSync::Failed()
{
    if (!_inFlight)
        return;
    _pending.insert(_pending.begin(), std::make_move_iterator(_inFlight->begin()), std::make_move_iterator(_inFlight->end()));
    _inFlight.reset();
}

std::optional<PlotState> PlotSync::Saved(int revision, const std::optional<std::vector<PlotBlock>>& saved, const MayEdit& mayEdit)
{
    _inFlight.reset();
    _revision = revision;
    if (!saved)
        return std::nullopt;
    PlotState state = PlotState::Load(*saved);
    // The test itself applies each edit to `state`, oldest first. Those that fit stay pending,
    // since they still have to be stored.
    std::erase_if(_pending, [&](const PlotOp& op) { return state.Apply(op, mayEdit) != OpResults::Ok; });
    return state;
}

}
