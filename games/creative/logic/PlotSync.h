#pragma once

#include <optional>

#include "games/creative/logic/PlotState.h"

namespace Zuvo::Games::Creative::Logic
{

/// The edits that are not stored yet. They leave in batches, one at a time and in order; none is lost when storing fails.
class PlotSync
{
public:
    static constexpr size_t MaxBatch = 200;

    explicit PlotSync(int revision) : _revision(revision) {}

    /// The stored plot's revision that the waiting edits build on.
    int Revision() const { return _revision; }
    bool HasPending() const { return !_pending.empty(); }
    /// A batch is under way.
    bool Saving() const { return _inFlight.has_value(); }
    /// Waiting and under way.
    size_t PendingCount() const { return _pending.size() + (_inFlight ? _inFlight->size() : 0); }

    void Add(PlotOp op) { _pending.push_back(std::move(op)); }

    /// None while there is nothing to store, or a batch under way. End each with Failed or Saved.
    const std::vector<PlotOp>* TakeBatch();
    /// The batch waits again, before everything newer.
    void Failed();
    /// The batch is stored. `saved` is the plot as it really is, when it differs from what the edits should have made: returned is
    /// that plot with the waiting edits on top. Those that no longer fit are dropped.
    std::optional<PlotState> Saved(int revision, const std::optional<std::vector<PlotBlock>>& saved, const MayEdit& mayEdit);

private:
    std::vector<PlotOp> _pending;    ///< Oldest first.
    std::optional<std::vector<PlotOp>> _inFlight;
    int _revision;
};

}
