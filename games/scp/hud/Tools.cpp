#include "games/scp/hud/Tools.h"

#include "games/scp/controls/ScpLocalControls.h"

namespace Zuvo::Games::Scp
{

using namespace Platform;

namespace
{

struct Tool
{
    ScpTools Needs;    ///< `None`: everybody has it.
    const char* Id;
    const char* Text;
    IconId Icon;
    void (ScpLocalControls::*Use)();
    int SiteSpec::*Stock = nullptr;
};

using Hand = ScpLocalControls;
constexpr Tool Table[] = {
    {ScpTools::None, "light", "scp.touch.light", IconId::Flashlight, &Hand::ToggleFlashlight},
    {ScpTools::Blink, "blink", "scp.touch.blink", IconId::Blink, &Hand::Blink},
    {ScpTools::NightVision, "nvg", "scp.touch.nvg", IconId::Goggles, &Hand::ToggleNightVision},
    {ScpTools::Extinguisher, "spray", "scp.touch.spray", IconId::Spray, nullptr},
    {ScpTools::Specs, "nvg", "scp.touch.specs", IconId::Glasses, &Hand::ToggleNightVision},
    {ScpTools::Scream, "scream", "scp.touch.scream", IconId::Scream, &Hand::Scream},
    {ScpTools::Acid, "acid", "scp.touch.acid", IconId::Acid, &Hand::PressAcid},
    {ScpTools::Smash, "smash", "scp.touch.smash", IconId::Smash, &Hand::Smash},
    {ScpTools::Hide, "hide", "scp.touch.hide", IconId::Hide, &Hand::ToggleHide},
    {ScpTools::Case, "seal", "scp035.touch.seal", IconId::Seal, &Hand::Seal},
    {ScpTools::Leds, "led", "scp087.touch.led", IconId::Led, &Hand::PlaceLed, &SiteSpec::Leds},
    {ScpTools::Phone, "phone", "scp1471.touch.phone_off", IconId::Phone, &Hand::TogglePhone},
    {ScpTools::Answer, "answer", "scp066.touch.answer", IconId::Answer, &Hand::Answer},
    {ScpTools::Chalk, "chalk", "scp432.touch.chalk", IconId::Chalk, &Hand::DrawChalk, &SiteSpec::Chalk},
    {ScpTools::Flare, "flare", "scp244.touch.flare", IconId::Flare, &Hand::LightFlare, &SiteSpec::Flares},
};
constexpr ScpTools OnThings = ScpTools::Acid | ScpTools::Smash | ScpTools::Hide | ScpTools::Case | ScpTools::Answer;

std::string TextOf(const Tool& tool, const ScpWords& say)
{
    if (tool.Needs == ScpTools::Smash && say.Game.Offers(ScpTools::Extinguisher))
        return say.T("scp3199.touch.crush");
    if (tool.Needs == ScpTools::Smash && say.Game.Kind == AnomalyKind::Vase)
        return say.T("scp019.touch.swat");
    return say.T(say.Own(tool.Text));
}

}

ToolButtons::ToolButtons(Platform::ZuvoInput& input, Element& hud, float scale, const ScpWords& say, const SiteSpec& spec, const Hands& hands)
    : _touch(input, hud, scale)
{
    std::vector<TouchControls::ButtonSpec> buttons;
    for (const Tool& tool : Table)
    {
        if (tool.Needs != ScpTools::None && !say.Game.Offers(tool.Needs))
            continue;
        TouchControls::ButtonSpec& button = buttons.emplace_back();
        button = {.Id = tool.Id, .Label = TextOf(tool, say), .Icon = tool.Icon, .Badge = tool.Stock ? say.N(spec.*tool.Stock) : "",
                  .Slot = {static_cast<float>(buttons.size() - 1), 0}};
        if (tool.Use)
            button.Pressed = [hands, use = tool.Use]
            {
                if (ScpLocalControls* hand = hands())
                    (hand->*use)();
            };
        else
            button.Held = [hands](bool held)
            {
                if (ScpLocalControls* hand = hands())
                    hand->TouchSpray(held);
            };
    }
    _columns = static_cast<int>(buttons.size());
    _touch.SetButtons(std::move(buttons));
    _touch.SetTaps(say.Game.Offers(OnThings));
}

void ToolButtons::Refresh(const ScpMoment& m)
{
    const ScpWords& say = m.Say;
    const ScpPlayerNet& me = m.Body;
    const auto turn = [&](const char* id, bool isOn, const char* on, const char* off)
    {
        _touch.SetButtonOn(id, isOn);
        _touch.SetButtonLabel(id, say.T(isOn ? on : off));
    };
    turn("light", me.Light(), "scp.touch.light_off", "scp.touch.light");
    if (m.Offers(ScpTools::NightVision))
        turn("nvg", me.Nvg(), "scp.touch.nvg_off", "scp.touch.nvg");
    if (m.Offers(ScpTools::Specs))
        turn("nvg", me.Nvg(), "scp.touch.specs_off", "scp.touch.specs");
    if (m.Offers(ScpTools::Hide))
        turn("hide", me.Hidden(), "scp.touch.unhide", "scp.touch.hide");
    if (m.Offers(ScpTools::Phone))
    {
        _touch.SetButtonLabel("phone", say.T(me.PhoneOff() ? "scp1471.touch.phone_on" : "scp1471.touch.phone_off"));
        _touch.SetButtonIcon("phone", me.PhoneOff() ? IconId::PhoneOff : IconId::Phone);
    }
    const auto stock = [&](const char* id, int left)
    {
        _touch.SetButtonBadge(id, say.N(left));
        _touch.SetButtonDim(id, left == 0);
    };
    stock("led", me.Leds);
    stock("chalk", me.Chalk);
    stock("flare", me.Flares);
    _touch.SetButtonDim("spray", me.Charge == 0);
    _touch.SetButtonDim("seal", !me.CarriesCase());
    _touch.SetButtonDim("smash", !m.Reach || !m.Reach->CanSmash());
}

std::string_view KeyHelpOf(const ScpGame& game)
{
    struct Help
    {
        ScpTools Tool;
        AnomalyKind Kind;
        const char* Key;
    };
    constexpr AnomalyKind any = AnomalyKind::None;
    constexpr Help table[] = {
        {ScpTools::None, AnomalyKind::Reflection, "scp125.help_keys"},
        {ScpTools::Blink, any, "scp.help_keys_blink"},
        {ScpTools::NightVision, any, "scp.help_keys_nvg"},
        {ScpTools::Case, any, "scp.help_keys_case"},
        {ScpTools::None, AnomalyKind::Breeder, "scp.help_keys_cryo"},
        {ScpTools::Extinguisher, any, "scp.help_keys_spray"},
        {ScpTools::None, AnomalyKind::Vase, "scp019.help_keys"},
        {ScpTools::Specs, any, "scp.help_keys_specs"},
        {ScpTools::Scream, any, "scp.help_keys_scream"},
        {ScpTools::Acid, any, "scp.help_keys_acid"},
        {ScpTools::Smash, any, "scp.help_keys_smash"},
        {ScpTools::Hide, any, "scp.help_keys_hide"},
        {ScpTools::Leds, any, "scp.help_keys_led"},
        {ScpTools::Phone, any, "scp1471.help_keys"},
        {ScpTools::Answer, any, "scp066.help_keys"},
        {ScpTools::Chalk, any, "scp432.help_keys"},
        {ScpTools::Flare, any, "scp244.help_keys"},
    };
    const auto found = std::ranges::find_if(table, [&](const Help& help) { return game.Offers(help.Tool) || game.Kind == help.Kind; });
    return found == std::end(table) ? "scp.help_keys" : found->Key;
}

}
