#pragma once

#include "platform/audio/voice/VoiceBar.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{

class App;

/// The strip of voice and sound buttons at the top right of a running game, with the list of people behind its hear button. On
/// screen as long as it lives; what the buttons do is the VoiceBar's business. Needs a UiRoot.
class VoiceBarView
{
public:
    /// A panel that covers a game, but where people talk: the microphone stays beside it.
    static constexpr std::string_view TalkPanel = "modal--talk";

    VoiceBarView(App& app, VoiceService& voice);
    ~VoiceBarView();
    VoiceBarView(const VoiceBarView&) = delete;
    VoiceBarView& operator=(const VoiceBarView&) = delete;

    /// Each frame.
    void Tick();

private:
    struct PersonRow
    {
        std::string UserId;
        Element* Row;
        Element* Dot;
        Label* Name;
        Button* Mute;
    };

    Button& AddButton(std::string_view wordKey, IconId icon, std::function<void()> click);
    void Refresh();
    void RefreshPing();
    void Place();
    void ShowPeople(bool shown);
    void RefreshPeople();
    PersonRow MakeRow(const std::string& userId);
    void SetScope(bool partyOnly);
    void Report(const std::string& userId);

    App& _app;
    VoiceService& _voice;
    VoiceBar _bar;
    std::vector<Subscription> _listening;

    const std::shared_ptr<Element> _row = Ui::Column("voice-bar");
    Element& _ping;
    Label& _pingText;
    Button *_cheat, *_mic, *_hear, *_sound;

    std::shared_ptr<Element> _people;    ///< While it is open.
    Element* _peopleList = nullptr;
    Element* _nobody = nullptr;
    Button *_everyone = nullptr, *_partyOnly = nullptr;
    std::vector<PersonRow> _rows;

    VoiceBar::Place _place;
    double _nextRefresh = 0.0, _nextPing = 0.0, _nextPeople = 0.0, _nextPlace = 0.0;
};

}
