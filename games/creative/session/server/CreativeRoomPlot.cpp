#include <algorithm>

#include <fmt/format.h>

#include "engine/world/Tasks.h"
#include "engine/world/World.h"
#include "games/creative/logic/PlotJson.h"
#include "games/creative/session/CreativeAgent.h"
#include "games/creative/session/CreativeRunner.h"
#include "games/creative/session/server/CreativeRoom.h"
#include "platform/core/Log.h"
#include "platform/net/server/BackendWorkerClient.h"

// How a plot comes from the backend, and gets back there. The room goes with its runner, so after each wait a task asks whether that
// is still here.
namespace Zuvo::Games::Creative
{

using namespace Platform;
using namespace Logic;

namespace
{

constexpr int LoadRetries = 5;
constexpr size_t NameBytes = 60;
constexpr double EditorsEverySeconds = 30.0;
constexpr int CloseAttempts = 6;
constexpr auto BatchPatience = std::chrono::seconds(25);

bool MayPass(const ApiException& failure)
{
    return failure.IsNetwork() || failure.Status >= 500;
}

}

// Loading

Task<> CreativeRoom::LoadPlot()
{
    const Ref<CreativeRunner> here(Runner);
    for (int attempt = 0; here; ++attempt)
    {
        try
        {
            const PlotDto plot = co_await Runner.Backend->Plot(_assignment.SessionId);
            if (here)
                UsePlot(plot);
            co_return;
        }
        catch (const ApiException& failure)
        {
            if (!MayPass(failure) || attempt == LoadRetries)
            {
                Log::Error(std::string("Plot could not be loaded: ") + failure.what());
                co_return;
            }
            Log::Warn("Plot load failed (" + failure.Code + "); retrying");
        }
        catch (const std::exception& failure)
        {
            Log::Error(std::string("Plot could not be loaded: ") + failure.what());
            co_return;
        }
        co_await Delay(std::chrono::seconds(attempt + 1));
    }
}

void CreativeRoom::UsePlot(const PlotDto& plot)
{
    Runner.OwnerId = plot.OwnerId;
    Runner.OwnerName = CutUtf8(plot.Owner.DisplayName, NameBytes);
    _state = PlotState::Load(PlotJson::ParseBlocks(plot.Blocks));
    _sync.emplace(plot.Revision);
    SetEditors(plot.Editors);
    ReplicateAll();
    Runner.Save = SaveState::Saved;
    Runner.Mode = CreativeMode::Plot;
    Log::Info(fmt::format("Plot loaded: {} blocks, revision {}, {} builder(s).", _state.Count(), plot.Revision, _editorSet.size()));
}

// The right to build

void CreativeRoom::SetEditors(const std::vector<std::string>& userIds)
{
    std::vector<std::string> editors;
    for (const std::string& editor : userIds)
        if (!editor.empty() && std::ranges::find(editors, editor) == editors.end())
            editors.push_back(editor);
    _editorSet = {editors.begin(), editors.end()};
    if (std::ranges::equal(Runner.Editors, editors, {}, &FixedText<64>::View, [](const std::string& id) { return std::string_view(id); }))
        return;
    Runner.Editors.Clear();
    for (const std::string& editor : editors)
        Runner.Editors.Add(editor);
}

void CreativeRoom::EditorsChanged(CreativeAgent& asking)
{
    if (Runner.Mode == CreativeMode::Plot && Runner.OwnerId->View() == asking.UserId() && asking.Requests.Take(Clock::Real()))
        Start(RefreshEditors());
}

Task<> CreativeRoom::RefreshEditors()
{
    const Ref<CreativeRunner> here(Runner);
    try
    {
        const PlotEditorsDto answer = co_await Runner.Backend->PlotEditors(_assignment.SessionId);
        if (here)
            SetEditors(answer.Editors);
    }
    catch (const ApiException& failure)
    {
        Log::Warn("Builder list refresh failed: " + failure.Code);
    }
}

// Saving

void CreativeRoom::StepSaving()
{
    const double now = Clock::Real();
    if (now >= _nextEditorRefresh)
    {
        _nextEditorRefresh = now + EditorsEverySeconds;
        Start(RefreshEditors());
    }
    if (_sync->HasPending() && !_sync->Saving() && now >= _nextSave)
        Start(SaveBatch());
}

Task<> CreativeRoom::SaveBatch()
{
    const Ref<CreativeRunner> here(Runner);
    const int base = _sync->Revision();
    const std::vector<PlotOp>* const batch = _sync->TakeBatch();
    if (!batch)
        co_return;
    Runner.Save = SaveState::Saving;
    try
    {
        const PlotEditsResult answer = co_await Runner.Backend->PlotOps(_assignment.SessionId, base, PlotJson::WriteOps(*batch, Clock::Real()));
        if (here)
            UseSaved(answer);
    }
    catch (const ApiException& failure)
    {
        if (here)
            SaveFailed(failure.Code);
    }
    catch (const std::exception& failure)
    {
        if (here)
            SaveFailed(failure.what());
    }
}

void CreativeRoom::UseSaved(const PlotEditsResult& answer)
{
    SetEditors(answer.Editors);
    std::optional<std::vector<PlotBlock>> saved;
    if (answer.Blocks)
        saved = PlotJson::ParseBlocks(*answer.Blocks);
    if (auto plot = _sync->Saved(answer.Revision, saved, EverybodyMay))
    {
        const auto refused = std::ranges::count_if(answer.Results, [](const std::string& result) { return result != OpResults::Ok; });
        Log::Info(fmt::format("Plot follows the saved version (revision {}, {} change(s) refused there).", answer.Revision, refused));
        _state = std::move(*plot);
        _history.Clear();
        ReplicateAll();
    }
    Runner.Save = _sync->HasPending() ? SaveState::Unsaved : SaveState::Saved;
    _nextSave = Clock::Real() + SaveEverySeconds;
}

void CreativeRoom::SaveFailed(std::string_view why)
{
    _sync->Failed();
    Runner.Save = SaveState::Failed;
    _nextSave = Clock::Real() + SaveEverySeconds;
    Log::Warn(fmt::format("Plot save failed ({}); will retry", why));
}

Task<> CreativeRoom::BeforeClose()
{
    if (!_sync)
        co_return;
    const Ref<CreativeRunner> here(Runner);
    const std::function<bool()> isIdle = [this, here] { return !here || !_sync->Saving(); };
    for (int attempt = 0; attempt < CloseAttempts && _sync->PendingCount() > 0; ++attempt)
    {
        co_await WaitUntil(isIdle, BatchPatience);
        if (here && _sync->HasPending() && !_sync->Saving())
            co_await SaveBatch();
        if (here && _sync->HasPending())
            co_await Delay(std::chrono::seconds(1));
        if (!here)
            co_return;
    }
    if (const size_t lost = _sync->PendingCount(); lost > 0)
        Log::Error(fmt::format("{} plot change(s) could not be saved before closing.", lost));
    else
        Log::Info(fmt::format("Plot saved before closing (revision {}).", _sync->Revision()));
}

}
