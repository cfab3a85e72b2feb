/*
 * Turns a look with named items into the short text that travels in games, and back. Pack finds
 * each id's place in its list and leaves limits to AvatarPack::Write; Unpack relies on
 * AvatarPack::Read having applied them. V isn't part of the text.
 */
#include "platform/logic/AvatarConfig.h"

#include <algorithm>

namespace Zuvo::Platform::Logic
{

std::string AvatarConfig::Pack() const
{
    const auto index = [](AvatarIds::List items, const std::optional<std::string>& id) { return id ? Index(items, *id) : -1; };
    // The order must be that of AvatarPack::Field. The array would take a missing value without
    // complaint and fill up with 0 at the end.
    return AvatarPack::Write({Skin, Index(AvatarIds::Hair, Hair), HairColor, Index(AvatarIds::Top, Top), TopColor,
                              Index(AvatarIds::Bottom, Bottom), BottomColor, index(AvatarIds::Hat, Hat),
                              index(AvatarIds::Accessory, Accessory), Index(AvatarIds::Eyes, Eyes), index(AvatarIds::Costume, Costume)});
}

AvatarConfig AvatarConfig::Unpack(std::string_view packed)
{
    AvatarConfig look;
    const auto values = AvatarPack::Read(packed);
    // Too few parts give the default look, scarf included. In a text that can be read, -1 for the
    // accessory means none.
    if (!values)
        return look;
    const auto& v = *values;
    look.Skin = v[AvatarPack::Skin];
    // Hair, top, bottom and eyes can't be absent, so -1 becomes the default: an unknown hair id is
    // packed as -1 and comes back as "short", not as the bald "none".
    look.Hair = Item(AvatarIds::Hair, v[AvatarPack::Hair]).value_or("short");
    look.HairColor = v[AvatarPack::HairColor];
    look.Top = Item(AvatarIds::Top, v[AvatarPack::Top]).value_or("hoodie");
    look.TopColor = v[AvatarPack::TopColor];
    look.Bottom = Item(AvatarIds::Bottom, v[AvatarPack::Bottom]).value_or("jeans");
    look.BottomColor = v[AvatarPack::BottomColor];
    look.Hat = Item(AvatarIds::Hat, v[AvatarPack::Hat]);
    look.Accessory = Item(AvatarIds::Accessory, v[AvatarPack::Accessory]);
    look.Eyes = Item(AvatarIds::Eyes, v[AvatarPack::Eyes]).value_or("round");
    look.Costume = Item(AvatarIds::Costume, v[AvatarPack::Costume]);
    return look;
}

int AvatarConfig::Index(AvatarIds::List items, std::string_view id)
{
    const auto found = std::find(items.begin(), items.end(), id);
    return found == items.end() ? -1 : static_cast<int>(found - items.begin());
}

// Undoes Index: its -1 for an unknown id becomes none here.
std::optional<std::string> AvatarConfig::Item(AvatarIds::List items, int index)
{
    if (index < 0 || index >= static_cast<int>(items.size()))
        return std::nullopt;
    return std::string(items[static_cast<size_t>(index)]);
}

}
