#include <cstdlib>
#include <filesystem>

#include <fmt/format.h>

#include "Seen.h"
#include "engine/graphics/GraphicsDevice.h"
#include "engine/world/Files.h"
#include "platform/core/social/ChatClient.h"
#include "platform/audio/voice/VoiceService.h"
#include "platform/ui/ChatPanel.h"
#include "platform/ui/GameView.h"
#include "platform/ui/UiTest.h"
#include "platform/ui/VoiceBarView.h"

// Pictures to look at. ZUVO_PICTURES names the folder they go to.
using namespace Zuvo;
using namespace Zuvo::Platform;

namespace
{

void Save(const Picture& picture, const std::string& name)
{
    const char* folder = std::getenv("ZUVO_PICTURES");
    WriteFile(std::filesystem::path(folder ? folder : testing::TempDir()) / name, EncodePng(picture));
}

}

TEST(Icons, AreAllThereAndReadableAtEverySize)
{
    constexpr int Columns = 10, Tile = 200;
    constexpr std::array Sizes{96.0f, 48.0f, 30.0f, 24.0f};
    World world;
    GraphicsDevice device(world);
    Panel panel;
    panel.Settings.Target = MakeRenderTexture("Sheet", Columns * Tile, 6 * Tile, 1);
    panel.Settings.ReferenceSize = {Columns * Tile, 6 * Tile};
    panel.Settings.ClearTarget = true;
    panel.Settings.ClearColor = Color::Hex(0x1D2750);
    std::vector<Element*> large;
    for (int i = 0; i < Icons::Count; ++i)
    {
        Element& tile = panel.Root().Add(Ui::Column());
        tile.Style().Position(Placement::Absolute).Left(i % Columns * Tile).Top(i / Columns * Tile).Width(Tile).Height(Tile);
        float x = 8, y = 8;
        for (const float size : Sizes)
        {
            Element& icon = tile.Add(std::make_shared<IconView>(static_cast<IconId>(i + 1)));
            icon.Style().Position(Placement::Absolute).Left(x).Top(y).Width(size).Height(size).TextColor(Color::Hex(0xF3EEE2));
            if (size == Sizes[0])
            {
                large.push_back(&icon);
                x = 120;
            }
            else
                y += size + 12;
        }
    }
    panel.Update(1);
    panel.Draw();
    const Picture sheet = panel.Settings.Target->Read();
    Save(sheet, "icons.png");

    const Color32 ground = Color::Hex(0x1D2750);
    for (int i = 0; i < Icons::Count; ++i)
    {
        const Rect box = large[i]->WorldBound();
        int ink = 0, beyond = 0;
        for (int y = -4; y < 100; ++y)
            for (int x = -4; x < 100; ++x)
                if (!(sheet.At(static_cast<int>(box.X) + x, sheet.Height - 1 - static_cast<int>(box.Y) - y) == ground))
                    ++(x < -2 || y < -2 || x >= 98 || y >= 98 ? beyond : ink);
        EXPECT_GT(ink, 1000) << i + 1;
        EXPECT_LT(ink, 7500) << i + 1;
        EXPECT_EQ(beyond, 0) << i + 1;
    }
}

