#pragma once

#include <functional>
#include <memory>
#include <string>

#include "app/flow/NameCheckLine.h"
#include "engine/ui/ScrollView.h"

namespace Zuvo::Shell
{

namespace PrivacyPolicy
{

/// What happens with the player's data, in a dialog.
void Show(App& app);

}

/// Where nobody is signed in: a guest needs no more than a tap, with a name if they like; others have an e-mail address.
class LoginScreen : public Tracked
{
public:
    static constexpr std::string_view NameFieldName = "login-name";

    /// `onSignedIn` leads on after a sign-in.
    LoginScreen(App& app, std::function<Task<>()> onSignedIn) : _app(app), _onSignedIn(std::move(onSignedIn)) {}

    /// Builds everything anew, without what was typed before.
    std::shared_ptr<Element> Build();

    /// A muted text that may need several lines.
    static std::shared_ptr<Label> Wrapped(std::string_view text, std::string_view className = {});

private:
    using SignIn = std::function<Task<>()>;
    struct Busy;

    void AddHeader(Element& panel);
    void AddName(Element& panel);
    std::shared_ptr<Element> GuestColumn();
    std::shared_ptr<Element> EmailColumn();
    /// Another backend, from the next start on: a friend's.
    void AddServer(ScrollView& page, Element& panel, Element& buttons);

    void PlayAsGuest();
    void SignInWithEmail();
    void Register();
    bool KnowsGuest() const;
    /// Unless `mayReplace`, asks first when the guest who is saved for this server would be forgotten.
    Task<> Run(SignIn action, std::string sentName, bool mayReplace);
    void AskToReplace(SignIn action, std::string sentName);
    void Say(std::string_view text, bool error);
    void SetLanguage(std::string_view language);
    std::string TypedName() const;

    App& _app;
    const std::function<Task<>()> _onSignedIn;

    // Parts of the screen as it was last built
    std::shared_ptr<TextField> _name;    ///< On no screen while a guest is saved.
    std::unique_ptr<NameCheckLine> _nameLine;
    Ref<TextField> _email, _password;
    Ref<Button> _guest, _signIn, _register;
    Ref<Label> _status;
};

}
