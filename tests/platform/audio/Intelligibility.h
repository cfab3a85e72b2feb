#pragma once

#include <algorithm>
#include <array>
#include <cmath>
#include <complex>
#include <numbers>
#include <span>
#include <vector>

namespace Zuvo::Platform::Testing
{

/// How well speech can be understood, after Taal and others (2011): in each third of an octave, how far its loudness moves like
/// that of the clean speech, over 0.4 s at a time. From 0.75 on nearly every word gets through, below 0.5 hardly any.
class Intelligibility
{
public:
    /// Both at 16 kHz.
    explicit Intelligibility(std::span<const float> clean) : _clean(Bands(clean)) {}

    /// The heard speech may come up to half a second late.
    double Of(std::span<const float> heard) const
    {
        double best = 0.0;
        for (size_t part = 0; part < Hop; part += Hop / 4)
        {
            const std::vector<Frame> frames = Bands(heard.subspan(part));
            for (size_t late = 0; late < 8000 / Hop && late < frames.size(); ++late)
                best = std::max(best, Compare(std::span(frames).subspan(late)));
        }
        return best;
    }

private:
    static constexpr size_t Window = 512, Hop = 256, BandCount = 15, Segment = 24;
    using Frame = std::array<double, BandCount>;

    static void Transform(std::vector<std::complex<double>>& x)
    {
        const size_t n = x.size();
        if (n == 1)
            return;
        std::vector<std::complex<double>> even(n / 2), odd(n / 2);
        for (size_t i = 0; i < n / 2; ++i)
        {
            even[i] = x[2 * i];
            odd[i] = x[2 * i + 1];
        }
        Transform(even);
        Transform(odd);
        for (size_t i = 0; i < n / 2; ++i)
        {
            const auto turned = std::polar(1.0, -2.0 * std::numbers::pi * static_cast<double>(i) / static_cast<double>(n)) * odd[i];
            x[i] = even[i] + turned;
            x[i + n / 2] = even[i] - turned;
        }
    }

    static std::vector<Frame> Bands(std::span<const float> samples)
    {
        std::vector<Frame> frames;
        std::vector<std::complex<double>> x(Window);
        for (size_t start = 0; start + Window <= samples.size(); start += Hop)
        {
            for (size_t i = 0; i < Window; ++i)
                x[i] = samples[start + i] * (0.5 - 0.5 * std::cos(2.0 * std::numbers::pi * static_cast<double>(i) / Window));
            Transform(x);
            Frame& frame = frames.emplace_back();
            for (size_t band = 0; band < BandCount; ++band)
            {
                const double center = 150.0 * std::exp2(static_cast<double>(band) / 3.0);
                double power = 0.0;
                for (size_t i = 1; i < Window / 2; ++i)
                    if (const double hz = static_cast<double>(i) * 16000.0 / Window; hz >= center * 0.891 && hz < center * 1.122)
                        power += std::norm(x[i]);
                frame[band] = std::sqrt(power);
            }
        }
        return frames;
    }

    double Compare(std::span<const Frame> heard) const
    {
        double sum = 0.0;
        int count = 0;
        const size_t frames = std::min(heard.size(), _clean.size());
        for (size_t start = 0; start + Segment <= frames; start += Segment / 4)
            for (size_t band = 0; band < BandCount; ++band)
            {
                double x = 0, y = 0, xx = 0, yy = 0, xy = 0;
                for (size_t i = start; i < start + Segment; ++i)
                {
                    const double a = _clean[i][band], b = heard[i][band];
                    x += a, y += b, xx += a * a, yy += b * b, xy += a * b;
                }
                const double spread = xx - x * x / Segment;
                if (spread < 1e-4)
                    continue;    // Nobody speaks.
                const double both = std::sqrt(spread * std::max(yy - y * y / Segment, 1e-12));
                sum += (xy - x * y / Segment) / both;
                ++count;
            }
        return count ? sum / count : 0.0;
    }

    std::vector<Frame> _clean;
};

}