namespace
{

/// One of each thing that a HUD may hold, as a game would make it.
class SampleHud
{
public:
    SampleHud(App& app, bool touch) : _app(app), _voice(app.Settings), _voices(app, _voice)
    {
        _root->SetPickable(false);
        UiRoot& ui = *UiRoot::Instance();
        ui.Hud().Add(_root);

        Element& corner = _root->Add(Ui::Column());
        corner.SetPickable(false);
        corner.Style().Position(Placement::Absolute).Right(12).Top(12).AlignItems(Align::End);
        corner.Add(Ui::IconButton(IconId::Home, Say("بیرون رفتن", "Leave"), {}, "btn--ghost"));
        corner.Add(Ui::IconButton(IconId::Chat, Say("گفت‌وگو", "Chat"), {}, "btn--ghost"));

        Element& lines = ui.Column().Section(*_root);
        Label& money = lines.Add(Ui::Label(Say("۱۲٫۴ هزار سکه، ۸۶ در ثانیه", "12.4 k coins · 86 a second"), "hud-clock"));
        money.Style().FontSize(20).WhiteSpace(WhiteSpace::Normal);
        lines.Add(Ui::Label(Say("سرعت ۳۴۰", "Speed 340"), "small"));
        lines.Add(Ui::Label(Say("چمنزار، غروب", "Meadow, dusk"), "small", "muted"));
        lines.Add(Ui::Label(Say("مزرعه باز است، ۲ تخم رسیده", "Farm open, 2 eggs ready"), "small"));

        Element& bottom = _root->Add(Ui::Column());
        bottom.SetPickable(false);
        bottom.Style().Position(Placement::Absolute).Bottom(12).Left(Percent(22)).AlignItems(Align::Center);
        bottom.Style().Right(touch ? Length(472) : Percent(22));
        Element& prompt = bottom.Add(Ui::Column("prompt"));
        prompt.Add(Ui::Label(Say("تخم مرغ طلایی را بردار", "Take the golden hen’s egg")));
        Ref<Element> fill;
        Element& bar = prompt.Add(Ui::Bar("hud-fill--progress", fill));
        bar.Style().Width(Percent(100)).MinWidth(160);
        Ui::SetFill(*fill, 0.64f);

        if (!touch)
            return;
        _touch = std::make_unique<TouchControls>(app.Input, *_root, 1.0f);
        _touch->SetButtons({{.Id = "jump", .Icon = IconId::Jump, .Slot = {0, 0}},
                            {.Id = "take", .Icon = IconId::Interact, .Slot = {0, 1}},
                            {.Id = "trap", .Icon = IconId::Trap, .Slot = {1, 0}},
                            {.Id = "lock", .Icon = IconId::Seal, .Slot = {1, 1}},
                            {.Id = "pen", .Icon = IconId::Pen, .Slot = {2, 0}},
                            {.Id = "shop", .Icon = IconId::Shop, .Slot = {2, 1}},
                            {.Id = "boost", .Icon = IconId::Boost, .Badge = Say("۲۵", "25"), .Slot = {3, 0}}});
        _touch->SetButtonOn("take", true);
        _touch->SetButtonOn("shop", true);
        _touch->SetButtonDim("boost", true);
    }
    ~SampleHud() { _root->Remove(); }

    void Announce()
    {
        HudColumn& column = UiRoot::Instance()->Column();
        column.Pin("race", Say("مسابقهٔ سواری تا ۰:۴۲، ↗ ۱۲۰ متر", "Ride race in 0:42 · ↗ 120 m"));
        column.Pin("hen", Say("مرغ کُرچ دنبالت است!", "The broody hen is after you!"), true);
        column.Banner(Say("شکوفه‌باران بزرگ", "The great bloom"),
                      Say("تا ۲ دقیقه، هر تخم شانس شکوفه دارد.", "For 2 minutes any egg may blossom."), 0);
    }
    void Chatter()
    {
        UiRoot& ui = *UiRoot::Instance();
        ui.Toast(Say("جایی برای تخم نیست", "No room for the egg"), true, 60);
        ui.Toast(Say("به ایستگاه ۴ رسیدی، بخش ۲ از ۳", "You reached stop 4, part 2 of 3"), false, 60);
        ui.Toast(Say("به ایستگاه ۴ رسیدی، بخش ۲ از ۳", "You reached stop 4, part 2 of 3"), false, 60);
        ui.Column().Ask(Say("آرش دعوتت کرده به گروهش", "Arash invites you to his party"), 60,
                        {{Say("بعداً", "Later")}, {Say("بریم", "Join"), [] {}, true}});
    }
    void OpenChat()
    {
        _chat = std::make_unique<ChatPanel>(_app);
        _chat->Root->Style().Position(Placement::Absolute).Right(250).Top(120).MaxHeight(_touch ? 286 : 360);
        _root->Add(_chat->Root);
        _chat->SetChannels({{"session:1", Say("این بازی", "This game")}, {"party:2", Say("گروه", "Party")}});
        const auto says = [&](const char* id, const char* who, const char* what, const char* kind = "TEXT")
        { _app.Chat.MessageReceived.Raise({.MessageId = id, .SessionId = "1", .SenderName = who, .Kind = kind, .Body = what}); };
        says("1", Say("آرش", "Arash"), Say("کنار دروازه‌ام", "I'm at the gate"));
        says("2", Say("سارا", "Sara"),
             Say("دنبالم بیا، تخم طلایی این‌جاست و مرغ هم خواب است", "Follow me, the golden egg is here and the hen is asleep"));
        says("3", "Ali", Say("اومدم 👍 ۱۲ ثانیه", "coming, 12 s"));
    }
    void Tick() { _voices.Tick(); }
    TouchControls* Touch() const { return _touch.get(); }

private:
    const char* Say(const char* persian, const char* english) const { return _app.Loc.IsRtl() ? persian : english; }

    App& _app;
    VoiceService _voice;
    VoiceBarView _voices;
    const std::shared_ptr<Element> _root = Ui::Column("hud");
    std::unique_ptr<TouchControls> _touch;
    std::unique_ptr<ChatPanel> _chat;
};

struct Device
{
    const char* Name;
    int Width, Height;
    float Dpi;
    bool Phone;
};

class HudPictures : public UiTest
{
protected:
    HudPictures() : _device(World), _eye(BuildGameView(World)) {}

