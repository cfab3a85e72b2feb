#include "app/tabs/TabPage.h"

#include "app/home/HomeBackdrop.h"
#include "platform/core/App.h"
#include "platform/core/Loc.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Shell
{

void TabPage::Run(Task<> call, std::string_view success, Then then, float seconds, std::span<const RefusalText> texts)
{
    constexpr auto run = [](Ref<TabPage> page, App& app, Task<> call, std::string success, Then then, float seconds,
                            std::span<const RefusalText> texts) -> Task<>
    {
        const bool done = co_await TryOrTell(app, std::move(call), seconds, texts);
        if (done && !success.empty())
            Say(app, success);
        if (page && then)
            page->WhenFree([then, done] { then(done); });
    };
    Start(run(this, _app, std::move(call), std::string(success), std::move(then), seconds, texts));
}

HeroPage::HeroPage(const PagePlace& place) : TabPage(place)
{
    _root.On(UiEventKind::Detached, [](UiEvent&)
    {
        if (HomeBackdrop* camp = HomeBackdrop::Instance())
            camp->ShowSaved();
    });
}

std::shared_ptr<ScrollView> HeroPage::MakeScroll()
{
    const UiRoot* ui = UiRoot::Instance();
    auto page = Ui::Scroll("grow", "page");
    page->Style().Width(Percent(58)).AlignSelf(ui && ui->Rtl() ? Align::End : Align::Start);
    return page;
}

void Say(const App& app, std::string_view key)
{
    if (UiRoot* ui = UiRoot::Instance())
        ui->Toast(app.Loc.T(key));
}

void SayBad(std::string_view text, float seconds)
{
    if (UiRoot* ui = UiRoot::Instance())
        ui->Toast(text, true, seconds);
}

void SayBad(const App& app, const ApiException& refusal, float seconds)
{
    SayBad(ErrorText::For(app.Loc, refusal), seconds);
}

std::string Ago(const Loc& loc, UtcTime at, const std::string& texts, std::string_view justNow)
{
    using namespace std::chrono;
    const auto passed = UtcNow() - at;
    if (passed < minutes(1))
        return loc.T(justNow);
    if (passed < hours(1))
        return loc.T(texts + ".minutes_ago", {loc.Number(floor<minutes>(passed).count())});
    if (passed < days(1))
        return loc.T(texts + ".hours_ago", {loc.Number(floor<hours>(passed).count())});
    return loc.T(texts + ".days_ago", {loc.Number(floor<days>(passed).count())});
}

}
