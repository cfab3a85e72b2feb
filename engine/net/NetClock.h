#pragma once

namespace Zuvo
{

/// A client's two readings of its server's clock, in seconds.
///
/// Server time is that of the state now arriving: a call sent at T is received when this reads about T. Local time is when
/// a command sent now will be played there. Both run on smoothly, never back, and go on by themselves without a server.
class NetClock
{
public:
    /// Another server: the next sample counts at once.
    void Restart() { _samples = 0; }
    /// Something the server stamped with its time has arrived. `arrived` and `now` are this machine's clock.
    void Sample(double stamp, double arrived);
    /// Once a frame. `lead`: from the arriving state to the moment at which a command sent now is played.
    void Advance(double now, double lead);

    double ServerTime() const { return _server.Reading; }
    double LocalTime() const { return _local.Reading; }

private:
    struct Hand
    {
        double Reading = 0.0;
        double Offset = 0.0;

        void Advance(double now, double elapsed, double target);
        void Set(double now, double target);
    };

    Hand _server;
    Hand _local;
    double _now = 0.0;
    double _lead = 0.0;
    double _offset = 0.0;    ///< Smoothed: from this machine's clock to the stamps as they arrive.
    int _samples = 0;
    int _strange = 0;
};

}