    Object& Eye() { return _eye; }
    /// The last frame once more, with the game alone.
    Picture WithoutInterface()
    {
        Root->Root().Style().Opacity(0);
        Frame(0);
        Root->Root().Style().Opacity(1);
        return GraphicsDevice::ReadScreen();
    }

private:
    GraphicsDevice _device;
    Object& _eye;
};

}

TEST_F(HudPictures, OfEveryDeviceInBothLanguages)
{
    VoiceBar::RttSource = [] { return 61; };
    for (const Device& device : {Device{"phone", 2400, 1080, 400, true},
                                 Device{"small", 1280, 720, 290, true}, Device{"desktop", 1600, 900, 96, false}})
        for (const char* language : {"fa", "en"})
        {
            Screen::SetSize(device.Width, device.Height);
            Screen::SetDpi(device.Dpi);
            Screen::SetSafeArea({0, 0, static_cast<float>(device.Width), static_cast<float>(device.Height)});
            Root->Document().Panel.Settings.ReferenceSize = device.Phone ? Vec2(1280, 720) : Vec2(1600, 900);
            TheApp().Loc.SetLanguage(language);
            Root->SetDirection(TheApp().Loc.IsRtl());
            Frame();
            SampleHud hud(TheApp(), device.Phone);
            const auto look = [&](const char* what)
            {
                for (const bool last : {false, false, false, false, false, true})
                {
                    hud.Tick();
                    Eye().SetActive(last);
                    Frame(0.3);
                }
                const std::string name = fmt::format("hud-{}-{}-{}.png", device.Name, language, what);
                const Picture picture = GraphicsDevice::ReadScreen();
                Save(picture, name);
                EXPECT_GT(Seen(picture, WithoutInterface()), 0.01) << name;
            };
            hud.Announce();
            look("play");
            Column().EndOfPlay();
            hud.Chatter();
            hud.OpenChat();
            look("chat");
            Root->ClearToasts();
        }
    VoiceBar::RttSource = {};
}

TEST_F(HudPictures, OfDialogsToastsAndTyping)
{
    LaunchArgs::Set({"-zuvo-touch-ui"});
    for (const char* language : {"fa", "en"})
    {
        TheApp().Loc.SetLanguage(language);
        const bool persian = TheApp().Loc.IsRtl();
        Root->SetDirection(persian);
        const auto say = [persian](const char* fa, const char* en) { return persian ? fa : en; };
        const auto look = [&](const char* what)
        {
            Frame(0.1);
            Frame(0.1);
            Save(GraphicsDevice::ReadScreen(), fmt::format("app-{}-{}.png", language, what));
        };
        const char* body = say("سکه‌های مهمان روی این گوشی پاک می‌شود. تخم‌ها و جوجه‌هایی که داری هم همین‌جا می‌مانند.",
                               "The guest's coins on this phone will be gone. The eggs and chicks that you have stay here, too.");
        Root->Toast(say("۱۲۰ سکه و ۴۵ امتیاز تجربه", "120 coins and 45 experience"), false, 60);
        Root->Toast(say("این اتاق پر است", "This room is full"), true, 60);
        look("toasts");
        Root->ClearToasts();
        Root->Modal(say("حساب مهمان عوض شود؟", "Change the guest account?"), body,
                    {{say("بی‌خیال", "Never mind")}, {say("عوض کن", "Change it"), [] {}, true}});
        look("question");
        Root->CloseModals();
        Element& many = Root->Modal(say("تخم‌دزدها", "Egg thieves"), body,
                                    {{say("بی‌خیال", "Never mind")},
                                     {say("اتاق خصوصی", "Private room"), [] {}},
                                     {say("راهنمای بازی", "How to play"), [] {}},
                                     {say("بازی کن", "Play"), [] {}, true}});
        look("choices");
        const Rect all = Root->Root().WorldBound(), dialog = many.Find("modal")->WorldBound();
        EXPECT_TRUE(dialog.X > 0 && dialog.Y > 0 && dialog.Right() < all.Width && dialog.Bottom() < all.Height);
        Root->CloseModals();

        auto screen = Ui::Column("screen", "screen--transparent");
        Element& login = screen->Add(Ui::Panel("login"));
        TextField& name = login.Add(Ui::Field(say("اسمت توی بازی", "Your name in the game")));
        login.Add(Ui::Field(say("گذرواژه", "Password"), true));
        Root->ShowScreen(screen);
        Frame();
        name.SetValue(say("ماه‌پیشونی", "MoonFox"));
        name.Focus();
        Root->SetTypingHint(name, say("آزاد است، مال تو", "It's free, it's yours"), true);
        look("typing");
        Root->ShowScreen(nullptr);
    }
}
