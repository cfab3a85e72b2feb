#include "app/flow/NameCheckLine.h"

#include "engine/web/Http.h"
#include "engine/world/Tasks.h"
#include "platform/core/ApiClient.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/records/AccountRecords.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Shell
{

NameCheckLine::NameCheckLine(App& app, TextField& field, std::string_view ownName, bool keepRoom)
    : Line(Ui::Label("", "name-check")), _app(app), _field(field), _check(ownName), _keepRoom(keepRoom)
{
    Line->SetPickable(false);
    _typing = field.ValueChanged.Subscribe([this](const std::string&, const std::string& value) { Edited(value); });
    _pause = field.Later({}, [self = Ref(this)]
    {
        if (self)
            Start(self->Ask());
    });
    _pause->Cancel();
    Draw();
}

void NameCheckLine::Edited(const std::string& value)
{
    if (_check.Edit(value))
        _pause->Again(std::chrono::milliseconds(Logic::NameCheck::PauseMs));
    else
        _pause->Cancel();
    Draw();
}

Task<> NameCheckLine::Ask()
{
    const Ref<NameCheckLine> self = this;
    const std::optional<Logic::NameQuestion> question = _check.Due();
    Draw();
    if (!question)
        co_return;
    std::optional<NameAvailabilityDto> answer;
    try
    {
        answer = co_await _app.Api.Get<NameAvailabilityDto>("/v1/auth/name-available?name=" + EscapeUrl(question->Name));
    }
    catch (const std::exception&)
    {
        // The backend decides once the name is sent.
    }
    if (!self)
        co_return;
    if (answer ? _check.Answer(question->Ticket, answer->Available, answer->Reason) : _check.Failed(question->Ticket))
        Draw();
}

void NameCheckLine::Draw()
{
    const auto key = _check.LineKey();
    const bool isFree = _check.Verdict() == Logic::NameVerdict::Free;
    const std::string text = key ? _app.Loc.T(*key) : std::string();
    _holdsRoom = key || _keepRoom || (_holdsRoom && _check.Pending());
    Line->SetText(text);
    Line->ToggleClass("name-check--free", key && isFree);
    Line->ToggleClass("name-check--bad", key && !isFree);
    Line->Style().Visibility(key ? Visibility::Visible : Visibility::Hidden);
    Ui::Toggle(*Line, _holdsRoom);
    if (UiRoot* ui = UiRoot::Instance(); ui && _field)
        ui->SetTypingHint(*_field, text, isFree);
}

void NameCheckLine::Stop()
{
    _check.Stop();
    _pause->Cancel();
    Draw();
}

void NameCheckLine::MarkTaken(const std::string& sent)
{
    if (!_check.MarkTaken(sent))
        return;
    _pause->Cancel();
    Draw();
}

}
