// The system going to sleep and waking up, as its login service tells it.
#pragma once

#include <functional>
#include <memory>

class PowerEvents {
public:
    /// Called with true before the system sleeps and with false after it woke up. Without the service nothing comes.
    using Handler = std::function<void(bool sleeps)>;

    explicit PowerEvents(Handler handler);
    ~PowerEvents();
    PowerEvents(const PowerEvents&) = delete;
    PowerEvents& operator=(const PowerEvents&) = delete;

    /// Calls the handler for what has happened. Never blocks.
    void Serve();
    /// While held off, the system does not go to sleep.
    void HoldOffSleep(bool hold);

    struct State;

private:
    std::unique_ptr<State> m_state;
};
