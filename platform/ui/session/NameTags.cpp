#include "platform/ui/session/NameTags.h"

#include <algorithm>
#include <span>

#include "engine/graphics/Camera.h"
#include "engine/physics/Physics.h"
#include "platform/audio/voice/VoiceService.h"
#include "platform/core/App.h"
#include "platform/core/ThirdPersonCamera.h"
#include "platform/core/ZuvoLayers.h"
#include "platform/net/client/SessionCoordinator.h"
#include "platform/net/player/NetPlayer.h"
#include "platform/ui/UiRoot.h"

namespace Zuvo::Platform
{

namespace
{

constexpr double ScanSeconds = 0.5;
constexpr float DroppedAlpha = 0.45f;
constexpr float EyeHeight = 1.6f;      ///< Metres above the feet.
constexpr float MostCovered = 0.2f;    ///< Share of the smaller of two boxes.
constexpr float HighestPlace = 1.6f;   ///< In screen heights. Of a gate this near, the name stays at the upper edge.
constexpr float EdgeGap = 4.0f;        ///< Panel units.
constexpr float PlaceHeight = 5.0f;    ///< Metres from a place's name to its foot.

bool Covers(const Rect& a, const Rect& b)
{
    const Rect both = a.Intersection(b);
    return both.Width * both.Height > MostCovered * std::min(a.Width * a.Height, b.Width * b.Height);
}

/// The place of a name right below whatever of the HUD covers it. Where that is lower than `lowest`, it stays.
Rect KeepBelow(const Rect& name, float lowest, std::span<const Rect> hud)
{
    Rect free = name;
    const auto covers = [&free](const Rect& box) { return box.Intersects(free); };
    for (auto box = std::ranges::find_if(hud, covers); box != hud.end(); box = std::ranges::find_if(hud, covers))
        free.Y = box->Bottom();
    return free.Bottom() <= lowest ? free : name;
}

/// Until the first layout has measured it, a guess.
Rect BoxOf(const Label& text, const Vec2& at)
{
    const Rect& layout = text.Layout();
    const float width = layout.Width >= 1.0f ? layout.Width : 12.0f * static_cast<float>(Utf16Length(text.Text()));
    const float height = layout.Height >= 1.0f ? layout.Height : 28.0f;
    return {at.x - width * 0.5f, at.y - height, width, height};
}

}

void NameTags::Ensure(Object& host, App& app)
{
    if (!host.Get<NameTags>())
        host.Add<NameTags>(app);
}

void NameTags::Created()
{
    if (SessionCoordinator* session = SessionCoordinator::Instance())
        _home = session->ReturnedHome.Subscribe([] { Hidden = NamesBots = StopAtWalls = false; });
}

void NameTags::Clear()
{
    for (const Tag& tag : _tags)
        if (tag.Text)
            tag.Text->Remove();
    _tags.clear();
}

void NameTags::LateUpdate()
{
    UiRoot* const ui = UiRoot::Instance();
    const ThirdPersonCamera* eye = _app.CurrentCamera();
    const Camera* camera = eye ? eye->Owner().Get<Camera>() : nullptr;
    if (!ui || !camera || Hidden)
        return Clear();
    if (InWorld().Time() >= _nextScan)
    {
        _nextScan = InWorld().Time() + ScanSeconds;
        Scan(ui->Tags());
    }

    _shown.clear();
    const Vec2 panel = ui->Document().Panel.Size();
    for (Tag& tag : _tags)
    {
        const bool isShown = tag.Place.Name.empty() ? ShowPlayer(tag, *camera, panel)
                                                    : ShowAt(tag, tag.Place.Position, PlaceFadeFrom, PlaceFadeTo, *camera, panel);
        Ui::Toggle(*tag.Text, isShown);
        if (isShown)
            _shown.push_back(&tag);
    }
    HideCovered();
}

void NameTags::Scan(Element& layer)
{
    std::vector<Element*> boxes;
    for (const char* name : {"hud-panel", "modal", "panel", "title", "btn"})
        UiRoot::Instance()->Hud().FindAll<Element>(boxes, name);
    for (const char* name : {"voice-btn", "net-pill"})
        UiRoot::Instance()->Overlay().FindAll<Element>(boxes, name);
    UiRoot::Instance()->Column().ShownBoxes(boxes);
    _blockers.assign(boxes.begin(), boxes.end());

    std::erase_if(_tags, [](const Tag& tag)
    {
        const bool isGone = !tag.Player && std::ranges::find(Places, tag.Place) == Places.end();
        if (isGone)
            tag.Text->Remove();
        return isGone;
    });
    const auto add = [&](NetPlayer* player, const NamedPlace& place, std::string_view look)
    {
        Label& text = layer.Add(Ui::Label(place.Name, "nametag", look));
        text.SetPickable(false);
        _tags.push_back({player, place, &text});
    };
    for (NetPlayer* player : NetPlayer::All())
        if (std::ranges::none_of(_tags, [&](const Tag& tag) { return tag.Player == player; }))
            add(player, {}, "");
    for (const NamedPlace& place : Places)
        if (std::ranges::find(_tags, place, &Tag::Place) == _tags.end())
            add(nullptr, place, "nametag--place");
}

bool NameTags::ShowPlayer(Tag& tag, const Camera& camera, const Vec2& panel) const
{
    const NetPlayer* player = tag.Player.Get();
    if (!player || !player->IsSpawned() || player == NetPlayer::Local() || (player->IsBot() && !NamesBots) || !player->Shown().IsActive() ||
        player->NameWithTag().empty())
        return false;
    if (!ShowAt(tag, player->Shown().Position() + Up * HeadHeight, FadeFrom, FadeTo, camera, panel))
        return false;
    const Vec3 head = player->Shown().Position() + Up * EyeHeight;
    if (StopAtWalls && Physics::In(player->InWorld()).IsBlocked(camera.Owner().Position(), head, ZuvoLayers::SolidMask()))
        return false;
    if (!player->Connected)
        tag.Alpha *= DroppedAlpha;
    tag.Text->SetText(player->NameWithTag());
    tag.Text->ToggleClass("nametag--speaking", _app.Voice && _app.Voice->IsSpeaking(player->UserIdString()));
    return true;
}

bool NameTags::ShowAt(Tag& tag, const Vec3& anchor, float fadeFrom, float fadeTo, const Camera& camera, const Vec2& panel)
{
    const Vec3 view = camera.WorldToViewport(anchor);
    const float highest = tag.Player ? 1.1f : HighestPlace;
    const bool isOnScreen = view.x >= -0.1f && view.x <= 1.1f && view.y >= -0.1f && view.y <= highest;
    tag.Distance = glm::distance(camera.Owner().Position(), anchor);
    if (tag.Distance > fadeTo || view.z <= 0.2f || !isOnScreen)
        return false;
    tag.Alpha = 1.0f - InverseLerp(fadeFrom, fadeTo, tag.Distance);
    tag.At = Vec2(view.x, 1.0f - view.y) * panel;
    if (!tag.Player)
    {
        tag.At.y = std::max(tag.At.y, BoxOf(*tag.Text, tag.At).Height + EdgeGap);
        tag.Lowest = std::min(1.0f - camera.WorldToViewport(anchor - Up * PlaceHeight).y, 1.0f) * panel.y;
    }
    tag.Text->Style().Left(tag.At.x).Top(tag.At.y);
    return true;
}

void NameTags::HideCovered()
{
    _taken.clear();
    for (const Ref<Element>& blocker : _blockers)
        if (blocker && blocker->IsShown())
            if (const Rect box = blocker->WorldBound(); box.Width > 1.0f && box.Height > 1.0f)
                _taken.push_back(box);
    const size_t hud = _taken.size();
    std::ranges::sort(_shown, {}, &Tag::Distance);
    for (const Tag* tag : _shown)
    {
        Rect box = BoxOf(*tag->Text, tag->At);
        if (!tag->Player)
        {
            box = KeepBelow(box, tag->Lowest, std::span(_taken).first(hud));
            tag->Text->Style().Top(box.Bottom());
        }
        const bool isCovered = std::ranges::any_of(_taken, [&](const Rect& taken) { return Covers(taken, box); });
        tag->Text->Style().Opacity(isCovered ? 0.0f : tag->Alpha);
        if (!isCovered)
            _taken.push_back(box);
    }
}

}
