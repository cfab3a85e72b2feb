#include "games/quillnap/session/farm/FarmMail.h"

#include <algorithm>

#include <fmt/format.h>

#include "engine/world/Tasks.h"
#include "platform/core/ApiException.h"
#include "platform/core/Log.h"
#include "platform/logic/BackendWords.h"
#include "platform/net/server/Retry.h"

namespace Zuvo::Games::Quillnap
{

using namespace Platform;

namespace
{

constexpr int LoadTries = 5, SaveTries = 4;

/// For good: the same farm would be refused again.
bool IsRefusal(const std::exception& failure)
{
    const auto* answer = dynamic_cast<const ApiException*>(&failure);
    constexpr int TooManyRequests = 429;
    return answer && !answer->IsNetwork() && answer->Status < 500 && answer->Status != TooManyRequests;
}

/// The backend's answer when another room has the farm by now; null for any other failure.
const ApiException* ConflictIn(const std::exception& failure)
{
    const auto* answer = dynamic_cast<const ApiException*>(&failure);
    return answer && answer->Code == Platform::Logic::Codes::Conflict ? answer : nullptr;
}

}

FarmMail::FarmMail(const std::string& userId, const FarmBackend& backend) : _state(std::make_shared<State>())
{
    _state->UserId = userId;
    _state->Backend = backend;
}

void FarmMail::Save(JsonObject farm, const char* why)
{
    _state->Next = {std::move(farm), why};
    Wake(_state);
}

void FarmMail::SendWaiting()
{
    if (_state->Next)
        Wake(_state);
}

void FarmMail::Load()
{
    _state->Wanted = true;
    Wake(_state);
}

void FarmMail::StopLoading()
{
    _state->Wanted = _state->Loading = false;
    _state->Arrived.reset();
}

void FarmMail::Bind(FarmMail& one, FarmMail& other)
{
    one._state->Bound.push_back(other._state);
    other._state->Bound.push_back(one._state);
}

void FarmMail::SendTogether(const std::vector<FarmMail*>& bound)
{
    if (bound.empty() || std::ranges::any_of(bound, [](const FarmMail* mail) { return mail->_state->Busy; }))
        return;
    std::vector<std::shared_ptr<State>> states;
    for (const FarmMail* mail : bound)
    {
        mail->_state->Busy = true;
        mail->_state->Bound.clear();
        states.push_back(mail->_state);
    }
    Start(CarryTogether(std::move(states)));
}

Task<> FarmMail::CarryTogether(std::vector<std::shared_ptr<State>> states)
{
    JsonObject farms;
    for (const auto& state : states)
        if (auto letter = std::exchange(state->Next, std::nullopt))
            farms[state->UserId] = std::move(letter->Farm);

    SaveResult result = SaveResult::Saved;
    try
    {
        const auto call = [&] { return states.front()->Backend.SaveTogether(farms); };
        co_await RetryForever(call, "[quillnap] save of a theft's farms");
    }
    catch (const std::exception& failure)
    {
        Log::Error(fmt::format("[quillnap] the farms of a theft could not be saved: {}", failure.what()));
        result = SaveResult::Failed;
        if (const ApiException* answer = ConflictIn(failure))
        {
            const Json details = answer->Details;
            const JsonView users = JsonView(details)["userIds"];
            std::set<std::string> elsewhere;
            for (size_t i = 0; i < users.Size(); ++i)
                elsewhere.insert(users.At(i).Text());
            Undo(states, elsewhere);
            result = SaveResult::Undone;
        }
    }
    for (const auto& state : states)
    {
        state->Busy = false;
        if (result != SaveResult::Undone)
        {
            state->Results.push_back(result);
            state->Elsewhere = false;
        }
        if (state->Next || state->Wanted)
            Wake(state);
    }
}

void FarmMail::Undo(const std::vector<std::shared_ptr<State>>& states, const std::set<std::string>& elsewhere)
{
    std::vector<std::shared_ptr<State>> reached = states;
    for (size_t i = 0; i < reached.size(); ++i)
    {
        const std::shared_ptr<State> state = reached[i];
        for (const auto& other : std::exchange(state->Bound, {}))
            if (const auto next = other.lock(); next && std::ranges::count(reached, next) == 0)
                reached.push_back(next);
        state->Results.push_back(elsewhere.contains(state->UserId) ? SaveResult::Elsewhere : SaveResult::Undone);
        state->Elsewhere = true;
        state->Next.reset();
    }
}

void FarmMail::Wake(const std::shared_ptr<State>& state)
{
    if (state->Bound.empty() && !std::exchange(state->Busy, true))
        Start(Carry(state));
}

Task<> FarmMail::Carry(std::shared_ptr<State> state)
{
    bool reached = true;
    do
    {
        while (state->Next && reached && state->Bound.empty())
            reached = co_await SendNext(state);
        if (!state->Bound.empty())
            break;
        if (std::exchange(state->Wanted, false))
        {
            state->Loading = true;
            state->Elsewhere = false;
            // While a newer farm waits here, the backend's is out of date.
            Answer answer;
            if (reached)
                answer = co_await Fetch(state);
            if (std::exchange(state->Loading, false))
                state->Arrived = std::move(answer);
        }
    } while (state->Wanted || (state->Next && reached));
    state->Busy = false;
}

Task<bool> FarmMail::SendNext(std::shared_ptr<State> state)
{
    const Letter letter = *std::exchange(state->Next, std::nullopt);
    const std::string name = Log::Short(state->UserId);
    try
    {
        const auto call = [&] { return state->Backend.Save(state->UserId, letter.Farm); };
        co_await RetryContent(call, "[quillnap] farm save of " + name, SaveTries);
        state->Results.push_back(SaveResult::Saved);
        co_return true;
    }
    catch (const std::exception& failure)
    {
        if (ConflictIn(failure))
        {
            Log::Warn(fmt::format("[quillnap] farm of {} belongs to another room now; this room saves it no more ({}).", name, letter.Why));
            state->Next.reset();
            state->Elsewhere = true;
            state->Results.push_back(SaveResult::Elsewhere);
            co_return true;
        }
        Log::Error(fmt::format("[quillnap] farm save of {} ({}) failed: {}", name, letter.Why, failure.what()));
        state->Results.push_back(SaveResult::Failed);
        if (state->Next || IsRefusal(failure))
            co_return true;
    }
    state->Next = letter;
    co_return false;
}

Task<FarmMail::Answer> FarmMail::Fetch(std::shared_ptr<State> state)
{
    if (!state->Backend.Load)
        co_return std::nullopt;
    const std::string name = Log::Short(state->UserId);
    try
    {
        const auto call = [&]
        {
            if (!state->Loading)
                throw std::runtime_error("nobody waits for it");
            return state->Backend.Load(state->UserId);
        };
        JsonObject answer = co_await RetryContent(call, "[quillnap] farm of " + name, LoadTries);
        co_return answer;
    }
    catch (const std::exception& failure)
    {
        if (state->Loading)
            Log::Error(fmt::format("[quillnap] farm of {} could not be loaded: {}. This visit is not saved.", name, failure.what()));
    }
    co_return std::nullopt;
}

}
