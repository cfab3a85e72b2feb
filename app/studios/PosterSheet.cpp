#include "app/studios/PosterSheet.h"

#include "app/studios/PosterImage.h"
#include "base/Math.h"

namespace Zuvo::Shell
{

namespace
{

constexpr int RowHeight = 198, CardWidth = 640, Gap = 8;
constexpr float CardShows = 0.55f, DialogShows = 0.43f;     ///< Of a poster's height, and of its width.
constexpr float BadgeWidth = 0.34f, BadgeHeight = 0.32f;    ///< Of a card's picture.
constexpr Color32 Ground{18, 24, 38, 255};

Picture Card(const Picture& poster, bool rightToLeft)
{
    Picture card = Resized(PosterImage::Middle(poster, 1.0f, CardShows), CardWidth, RowHeight);
    const int width = RoundToInt(CardWidth * BadgeWidth), low = RoundToInt(RowHeight * (1.0f - BadgeHeight));
    const int left = rightToLeft ? CardWidth - width : 0;
    for (int y = low; y < RowHeight; ++y)
        for (int x = left; x < left + width; ++x)
            card.At(x, y) = Ground;
    return card;
}

}

void PosterSheet::Add(const Picture& poster)
{
    const Picture dialog = PosterImage::Middle(poster, DialogShows, 1.0f);
    const int dialogWidth = RowHeight * dialog.Width / dialog.Height;
    Picture row(2 * (CardWidth + Gap) + dialogWidth, RowHeight + Gap, Ground);
    PosterImage::Paste(row, Card(poster, false), 0);
    PosterImage::Paste(row, Card(poster, true), CardWidth + Gap);
    PosterImage::Paste(row, Resized(dialog, dialogWidth, RowHeight), 2 * (CardWidth + Gap));
    _rows.push_back(std::move(row));
}

Picture PosterSheet::Whole() const
{
    Picture whole;
    if (_rows.empty())
        return whole;
    whole.Width = _rows.front().Width;
    for (auto row = _rows.rbegin(); row != _rows.rend(); ++row)    // the lowest first
    {
        whole.Pixels.insert(whole.Pixels.end(), row->Pixels.begin(), row->Pixels.end());
        whole.Height += row->Height;
    }
    return whole;
}

}
