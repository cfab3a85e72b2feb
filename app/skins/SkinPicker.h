#pragma once

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "app/Names.h"
#include "base/Task.h"
#include "platform/avatar/AvatarCatalog.h"
#include "platform/ui/Ui.h"

namespace Zuvo::Platform
{
class Loc;
}

namespace Zuvo::Shell
{

/// All costumes, and the player's own look. What is tapped shows at the camp fire at once; saving stores the whole look, also what
/// others have changed in it.
class SkinPicker : public Tracked
{
public:
    static constexpr std::string_view ChosenClass = "skin-card--chosen";

    /// Changes `draft`, its owner's. `page`: fills a page of its own, not a part of one. `close` leaves it, `manual` leads to where
    /// the look's parts can be changed; without them there are no buttons for that.
    SkinPicker(App& app, AvatarConfig& draft, bool page, std::function<void()> close, std::function<void()> manual);

    std::shared_ptr<Element> Root;

    bool Saving() const { return _saving; }
    /// The draft is what the player wears in games.
    bool IsSaved() const;
    /// After changes by somebody else.
    void Refresh();
    /// One more control that rests while a look is saved.
    void AlsoDisable(Element& control);

    void TryOn(std::optional<std::string> costume) { Pick(std::move(costume), false); }
    /// None is the player's own look.
    void Pick(std::optional<std::string> costume, bool wave);
    /// Takes the costume off: it would hide what the player changes next. False when none is worn.
    bool TakeOff();
    Task<> SaveAsync();
    /// Asks first when the player wears something of their own that isn't saved.
    void Leave(std::function<void()> go);

    static std::string Name(const Loc& loc, const std::optional<std::string>& costume);

private:
    /// The draft without what was only tried on: the saved hat and extra are back, and the costume that came off for them.
    AvatarConfig WithoutUnowned(const AvatarConfig& saved) const;
    Task<> SaveAndGo(std::function<void()> go);
    void BuildPage();
    void BuildBlock();
    std::shared_ptr<Element> Hint() const;
    std::shared_ptr<Element> Grid();
    std::shared_ptr<Element> Card(const std::optional<std::string>& costume);
    std::shared_ptr<Element> Status();
    std::shared_ptr<Element> Actions();
    Color OwnColor() const;
    void SetStatus(std::string_view text, bool error);
    void SetSaving(bool on);

    App& _app;
    AvatarConfig& _draft;
    const bool _page;
    const std::function<void()> _close, _manual;
    std::optional<std::string> _takenOff;    ///< The costume that came off to show what is under it.

    std::vector<std::pair<std::optional<std::string>, Ref<Button>>> _cards;
    std::vector<Ref<Element>> _controls;
    Ref<Element> _also;
    Ref<Element> _ownArt, _ownIcon;    ///< They have the colour of the player's clothes.
    Ref<Label> _status;
    bool _saving = false;
    bool _handedOver = false;          ///< Whoever changes the parts now shows the draft.
};

}
