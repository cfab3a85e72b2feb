#pragma once

#include <optional>
#include <set>
#include <string>
#include <vector>

#include "base/Random.h"
#include "base/Task.h"
#include "games/creative/logic/ChallengeRound.h"
#include "games/creative/logic/PlotHistory.h"
#include "games/creative/logic/PlotSync.h"
#include "games/creative/session/BuildResult.h"
#include "platform/net/GameRoom.h"
#include "platform/net/session/Roster.h"
#include "platform/records/HouseRecords.h"
#include "platform/records/SessionAssignment.h"

namespace Zuvo::Games::Creative
{

class CreativeAgent;
class CreativeRunner;

/// The building session as its server runs it: it decides every edit, keeps the clock of a challenge, and brings a plot from the
/// backend and back there.
///
/// `CreativeRoom.cpp` is the session and who comes and goes, `CreativeRoomBuilding.cpp` the edits, `CreativeRoomPlot.cpp` loads and
/// saves the plot.
class CreativeRoom final : public Platform::GameRoom
{
public:
    static constexpr double SaveEverySeconds = 6.0;

    CreativeRoom(CreativeRunner& runner, const Platform::SessionAssignment& assignment);

    CreativeRunner& Runner;

    /// Each frame.
    void Tick() override;

    // Players
    bool HasSeat() const override;
    void PlayerJoined(const Platform::PlayerIdentity& player) override;
    void PlayerDisconnected(const Platform::PlayerIdentity&) override;
    void PlayerLeft(const Platform::PlayerIdentity& player) override;
    std::optional<float> EmptyTimeout() const override;
    /// Saves what isn't stored yet.
    Task<> BeforeClose() override;

    // What builders ask for
    BuildResult Place(CreativeAgent& agent, const Int3& cell, int kind, int rot);
    BuildResult Remove(CreativeAgent& agent, int blockId);
    BuildResult Rotate(CreativeAgent& agent, int blockId, int rot);
    BuildResult Undo(CreativeAgent& agent);
    BuildResult Redo(CreativeAgent& agent);
    /// The owner has changed who may build.
    void EditorsChanged(CreativeAgent& asking);

private:
    /// What somebody has done here. It stays when they leave.
    struct Tally
    {
        std::string UserId;
        int Placed = 0;
        float ActiveSeconds = 0.0f;    ///< Connected while building was on.
        bool BuiltToTheEnd = false;    ///< Was there when building ended. Whoever goes home before the results has taken part.
    };

    // The session
    Tally& TallyOf(const std::string& userId);
    int Capacity() const { return std::max(1, _assignment.Capacity); }
    void Begin();
    void StepChallenge();
    void FinishChallenge();

    // Edits
    bool MayEdit(const std::string& userId) const;
    Logic::MayEdit Editing() const;
    /// Why a request stops before it is looked at.
    std::optional<BuildResult> Gate(CreativeAgent& agent) const;
    static bool SomeoneIn(const Int3& cell);
    int NewId();
    /// Rotates or removes a block that stands.
    BuildResult Change(CreativeAgent& agent, const Logic::PlotOp& op);
    BuildResult Apply(CreativeAgent& agent, Logic::PlotOp op, const Logic::PlotBlock& before);
    BuildResult Step(CreativeAgent& agent, decltype(&Logic::PlotHistory::Undo) way);
    /// Tells everybody, and has it saved.
    void Publish(Logic::PlotOp op);
    void Replicate(const Logic::PlotOp& op);
    void ReplicateAll();

    // The plot's keeper
    Task<> LoadPlot();
    Task<> RefreshEditors();
    Task<> SaveBatch();
    void UsePlot(const Platform::PlotDto& plot);
    void UseSaved(const Platform::PlotEditsResult& answer);
    void SaveFailed(std::string_view why);
    void SetEditors(const std::vector<std::string>& userIds);
    void StepSaving();

    const Platform::SessionAssignment _assignment;
    Logic::PlotState _state;
    Logic::PlotHistory _history;
    std::optional<Logic::PlotSync> _sync;             ///< The plot that has arrived; none before.
    std::optional<Logic::ChallengeRound> _round;      ///< None on somebody's plot.
    Platform::Roster<CreativeAgent> _builders;
    std::vector<Tally> _tallies;                      ///< In the order they came.
    std::set<std::string, std::less<>> _editorSet;
    Random _ids;
    int _spawnIndex = 0;
    bool _started = false;
    bool _finished = false;
    double _startedAt = 0.0;
    // By the clock of the process
    double _nextSave = 0.0;
    double _nextEditorRefresh = 0.0;
};

}
