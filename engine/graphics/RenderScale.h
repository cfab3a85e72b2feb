#pragma once

#include <vector>

namespace Zuvo
{

/// How large to draw the world so that frames come in time: a share of the screen's pixels on a side. It falls within seconds and
/// rises slowly, so that nobody sees the picture change back and forth.
class RenderScale
{
public:
    static constexpr float Least = 0.5f;

    struct Frame
    {
        double Seconds = 0.0;     ///< From its beginning to that of the next one.
        double Worked = 0.0;      ///< For how much of it the main thread was busy: a smaller picture would save none of that.
        double Due = 1.0 / 60;    ///< What it may take.
    };
    /// The share for the next picture, after what the last frame took. `most` is the quality level's own.
    float Next(const Frame& last, float most);

private:
    enum class Change
    {
        None,
        Smaller,
        Larger
    };

    float Scale() const;
    void Judge(double took, double seconds);
    void Make(Change change, double took);

    float _most = 0.0f;
    int _steps = 0;                // below it

    std::vector<double> _took;     // by frames since the last judgement, as a share of what they may take
    double _seconds = 0.0;         // of these together

    Change _last = Change::None;
    bool _isNew = false;           // no frame of that size was judged yet
    double _tookBefore = 0.0;

    // Seconds
    double _inTime = 0.0;          // frames have been, without a break
    double _largerAfter = 5.0;     // of these
    double _rest = 0.0;            // until a smaller picture may be tried again
    double _nextRest = 5.0;
};

}
