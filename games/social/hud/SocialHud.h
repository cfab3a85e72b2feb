#pragma once

#include <optional>
#include <string>
#include <vector>

#include "engine/world/Component.h"
#include "games/social/hud/RestWatch.h"
#include "games/social/hud/SpaceDialog.h"
#include "platform/avatar/AvatarPoses.h"
#include "platform/ui/TouchControls.h"
#include "platform/ui/session/FeedInvite.h"
#include "platform/ui/session/NameTags.h"

namespace Zuvo::Platform
{
class SessionChat;
struct GameCardDto;
}

namespace Zuvo::Games::Social
{

class SocialLocalControls;
class SocialSpaceRunner;
struct Portal;

/// What lies over every social space: its name and who is there, what can be done right here, emotes, photo, invitation, chat,
/// and the dialog of a gate.
class SocialHud final : public Component
{
public:
    static constexpr int CompactPeople = 3;    ///< Names on a phone.

    SocialHud(SocialSpaceRunner& runner, Platform::App& app);
    ~SocialHud() override;

    /// An action with the key or gesture for it.
    static std::string HowTo(const std::string& action);

    /// For places whose own lines need the room: how many there are, not who.
    void SetPeopleCountOnly(bool countOnly);
    /// Named from afar, as the gates are.
    void SetLandmarks(std::vector<Platform::NameTags::NamedPlace> places) { _landmarks = std::move(places); }
    /// Another HUD of the same place: its buttons must win over the touch controls, but not over ours.
    void AddAboveTouch(std::shared_ptr<Element> element);

    void Created() override;
    void Update() override;
    void Destroyed() override;

private:
    void BuildLines();
    void BuildBar();
    void BuildCorner();
    void BuildTouch();

    void FindControls();
    void ShowPrompt();
    /// The next thing that the player hasn't been told on this device.
    void SayTip();
    std::string PromptFor(const std::string& key, const Portal* portal) const;
    void ShowPeople();
    /// As they are listed, in that order.
    std::vector<std::string> PeopleLines() const;

    void ShowEmote(Platform::Emote emote);
    void NamePlaces() const;
    void OpenGate(const Portal& portal);
    void Go(const std::string& gameId, std::string_view mode);

    /// None while the catalogue isn't here, and for games it doesn't have.
    std::string GameTitle(const std::string& gameId) const;

    inline static bool _usesTouch = false;

    SocialSpaceRunner& _runner;
    Platform::App& _app;
    Platform::FeedInvite _invite;
    const std::shared_ptr<Element> _root = Platform::Ui::Column("hud");
    Ref<Label> _title, _count, _prompt;
    Ref<Element> _people, _promptBox;
    std::unique_ptr<Platform::TouchControls> _touch;
    std::unique_ptr<Platform::SessionChat> _chat;
    std::unique_ptr<SpaceDialog> _gate;
    std::vector<Platform::NameTags::NamedPlace> _landmarks;

    Ref<SocialLocalControls> _controls;
    Subscription _portalChosen;

    // As last shown
    std::string _promptKey, _promptText;
    const Portal* _promptPortal = nullptr;
    std::optional<std::vector<std::string>> _peopleShown;
    bool _peopleCountOnly = false;
    RestWatch _rest;
    double _nextRefresh = 0.0;
};

}
