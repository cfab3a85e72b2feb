#pragma once

#include <optional>
#include <set>
#include <vector>

#include "base/Random.h"
#include "engine/net/NetList.h"
#include "engine/net/NetVar.h"
#include "engine/web/Json.h"
#include "games/creative/BlockNet.h"
#include "games/creative/BuildResult.h"
#include "games/creative/logic/ChallengeRound.h"
#include "games/creative/logic/PlotHistory.h"
#include "games/creative/logic/PlotSync.h"
#include "platform/net/GameRunner.h"
#include "platform/net/session/Roster.h"
#include "platform/net/session/WorldSlot.h"

namespace Zuvo::Games::Creative
{

using Logic::ChallengePhase;

class CreativeAgent;
class CreativeWorld;

enum class CreativeMode : uint8_t
{
    Loading,
    Plot,
    Challenge
};

/// How far the plot's edits are stored.
enum class SaveState : uint8_t
{
    Saved,
    Saving,
    Unsaved,
    Failed    ///< And tried again soon.
};

enum class CreativeRole : uint8_t
{
    Visitor,
    Editor,
    Owner,
    Builder    ///< Everybody in a challenge.
};

/// One building session: somebody's own island, which the backend keeps, or a challenge against the clock on an empty one. The
/// server decides every edit; clients read here what stands, and how things are.
///
/// The file of that name is the session and its players, CreativeRunnerBuilding.cpp the edits, CreativeRunnerPlot.cpp loads and
/// saves the plot.
class CreativeRunner final : public Platform::GameRunner
{
public:
    static constexpr std::string_view PlayerTemplate = "Zuvo/Prefabs/Builder";
    static constexpr std::string_view PlotMapPrefix = "plot.";    ///< Maps that are somebody's; all others are challenges.
    static constexpr double SaveEverySeconds = 6.0;

    /// The session of the scene now loaded, or none.
    static CreativeRunner* Instance() { return Platform::WorldSlot<CreativeRunner>::Current(); }

    // Written by the server. The order is part of the protocol
    NetList<BlockNet> Blocks{*this, "Blocks"};                ///< In no order.
    NetList<FixedText<64>> Editors{*this, "Editors"};         ///< Whom the owner lets build, by user id.
    NetVar<CreativeMode> Mode{*this, "Mode"};
    NetVar<FixedText<64>> OwnerId{*this, "OwnerId"};          ///< Empty in a challenge, as the next.
    NetVar<FixedText<64>> OwnerName{*this, "OwnerName"};
    NetVar<ChallengePhase> Phase{*this, "Phase"};
    NetVar<double> PhaseEndsAt{*this, "PhaseEndsAt"};         ///< Server time; 0 while nobody knows.
    NetVar<FixedText<32>> Theme{*this, "Theme"};
    NetVar<SaveState> Save{*this, "Save"};

    // Everywhere
    bool IsChallenge() const { return Mode == CreativeMode::Challenge; }
    int BlockCount() const { return Blocks.Count(); }
    CreativeRole RoleOf(std::string_view userId) const;
    /// Whether it makes sense for them to try.
    bool CanBuildNow(std::string_view userId) const;
    /// Seconds; 0 while the phase has no end.
    float PhaseSecondsLeft() const;

    // On the server, for CreativeAgent. Each answers the builder once
    void ServerPlace(CreativeAgent& agent, const Int3& cell, int kind, int rot);
    void ServerRemove(CreativeAgent& agent, int blockId);
    void ServerRotate(CreativeAgent& agent, int blockId, int rot);
    void ServerUndo(CreativeAgent& agent);
    void ServerRedo(CreativeAgent& agent);
    /// No answer.
    void ServerRefreshEditors(CreativeAgent& asking);

    // GameRunner
    std::string GameId() const override;
    void ServerBegin(const Platform::SessionAssignment& assignment) override;
    bool ServerAcceptsNewPlayers() const override;
    void ServerPlayerJoined(const Platform::PlayerIdentity& player) override;
    void ServerPlayerDisconnected(const Platform::PlayerIdentity& player) override;
    void ServerPlayerLeft(const Platform::PlayerIdentity& player) override;
    std::optional<float> ServerEmptyTimeout() const override;
    Task<> ServerBeforeClose() override;
    bool ClientWorldReady() const override { return Mode != CreativeMode::Loading; }
    std::unique_ptr<Platform::IBotPilot> CreateBotPilot() override;

    void Created() override;
    void Spawned() override;
    void Update() override;
    void LateUpdate() override;

private:
    /// What somebody has done here. It stays when they leave.
    struct Tally
    {
        std::string UserId;
        int Placed = 0;
        float ActiveSeconds = 0.0f;    ///< Connected while building was on.
    };

    // The session
    Tally& TallyOf(const std::string& userId);
    int Capacity() const;
    void StepChallenge();
    void FinishChallenge();
    void Begin();

    // Edits
    bool MayEdit(const std::string& userId) const;
    Logic::MayEdit Editing() const;
    /// Why a request stops before it is looked at.
    std::optional<BuildResult> Gate(CreativeAgent& agent) const;
    static bool SomeoneIn(const Int3& cell);
    int NewId();
    BuildResult Place(CreativeAgent& agent, const Int3& cell, int kind, int rot);
    /// Rotates or removes a block that stands.
    BuildResult Change(CreativeAgent& agent, const Logic::PlotOp& op);
    BuildResult Apply(CreativeAgent& agent, Logic::PlotOp op, const Logic::PlotBlock& before);
    BuildResult Step(CreativeAgent& agent, decltype(&Logic::PlotHistory::Undo) way);
    /// Tells everybody, and has it saved.
    void Publish(Logic::PlotOp op);
    void Replicate(const Logic::PlotOp& op);
    void ReplicateAll();

    // The plot's keeper
    static Task<> LoadPlot(Ref<CreativeRunner> runner, std::string sessionId);
    static Task<> RefreshEditors(Ref<CreativeRunner> runner);
    static Task<> SaveBatch(Ref<CreativeRunner> runner);
    static Task<> SaveRest(Ref<CreativeRunner> runner);
    void UsePlot(const Json& plot);
    void UseSaved(const Json& answer);
    void SaveFailed(std::string_view why);
    void SetEditors(const Json& document);
    void StepSaving();

    void OnBlockChanged(const ListChange<BlockNet>& change);

    // On the server
    std::optional<Platform::SessionAssignment> _assignment;
    Logic::PlotState _state;
    Logic::PlotHistory _history;
    std::optional<Logic::PlotSync> _sync;             ///< The plot that has arrived; none before.
    std::optional<Logic::ChallengeRound> _round;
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

    Ref<CreativeWorld> _world;
    Subscription _blocksChanged;
    bool _worldDirty = true;
    double _nextWorldCheck = 0.0;
};

}
